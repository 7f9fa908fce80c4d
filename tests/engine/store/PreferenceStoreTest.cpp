/*
 * Stores preferences in real folders and opens a second store on the same path to see what
 * actually reached the disk. Changes live in the store until a flush writes them, one file for
 * each key, so the tests look at file counts and file numbers too. Others make flushes fail, run
 * them in the background, hand over values that are computed late or not at all, and let two
 * stores compete for one folder. The last test kills processes in the middle of flushes and checks
 * that each value is still whole.
 */
#include "engine/store/PreferenceStore.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <filesystem>
#include <random>
#include <thread>

#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"

namespace Engine {

namespace {

constexpr const char* InMemory = "/dev/shm";  // a busy disk slows nothing here

// The inode number, which changes when a file is replaced by a new one. It is 0 when there is no
// such file, since the struct starts out zeroed.
ino_t FileNumber(const std::string& path) {
    struct stat facts = {};
    stat(path.c_str(), &facts);
    return facts.st_ino;
}

// Lets processes die at random moments while they flush new values of several sizes.
void KillFlushes(int times, unsigned seed) {
    // A long value between two short ones, so that a death can fall inside a long write as well as
    // between files.
    constexpr std::array<std::size_t, 3> Sizes = {10, 10'000, 10};
    const auto text = [&](std::size_t key, int version) {
        // The number in front tells versions apart that share a letter: 1 and 27 both use 'b'. A
        // value cut short or mixed from two versions matches neither.
        return std::to_string(version) + std::string(Sizes[key], char('a' + version % 26));
    };
    const auto change = [&](PreferenceStore& store, int version) {
        for (std::size_t key = 0; key < Sizes.size(); key++) store.SetString(std::to_string(key), text(key, version));
    };
    TemporaryFolder folder(InMemory);
    // Version 0 has to be on disk before the first death, because the zeros in versions below
    // claim just that.
    PreferenceStore first(folder.path);
    change(first, 0);
    ASSERT_TRUE(first.Flush());

    std::mt19937 random(seed);
    double halfWay = 1000;  // microseconds; soon fits the machine
    std::array<int, Sizes.size()> versions = {};
    for (int version = 1; version <= times; version++) {
        PreferenceStore store(folder.path);
        change(store, version);
        // The child gets a copy of the store with its unflushed changes. It leaves by _exit, which
        // runs no destructors, so it doesn't clean up the folder that the parent still uses.
        const pid_t child = _Fork();
        if (child == 0) {
            store.Flush();
            _exit(0);
        }
        // Anywhere from at once to twice halfWay, at first up to 2 milliseconds.
        usleep(std::uniform_int_distribution<useconds_t>(0, useconds_t(2 * halfWay))(random));
        // Also fine when the child has already finished: its process number stays taken until
        // waitpid. Only after waitpid is it certain that nobody writes any more, so the check
        // comes after it.
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);

        // Reads the folder afresh, as the next start of a game would.
        PreferenceStore next(folder.path);
        std::size_t written = 0;
        for (std::size_t key = 0; key < Sizes.size(); key++) {
            const std::string found = next.GetString(std::to_string(key));
            // Keys are judged one by one: some may be new and others old after the same death, but
            // each must be the new version or the last one seen whole.
            if (found == text(key, version)) {
                versions[key] = version;
                written++;
            }
            ASSERT_TRUE(found == text(key, versions[key])) << "key " << key << " after death " << version;
        }
        // Steers the deaths into the flush: if nothing was written the next child gets more time,
        // if everything was it gets less. 1000 becomes 1300 or about 769; a flush cut in the
        // middle leaves it alone.
        if (written == 0) halfWay *= 1.3;
        if (written == Sizes.size()) halfWay /= 1.3;
    }
}

}  // namespace

// A value is an int only if the whole text is one and fits: 2147483648 is one too large and gives
// 0, as does trailing text. An empty value and a missing key read alike, and only Has tells them
// apart.
TEST(PreferenceStore, ReadsBothKindsEitherWay) {
    struct Case {
        const char* text;
        int number;
    };
    TemporaryFolder folder;
    PreferenceStore store(folder.path);
    for (const Case& c :
         {Case{"12", 12}, Case{"-2147483648", INT32_MIN}, Case{"2147483648", 0}, Case{"12 coins", 0}, Case{"", 0}}) {
        SCOPED_TRACE(c.text);
        store.SetString("key", c.text);
        EXPECT_TRUE(store.Has("key"));
        EXPECT_EQ(store.GetInt("key"), c.number);
    }
    store.SetInt("key", -7);
    EXPECT_EQ(store.GetString("key"), "-7");
    EXPECT_FALSE(store.Has("other"));
    EXPECT_EQ(store.GetString("other"), "");
    EXPECT_EQ(store.GetInt("other"), 0);
}

TEST(PreferenceStore, TheNextStartSeesWhatWasFlushed) {
    TemporaryFolder folder;
    const std::string path = folder / "made/on/demand";
    PreferenceStore store(path);
    store.SetString("empty", "");
    store.SetInt("Music", 1);
    store.SetInt("SFX", 1);
    EXPECT_TRUE(store.Flush());
    // Neither this change nor the deletion is flushed yet, so the next store must still see both
    // old values.
    store.SetInt("Music", 0);
    store.Delete("SFX");
    {
        PreferenceStore next(path);
        EXPECT_TRUE(next.Has("empty"));
        EXPECT_EQ(next.GetInt("Music"), 1);
        EXPECT_TRUE(next.Has("SFX"));
    }
    EXPECT_TRUE(store.Flush());
    {
        PreferenceStore next(path);
        EXPECT_EQ(next.GetInt("Music"), 0);
        EXPECT_FALSE(next.Has("SFX"));
        // Deletes only what was there before: the key set afterwards survives the flush.
        next.DeleteAll();
        next.SetInt("after", 5);
        EXPECT_FALSE(next.Has("empty"));
        EXPECT_TRUE(next.Flush());
    }
    PreferenceStore last(path);
    EXPECT_FALSE(last.Has("empty"));
    EXPECT_FALSE(last.Has("Music"));
    EXPECT_EQ(last.GetInt("after"), 5);
}

// Keys become file names, so those with slashes, dots, zero bytes or great length must neither
// leave the folder nor share a file.
TEST(PreferenceStore, HostileKeysStayInTheFolderAndApart) {
    const std::string letters(3000, 'a');
    // The lengths 2 and 3 are given because a literal alone would end at its zero byte. The two
    // long keys differ only in their last character, far behind the 255 bytes that a file name
    // usually may have.
    const std::array<std::string, 16> keys = {"",       ".",           "..",          "../../x",   "/etc/passwd", "x",
                                              "X",      "x\n",         {"x\0", 2},    {"x\0y", 3}, "%",           "%2E",
                                              "Деньги", letters + "1", letters + "2", "a/../../x"};
    TemporaryFolder folder;
    const std::string path = folder / "deep/store";
    PreferenceStore store(path);
    // Counts from 1, because 0 is what a missing key would give.
    for (std::size_t i = 0; i < keys.size(); i++) store.SetInt(keys[i], int(i) + 1);
    EXPECT_TRUE(store.Flush());

    PreferenceStore next(path);
    for (std::size_t i = 0; i < keys.size(); i++) EXPECT_EQ(next.GetInt(keys[i]), int(i) + 1) << keys[i];
    int files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path)) files += !entry.is_directory();
    // As many files as keys below the whole temporary folder, and the same number directly in the
    // store's own: none has gone to a folder above it.
    EXPECT_EQ(files, int(keys.size()));
    EXPECT_EQ(Files::List(path).size(), keys.size());
}

