/*
 * Caches preferences by file name and writes the changed ones to disk. Reads and Set go through
 * At, which loads the file on first access and resolves a pending value. A flush takes copies of
 * the marked entries and clears their marks, then Write stores them in one folder update. Changes
 * that fail are marked again by Flush, or are handed on through `writing` to the next flush of
 * either kind.
 */
#include "engine/store/PreferenceStore.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <charconv>
#include <chrono>
#include <cstring>
#include <stdexcept>
#include <thread>
#include <utility>

#include "engine/files/Files.h"
#include "engine/files/FolderUpdate.h"
#include "engine/frame/Application.h"
#include "engine/log/Log.h"

namespace Engine {

namespace {

// A flock lasts until all copies of its descriptor are closed. O_CLOEXEC keeps a program started
// by this process from holding the lock on.
int OpenLock(const std::string& path) { return open(path.c_str(), O_RDONLY | O_CREAT | O_CLOEXEC, 0666); }

// Where the file can't be created nothing can be saved either, and Flush reports that.
bool IsLockedElsewhere(int file) { return file >= 0 && flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; }

}  // namespace

PreferenceStore::~PreferenceStore() {
    // The last background write must end before the locks go, or another process could claim the
    // folder during it. Changes that were not flushed are lost.
    if (writing.valid()) writing.wait();
    PrepareRelease();
    if (lockFile >= 0) close(lockFile);
}

bool PreferenceStore::Claim(double patience) {
    Files::MakeFolder(folder);
    // Two locks tell a running owner from one that is quitting. While .playing is held, a claim
    // fails at once; after PrepareRelease only .lock is held, and that is worth waiting for.
    playFile = OpenLock(folder + "/.playing");
    if (IsLockedElsewhere(playFile)) return false;
    lockFile = OpenLock(folder + "/.lock");
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<double>(patience);
    while (IsLockedElsewhere(lockFile)) {
        // With a patience of 0 the lock is tried once.
        if (Clock::now() >= end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    return true;
}

void PreferenceStore::PrepareRelease() {
    // Closing the descriptor releases its lock. Resetting it to -1 lets the destructor call this
    // again without closing it twice.
    if (playFile >= 0) close(std::exchange(playFile, -1));
}

std::string PreferenceStore::FindUnreadable() {
    for (const std::string& file : Files::List(folder)) {
        // This loads each listed file that has no entry yet, up to the first unreadable one.
        if (EntryOfFile(file).isUnreadable) return folder + '/' + file;
    }
    return {};
}

std::int32_t PreferenceStore::GetInt(std::string_view key) {
    const std::optional<std::string>& text = At(key).value;
    if (!text) return 0;
    std::int32_t number = 0;
    const char* end = text->data() + text->size();
    const auto parsed = std::from_chars(text->data(), end, number);
    // The whole text must be a number in range: "12" gives 12, while "12a" and "3000000000" give
    // 0.
    return parsed.ec == std::errc() && parsed.ptr == end ? number : 0;
}

void PreferenceStore::SetString(std::string_view key, std::shared_future<std::string> text) {
    Entry& entry = Place(key);
    // Place is used instead of At so that an earlier pending value isn't waited for.
    // `isUnreadable` is carried over because TakeChanges relies on it to leave the file alone.
    entry = {std::nullopt, std::move(text), true, entry.isUnreadable};
}

void PreferenceStore::DeleteAll() {
    // Files that were never accessed need entries too, or the next flush would not delete them.
    for (const std::string& file : Files::List(folder)) entries.try_emplace(file);
    for (auto& [file, entry] : entries) entry = {std::nullopt, {}, true};
}

bool PreferenceStore::Flush() {
    const auto tryAgain = [this](const Changes& failed) {
        // Just the mark is restored, so a value set since the failed write is the one that gets
        // written.
        for (const auto& [file, entry] : failed) entries[file].changed = true;
    };
    if (writing.valid()) tryAgain(writing.get());
    const Changes changes = TakeChanges();
    const int problem = Write(folder, changes);
    if (problem == 0) return true;
    // Write returns one result for the whole set, so all of its changes are marked again, even
    // those that succeeded.
    tryAgain(changes);
    Log::Error("{}", Describe(folder, problem));
    return false;
}

std::shared_future<bool> PreferenceStore::FlushInBackground() {
    std::promise<bool> isWritten;
    std::shared_future<bool> result = isWritten.get_future().share();
    // The captures are made on the calling thread, so the task never touches `entries`. Moving
    // `writing` into the task also keeps this assignment from blocking, as the future of an
    // earlier std::async would wait when it is replaced.
    writing = std::async(std::launch::async, [path = folder, changes = TakeChanges(), before = std::move(writing),
                                              isWritten = std::move(isWritten)]() mutable {
        // Each write waits for the previous one; otherwise an old value could be written last. What that one couldn't
        // write is tried again, unless it has a newer value.
        if (before.valid()) changes.merge(before.get());
        const int problem = Write(path, changes);
        if (problem == 0) changes.clear();
        if (problem != 0) Application::Post([text = Describe(path, problem)] { Log::Error("{}", text); });
        isWritten.set_value(problem == 0);
        return std::move(changes);
    });
    return result;
}

std::string PreferenceStore::Describe(const std::string& folder, int problem) {
    return fmt::format("Can't store everything in {}: {}", folder, std::strerror(problem));
}

PreferenceStore::Changes PreferenceStore::TakeChanges() {
    Changes changes;
    for (auto& [file, entry] : entries) {
        // The mark of an unreadable entry is cleared as well: its new value lives in memory only.
        // A pending value is copied as a shared future, which both the entry and the writer can
        // wait for.
        if (std::exchange(entry.changed, false) && !entry.isUnreadable) changes.emplace(file, entry);
    }
    return changes;
}

// May run on any thread. Returns the final errno, or 0 on success.
int PreferenceStore::Write(const std::string& folder, const Changes& changes) {
    if (changes.empty()) return 0;
    errno = ENOTDIR;  // errno isn't set when a file has the folder's name
    if (!Files::MakeFolder(folder)) return errno;
    FolderUpdate update(folder);
    int problem = 0;
    for (const auto& [file, entry] : changes) {
        try {
            // A pending value comes first, and get() waits for it. An entry with neither a pending
            // nor a present value stands for a deleted key.
            const bool isDone = entry.coming.valid() ? update.Write(file, entry.coming.get())
                                : entry.value        ? update.Write(file, *entry.value)
                                                     : update.Delete(file);
            if (!isDone) problem = errno;
        } catch (const std::exception&) {
            problem = ECANCELED;  // the value couldn't be computed, which must not hold up the others
        }
    }
    // Finish is called even if some files failed, and its own error takes precedence over theirs.
    return update.Finish() ? problem : errno;
}

PreferenceStore::Entry& PreferenceStore::At(std::string_view key) {
    Entry& entry = Place(key);
    if (!entry.coming.valid()) return entry;
    try {
        // The future is detached before get(), which may throw, and the entry then holds a plain
        // value that later reads return at once.
        entry.value = std::exchange(entry.coming, {}).get();
        return entry;
    } catch (const std::exception& error) {
        Log::Error("{} keeps its stored value: {}", key, error.what());
        // Without its entry, the key is loaded from its file again. `entry` dangles from here on,
        // and its changed mark is gone.
        entries.erase(Files::SafeName(key));
        return Place(key);
    }
}

PreferenceStore::Entry& PreferenceStore::Place(std::string_view key) { return EntryOfFile(Files::SafeName(key)); }

PreferenceStore::Entry& PreferenceStore::EntryOfFile(const std::string& file) {
    // An existing entry is returned without looking at the disk. References to entries survive
    // insertions into the map, but not the erasure in At.
    const auto [place, isNew] = entries.try_emplace(file);
    Entry& entry = place->second;
    const std::string path = folder + '/' + file;
    if (!isNew || !Files::Exists(path)) return entry;
    entry.value = Files::TryReadText(path);
    entry.isUnreadable = !entry.value;
    if (entry.isUnreadable) Log::Error("Can't read {}, so it will not be replaced: {}", path, std::strerror(errno));
    return entry;
}

void PreferenceStore::Set(std::string_view key, std::optional<std::string> value) {
    Entry& entry = At(key);
    // Setting an equal value, or deleting a missing key, causes no write. An earlier changed mark
    // stays.
    if (entry.value == value) return;
    entry.value = std::move(value);
    entry.changed = true;
}

}  // namespace Engine
