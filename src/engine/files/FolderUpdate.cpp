/*
 * Replaces a file by writing a temporary one, syncing it and renaming it over the target. The
 * constructor opens and locks the folder, the other methods work relative to that descriptor, and
 * closing it releases the lock.
 */
#include "engine/files/FolderUpdate.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>

namespace Engine {

namespace {

// A single temporary name, so that a file left by a crash is overwritten by the next update.
constexpr const char* Unfinished = ".unfinished";

bool WriteAll(int file, std::string_view content) {
    while (!content.empty()) {
        // One call may take only part of the content; the loop sends the rest and repeats
        // interrupted calls.
        const ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) content.remove_prefix(static_cast<std::size_t>(written));
    }
    return true;
}

}  // namespace

FolderUpdate::FolderUpdate(const std::string& path) : folder(open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    flock(folder, LOCK_EX);
}

FolderUpdate::~FolderUpdate() {
    if (folder >= 0) close(folder);
}

bool FolderUpdate::Write(const std::string& name, std::string_view content) {
    const int file = openat(folder, Unfinished, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    if (file < 0) return false;
    // The data must be on disk before the rename, or a power cut could leave the final name with
    // incomplete contents.
    const bool written = WriteAll(file, content) && fsync(file) == 0;
    close(file);
    if (written && renameat(folder, Unfinished, folder, name.c_str()) == 0) return true;
    // unlinkat may change errno, so the first failure's reason is kept.
    const int reason = errno;
    unlinkat(folder, Unfinished, 0);  // a full disk needs the room
    errno = reason;
    return false;
}

bool FolderUpdate::Delete(const std::string& name) { return unlinkat(folder, name.c_str(), 0) == 0 || errno == ENOENT; }

bool FolderUpdate::Finish() { return fsync(folder) == 0; }

}  // namespace Engine
