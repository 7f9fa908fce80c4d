/*
 * Takes files one by one through two steps: getting the content, by web request or local read, and
 * checking and writing it on a background thread. Advance tells the steps apart by call and
 * storing, of which at most one is in use, and starts the next file when neither is. The first
 * error stops the rest.
 */
#include "engine/assets/FileTransfer.h"

#include <fmt/format.h>

#include <filesystem>
#include <mutex>

#include "engine/files/Files.h"
#include "engine/http/Http.h"
#include "engine/text/Digest.h"
#include "engine/time/WorkTimer.h"

namespace Engine {

namespace {

/// Checks and writes a file on a background thread. Returns the error, or an empty string.
std::string StoreIfIntact(const FileTransfer::File& file, const std::string& content) {
    if (content.size() != file.size || Sha256(content) != file.digest) {
        return fmt::format("{} isn't what the catalogue says", file.from);
    }
    static std::mutex writing;  // two transfers may want the same file
    const std::scoped_lock lock(writing);
    Files::MakeFolder(std::filesystem::path(file.to).parent_path().string());
    return Files::Write(file.to, content) ? "" : fmt::format("{} can't be written", file.to);
}

/// Returns a time limit that ends a stalled download but leaves enough time for a slow line.
double TimeoutFor(uint64_t size) {
    constexpr double BaseSeconds = 30, SlowestBytesPerSecond = 8'000;
    // A file of 800,000 bytes gets 30 + 100 = 130 seconds.
    return BaseSeconds + static_cast<double>(size) / SlowestBytesPerSecond;
}

}  // namespace

FileTransfer::FileTransfer(std::vector<File> wanted) : files(std::move(wanted)) {
    for (const File& file : files) size += file.size;
}

// The wait for a file being written comes from storing, as a future from std::async blocks when it
// is destroyed.
FileTransfer::~FileTransfer() = default;

bool FileTransfer::Advance() {
    if (!error.empty() || current == files.size()) return false;
    const File& file = files[current];
    if (call) {
        if (call->IsOver()) TakeResponse(file);
    } else if (!storing.valid()) {
        Begin(file);
    } else if (WorkTimer::IsReady(storing)) {
        // Taking the result leaves the future invalid, so the next call begins another file unless
        // there is an error.
        error = storing.get();
        ++current;
    }
    return true;
}

void FileTransfer::Begin(const File& file) {
    if (Http::IsWebAddress(file.from)) {
        call = Http::Send({.url = file.from, .timeoutSeconds = TimeoutFor(file.size), .mostBytes = file.size});
        return;
    }
    fetched += file.size;
    storing = std::async(std::launch::async, [file] { return StoreIfIntact(file, Files::ReadText(file.from)); });
}

void FileTransfer::TakeResponse(const File& file) {
    // Clearing call moves Advance on to storing and keeps Progress from counting these bytes both
    // as received and as fetched.
    const Shared<HttpCall> finished = std::exchange(call, {});
    const HttpResponse& response = finished->Response();
    if (!response.IsSuccess()) {
        error = fmt::format("{}: {}", file.from, response.error);
        return;
    }
    fetched += file.size;
    storing = std::async(std::launch::async, StoreIfIntact, file, response.body);
}

double FileTransfer::Progress() const {
    const uint64_t arrived = fetched + (call ? call->ReceivedBytes() : 0);
    return size > 0 ? static_cast<double>(arrived) / static_cast<double>(size) : 1;
}

}  // namespace Engine
