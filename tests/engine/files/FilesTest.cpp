/*
 * Exercises reading, writing, listing and deleting on real files, with a fresh temporary folder
 * for most tests. Failures are expected as return values, such as false, zero or something empty,
 * and not as exceptions. The last test works on environment variables alone and puts HOME back
 * afterwards.
 */
#include "engine/files/Files.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/files/TemporaryFolder.h"

namespace Engine {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(Files, KeepWhatIsWritten) {
    TemporaryFolder folder;
    const std::string path = folder / "notes";
    // The length is given because the text contains a zero byte, at which the constructor would
    // otherwise stop.
    const std::string text("one\0two\r\n", 9);
    EXPECT_TRUE(Files::Write(path, text));
    EXPECT_EQ(Files::ReadText(path), text);

    EXPECT_TRUE(Files::Append(path, std::vector<std::uint8_t>{0, 255}));
    // 9 bytes of text and 2 appended.
    EXPECT_EQ(Files::Size(path), 11u);
    EXPECT_EQ(Files::ReadBytes(path).back(), 255);

    EXPECT_TRUE(Files::Append(folder / "new", "x"));
    EXPECT_EQ(Files::ReadText(folder / "new"), "x");
}

TEST(Files, WriteNeverTouchesTheOldContent) {
    TemporaryFolder folder;
    const std::string path = folder / "notes";
    Files::Write(path, "the old text");
    // Opened before the second write and read after it: the old content must remain intact for
    // whoever has the file open, so Write can't empty it in place.
    std::ifstream reader(path);
    EXPECT_TRUE(Files::Write(path, "new"));
    EXPECT_EQ(std::string(std::istreambuf_iterator(reader), {}), "the old text");
    EXPECT_EQ(Files::ReadText(path), "new");
}

TEST(Files, MissingOnesAreEmpty) {
    TemporaryFolder folder;
    const std::string missing = folder / "a/b";
    EXPECT_FALSE(Files::Exists(missing));
    EXPECT_EQ(Files::Size(missing), 0u);
    EXPECT_EQ(Files::ReadText(missing), "");
    EXPECT_THAT(Files::ReadBytes(missing), IsEmpty());
    EXPECT_THAT(Files::List(missing), IsEmpty());
    EXPECT_EQ(Files::FreeSpace(missing), 0u);
    EXPECT_FALSE(Files::MayWrite(missing));
    // Deleting what isn't there counts as success, but writing doesn't create the folders above a
    // file.
    EXPECT_TRUE(Files::Delete(missing));

    EXPECT_FALSE(Files::Write(missing, "x"));
    EXPECT_FALSE(Files::Append(missing, "x"));
    EXPECT_EQ(Files::ReadText(folder.path), "") << "a folder has no text";
}

TEST(Files, FoldersAreMadeListedAndDeleted) {
    TemporaryFolder folder;
    const std::string inner = folder / "a/b/c";
    EXPECT_TRUE(Files::MakeFolder(inner));
    EXPECT_TRUE(Files::MakeFolder(inner)) << "there already";
    EXPECT_TRUE(Files::MayWrite(inner));
    EXPECT_GT(Files::FreeSpace(inner), 0u);

    for (const char* name : {"b", "a", ".hidden"}) Files::Write(inner + '/' + name, "");
    Files::MakeFolder(inner + "/subfolder");
    // Names come sorted, without hidden files and subfolders.
    EXPECT_THAT(Files::List(inner), ElementsAre("a", "b"));

    EXPECT_FALSE(Files::Delete(inner)) << "not empty";
    EXPECT_TRUE(Files::Delete(inner + "/a"));
    EXPECT_THAT(Files::List(inner), ElementsAre("b"));
    EXPECT_FALSE(Files::MakeFolder(inner + "/b")) << "a file has that name";
}

TEST(Files, DataFolderFollowsTheUsersChoice) {
    struct Case {
        const char *chosen, *folder;
    };
    // Copied into a string, since setenv may invalidate the pointer from getenv, which may also be
    // null.
    const std::string home = std::getenv("HOME") ? std::getenv("HOME") : "";
    setenv("HOME", "/home/ann", 1);
    // An empty or relative choice is ignored in favour of the default below HOME.
    for (const Case& c : {Case{"/big", "/big/town"}, Case{"", "/home/ann/.local/share/town"},
                          Case{"relative", "/home/ann/.local/share/town"}}) {
        setenv("XDG_DATA_HOME", c.chosen, 1);
        EXPECT_EQ(Files::DataFolder("town"), c.folder);
    }
    unsetenv("XDG_DATA_HOME");
    setenv("HOME", home.c_str(), 1);
}

}  // namespace Engine
