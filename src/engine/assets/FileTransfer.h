#pragma once

#include <atomic>
#include <cstdint>
#include <future>
#include <string>
#include <vector>

namespace Engine {

/// Fetches files on a background thread. Each is verified before it is moved into place, so no partial file appears.
class FileTransfer {
public:
    struct File {
        std::string from, to;
        uint64_t size;
        std::string digest;
    };

    explicit FileTransfer(std::vector<File> files);
    FileTransfer(const FileTransfer&) = delete;
    FileTransfer& operator=(const FileTransfer&) = delete;
    /// Waits for the current file and skips the rest.
    ~FileTransfer() { isStopped = true; }

    bool IsOver() const;
    double Progress() const;
    /// Returns the error, or an empty string on success. Call it once, after IsOver.
    std::string TakeError() { return error.get(); }

private:
    std::string Fetch(const std::vector<File>& files);

    uint64_t size = 0;
    std::atomic<uint64_t> fetched = 0;
    std::atomic<bool> isStopped = false;
    std::future<std::string> error;  // declared last: its destructor joins the thread that uses the other members
};

}  // namespace Engine