TEST(PreferenceStore, FlushWritesOnlyWhatChanged) {
    TemporaryFolder folder(InMemory);
    PreferenceStore store(folder.path);
    for (int i = 0; i < 2000; i++) store.SetInt("key" + std::to_string(i), i);
    ASSERT_TRUE(store.Flush());

    const std::vector<std::string> files = Files::List(folder.path);
    ASSERT_EQ(files.size(), 2000u);
    std::vector<ino_t> before;
    // Kept in the order of files, so that the same index finds the same file after the second
    // flush.
    for (const std::string& file : files) before.push_back(FileNumber(folder / file));

    PreferenceStore next(folder.path);
    next.SetInt("key7", -1);
    // Setting a value equal to the stored one must not cause a write.
    next.SetInt("key8", 8);  // as it was
    next.SetString("key1999", "new");
    ASSERT_TRUE(next.Flush());
    std::vector<std::string> written;
    for (std::size_t i = 0; i < files.size(); i++) {
        if (FileNumber(folder / files[i]) != before[i]) written.push_back(files[i]);
    }
    // In the order of Files::List, where key1999 comes before key7.
    EXPECT_EQ(written, (std::vector<std::string>{"key1999", "key7"}));
}

TEST(PreferenceStore, AFailedFlushSaysSoAndIsMadeUpFor) {
    TemporaryFolder folder;
    PreferenceStore store(folder.path);
    // A folder where the value's file should go makes that one write fail; the other key must be
    // written all the same.
    Files::MakeFolder(folder / "blocked");
    store.SetInt("blocked", 1);
    store.SetInt("free", 2);
    EXPECT_FALSE(store.Flush());
    EXPECT_EQ(PreferenceStore(folder.path).GetInt("free"), 2);

    Files::Delete(folder / "blocked");
    // The failed value is still waiting in the store, so it needn't be set again.
    EXPECT_TRUE(store.Flush());
    EXPECT_EQ(PreferenceStore(folder.path).GetInt("blocked"), 1);

    // The path of this store is a file, so its folder can't be made.
    PreferenceStore inAFile(folder / "free");
    inAFile.SetInt("key", 1);
    EXPECT_FALSE(inAFile.Flush());
}

