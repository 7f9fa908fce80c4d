#pragma once

#include <atomic>
#include <cstdint>
#include <future>
#include <string>
#include <vector>

namespace Engine {

/// Fetches files while the game goes on. Each is checked before it is put in its place, so what is there is whole.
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
    /// Waits for the file that it is at, and leaves the rest.
    ~FileTransfer() { isStopped = true; }

    bool IsOver() const;
    double Progress() const;
    /// To be asked once, when it is over; empty when all went well.
    std::string TakeError() { return error.get(); }

private:
    std::string Fetch(const std::vector<File>& files);

    uint64_t size = 0;
    std::atomic<uint64_t> fetched = 0;
    std::atomic<bool> isStopped = false;
    std::future<std::string> error;  // last, for its end waits for the thread, which uses the others
};

}  // namespace Engine
