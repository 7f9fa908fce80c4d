#pragma once

#include <openssl/ssl.h>

#include <chrono>
#include <map>
#include <mutex>
#include <thread>

namespace Server {

/// Ends each TLS connection of this process after a fixed time. The library only limits the pause between two reads, so
/// a client that sends a byte now and then would keep a worker busy for hours.
class ConnectionLimit {
public:
    explicit ConnectionLimit(std::chrono::seconds longest);

private:
    using Clock = std::chrono::steady_clock;

    static void NoteStart(void* connection, void*, CRYPTO_EX_DATA*, int, long, void* self);
    static void NoteEnd(void* connection, void*, CRYPTO_EX_DATA*, int, long, void* self);
    void EndOverdue();

    const std::chrono::seconds limit;
    std::mutex mutex;
    std::map<const SSL*, Clock::time_point> startTimes;
    std::jthread watcher;
};

}  // namespace Server