TEST(PreferenceStore, BackgroundFlushesComeInOrder) {
    TemporaryFolder folder(InMemory);
    PreferenceStore store(folder.path);
    const auto make = [](int size) { return std::string(std::size_t(size), 'x'); };
    for (int size = 50; size > 0; size--) {
        // A deferred future computes its text only when somebody asks for it, so the store may get
        // it long after SetString.
        store.SetString("late", std::async(std::launch::deferred, make, 100 * size));
        store.SetInt("size", size);
        store.FlushInBackground();
        // Reading in between must give the newest value, even with flushes still under way.
        if (size % 10 == 0) EXPECT_EQ(store.GetString("late").size(), 100u * unsigned(size));
    }
    EXPECT_TRUE(store.Flush());
    // The last round has size 1. If an older flush finished after a newer one, a longer text would
    // stand here.
    EXPECT_EQ(PreferenceStore(folder.path).GetString("late"), make(100));
    EXPECT_EQ(PreferenceStore(folder.path).GetInt("size"), 1);

    Files::MakeFolder(folder / "blocked");
    store.SetInt("blocked", 1);
    store.FlushInBackground();
    // The failure in the background isn't lost: the next flush tries the blocked key again and
    // reports it.
    EXPECT_FALSE(store.Flush());
    EXPECT_FALSE(store.FlushInBackground().get());
    Files::Delete(folder / "blocked");
    EXPECT_TRUE(store.FlushInBackground().get()) << "it tries again";
    EXPECT_EQ(PreferenceStore(folder.path).GetInt("blocked"), 1);
}

