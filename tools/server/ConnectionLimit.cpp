/*
 * Tracks when each OpenSSL connection object was made and lets a background thread shut down the
 * sockets of those that have lasted too long.
 */
#include "ConnectionLimit.h"

#include <sys/socket.h>

namespace Server {

ConnectionLimit::ConnectionLimit(std::chrono::seconds longest)
    : limit(longest), watcher([this](const std::stop_token& stop) {
          while (!stop.stop_requested()) {
              std::this_thread::sleep_for(std::chrono::seconds(1));
              EndOverdue();
          }
      }) {
    // OpenSSL calls these whenever a connection object is made or freed. Its socket is closed after that.
    SSL_get_ex_new_index(0, this, NoteStart, nullptr, NoteEnd);
}

void ConnectionLimit::NoteStart(void* connection, void*, CRYPTO_EX_DATA*, int, long, void* self) {
    auto& limit = *static_cast<ConnectionLimit*>(self);
    const std::scoped_lock lock(limit.mutex);
    limit.startTimes.emplace(static_cast<const SSL*>(connection), Clock::now());
}

void ConnectionLimit::NoteEnd(void* connection, void*, CRYPTO_EX_DATA*, int, long, void* self) {
    auto& limit = *static_cast<ConnectionLimit*>(self);
    const std::scoped_lock lock(limit.mutex);
    limit.startTimes.erase(static_cast<const SSL*>(connection));
}

void ConnectionLimit::EndOverdue() {
    const std::scoped_lock lock(mutex);
    for (const auto& [connection, start] : startTimes) {
        // This only shuts the socket down, which wakes a worker blocked on it; the worker still
        // closes it. The lock makes NoteEnd wait, so no listed connection is freed meanwhile. With
        // a limit of 20 seconds and a check each second, a connection ends after about 21 at most.
        if (Clock::now() - start > limit) shutdown(SSL_get_fd(connection), SHUT_RDWR);
    }
}

}  // namespace Server
