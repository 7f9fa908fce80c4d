#include "engine/assets/FileTransfer.h"

#include <fmt/format.h>

#include <filesystem>

#include "engine/files/Files.h"
#include "engine/text/Digest.h"

namespace Engine {

FileTransfer::FileTransfer(std::vector<File> files) {
    for (const File& file : files) size += file.size;
    error = std::async(std::launch::async, [this, files = std::move(files)] { return Fetch(files); });
}

std::string FileTransfer::Fetch(const std::vector<File>& files) {
    for (const File& file : files) {
        if (isStopped) break;
        const std::string content = Files::ReadText(file.from);
        if (content.size() != file.size || Sha256(content) != file.digest) {
            return fmt::format("{} isn't what the catalogue says", file.from);
        }
        Files::MakeFolder(std::filesystem::path(file.to).parent_path().string());
        if (!Files::Write(file.to, content)) return fmt::format("{} can't be written", file.to);
        fetched += file.size;
    }
    return {};
}

bool FileTransfer::IsOver() const { return error.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }

double FileTransfer::Progress() const {
    return size > 0 ? static_cast<double>(fetched) / static_cast<double>(size) : 1;
}

}  // namespace Engine