TEST(PreferenceStore, AValueThatCantBeComputedLosesNothingStored) {
    TemporaryFolder folder(InMemory);
    PreferenceStore store(folder.path);
    // Gives the key a value whose computation throws, as when memory runs out while a game is
    // saved.
    const auto fail = [&store] {
        store.SetString("save", std::async(std::launch::deferred, []() -> std::string { throw std::bad_alloc(); }));
    };
    store.SetString("save", "a town");
    ASSERT_TRUE(store.Flush());

    fail();
    store.SetInt("first", 1);
    store.FlushInBackground();
    store.SetInt("second", 2);
    store.FlushInBackground();
    EXPECT_FALSE(store.Flush());
    PreferenceStore next(folder.path);
    EXPECT_EQ(next.GetString("save"), "a town");
    // 1 + 2: both other keys were written, although the value between them failed.
    EXPECT_EQ(next.GetInt("first") + next.GetInt("second"), 3);

    fail();
    // Asking for the value computes it, fails and falls back to the stored one. With that the
    // change is given up, so the next flush has nothing left to fail on.
    EXPECT_EQ(store.GetString("save"), "a town");
    EXPECT_TRUE(store.Flush());
    EXPECT_EQ(PreferenceStore(folder.path).GetString("save"), "a town");
}

TEST(PreferenceStore, NeverReplacesAFileThatItCouldNotRead) {
    const TemporaryFolder folder(InMemory);
    // Reading this file fails even for root, whom permissions don't stop.
    std::filesystem::create_symlink("/proc/self/mem", folder / "save");
    PreferenceStore store(folder.path);
    EXPECT_EQ(store.FindUnreadable(), folder / "save");
    // Both ways to set a value are tried, the ready text and the one computed later.
    store.SetString("save", "a new town");
    store.SetString("save", std::async(std::launch::deferred, [] { return std::string("a new town"); }));
    store.SetInt("other", 1);
    store.Flush();
    // Still the link, so no new file was moved over it, while the other key was written as usual.
    EXPECT_TRUE(std::filesystem::is_symlink(folder / "save"));
    EXPECT_EQ(Files::ReadText(folder / "other"), "1");
}

// The claim belongs to a store object and ends with it: the block below must close before the
// second claim can succeed.
TEST(PreferenceStore, IsClaimedByOneGameAtATime) {
    const TemporaryFolder folder(InMemory);
    {
        PreferenceStore first(folder.path);
        EXPECT_TRUE(first.Claim());
        first.SetInt("level", 2);
        EXPECT_TRUE(first.Flush());
        // Claim doesn't wait for a game that is still being played.
        const auto start = std::chrono::steady_clock::now();
        EXPECT_FALSE(PreferenceStore(folder.path).Claim(60));
        // Far below the 60 that Claim may wait, so it must have given up early.
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(30));
    }
    auto closing = std::make_unique<PreferenceStore>(folder.path);
    EXPECT_TRUE(closing->Claim());
    // The store keeps its claim but announces its end. A Claim without a wait still fails, and one
    // with a wait holds out until the store is gone.
    closing->PrepareRelease();
    EXPECT_FALSE(PreferenceStore(folder.path).Claim());
    // Declared after closing and so destroyed before it; the destructor of such a future waits for
    // its thread.
    const std::future<void> end = std::async(std::launch::async, [&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        closing.reset();
    });
    EXPECT_TRUE(PreferenceStore(folder.path).Claim(60));
}

// 200 deaths, in four processes side by side: under the sanitizers each one takes its time.
TEST(PreferenceStore, DyingInAFlushLeavesWholeValues) {
    std::array<pid_t, 4> workers;
    for (std::size_t i = 0; i < workers.size(); i++) {
        workers[i] = _Fork();
        // A worker must leave here, or it would go on to fork workers of its own. Its number is
        // the seed, so the four die at different moments, and its exit code carries any failure to
        // the parent.
        if (workers[i] == 0) {
            KillFlushes(50, unsigned(i));
            _exit(HasFailure());
        }
    }
    for (const pid_t worker : workers) {
        int end = -1;
        waitpid(worker, &end, 0);
        // 0 means a normal exit without failures; a crash or a failed waitpid gives something
        // else.
        EXPECT_EQ(end, 0) << "the reason stands above";
    }
}

}  // namespace Engine
