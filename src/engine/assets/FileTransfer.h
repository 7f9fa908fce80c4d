#pragma once

#include <cstdint>
#include <future>
#include <string>
#include <vector>

#include "engine/objects/Shared.h"

namespace Engine {

class HttpCall;

/// Fetches files one after another, from local paths or web addresses, without holding up a frame. Each file's size
/// and digest are checked before it is moved into place, so a partial or damaged file never appears.
class FileTransfer {
public:
    struct File {
        std::string from, to;
        uint64_t size;
        std::string digest;
    };

    explicit FileTransfer(std::vector<File> wanted);
    FileTransfer(const FileTransfer&) = delete;
    FileTransfer& operator=(const FileTransfer&) = delete;
    /// Abandons a running request, waits for a file that is being written, and skips the rest.
    ~FileTransfer();

    /// Moves on if the current step has finished. Returns false once all files are stored or one has failed.
    bool Advance();
    /// Returns the fraction of all bytes that has arrived.
    double Progress() const;
    /// Returns the reason for a failure, or an empty string.
    const std::string& Error() const { return error; }

private:
    void Begin(const File& file);
    void TakeResponse(const File& file);

    std::vector<File> files;
    size_t current = 0;
    uint64_t size = 0, fetched = 0;
    Shared<HttpCall> call;
    std::future<std::string> storing;  // yields the error, or an empty string
    std::string error;
};

}  // namespace Engine
