/*
 * Checks that a profile packed into a zip archive, with or without a password, comes back
 * unchanged, and that cut, altered or oversized archives yield no wrong text. The tests pass
 * archive bytes to Opened, which loads them into the shared file and sums up the outcome as "no",
 * "cut" or "whole". The entries are then read from file itself, which is also a profile
 * dictionary.
 */
#include "player/archive/ZipFile.h"

#include "core/data/StringUtils.h"
#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

using testing::IsEmpty;
using testing::Pair;
using testing::UnorderedElementsAre;

const ProfileDictionary Profile = {
    {"lvl", "7"}, {"nick", ""}, {"Ключ", "Привет \xF0\x9F\x90\x94"}, {"it", std::string(5000, '{') + "\"\\\n"}};

class ZipFileTest : public testing::Test {
protected:
    std::string Opened(std::string_view archive, std::string_view password = "") {
        const bool isOpen = file.Load(archive, password);
        return !isOpen ? "no" : file.IsWhole() ? "whole" : "cut";
    }

    TestEngine engine;
    ZipFile file;
};

}  // namespace

TEST_F(ZipFileTest, KeepsEveryText) {
    for (const char* password : {"", "secret", "ключ"}) {
        SCOPED_TRACE(password);
        const std::string archive = ZipFile::Save(Profile, password);
        // Fifty braces in a row would be found if the text were stored unpacked. With the empty
        // password, encryption can't be what hides them.
        EXPECT_EQ(archive.find(std::string(50, '{')), std::string::npos);
        EXPECT_EQ(Opened(archive, password), "whole");
        ProfileDictionary expected = Profile;
        expected["fix"] = "some text fix";
        // The archive also brings an entry named "fix", so the four entries saved come back as
        // five.
        EXPECT_EQ(static_cast<ProfileDictionary&>(file), expected);
    }
    EXPECT_EQ(Opened(ZipFile::Save({}, "secret"), "secret"), "whole");
    EXPECT_THAT(file, UnorderedElementsAre(Pair("fix", "some text fix")));
    EXPECT_EQ(engine.TakeLog(), "");
}

TEST_F(ZipFileTest, ReadsWhatAnArchiverPacked) {
    constexpr const char* Packed =
        "UEsDBAoAAAAAADZAml0AAAAAAAAAAAAAAAAEAAAAb2xkL1BLAwQKAAkAAAA2QJpdriuxhA0AAAABAAAACwAAAG9sZC9sdmwudHh0"
        "flpANw4tkMzhIPPUUVBLBwiuK7GEDQAAAAEAAABQSwMEFAAJAAgANkCaXWGbwFsZAAAAHwAAAAoAAABvbGQvaXQudHh0JlFu46x8"
        "3pKb4xrAYIiL96tpYLRURWFLhFBLBwhhm8BbGQAAAB8AAABQSwMECgAJAAAAL0CaXQAAAAAMAAAAAAAAAAUAAABlbXB0efmjkHpk"
        "/WMewJLe+1BLBwgAAAAADAAAAAAAAABQSwECHgMKAAAAAAA2QJpdAAAAAAAAAAAAAAAABAAAAAAAAAAAABAA7UEAAAAAb2xkL1BL"
        "AQIeAwoACQAAADZAml2uK7GEDQAAAAEAAAALAAAAAAAAAAEAAACkgSIAAABvbGQvbHZsLnR4dFBLAQIeAxQACQAIADZAml1hm8Bb"
        "GQAAAB8AAAAKAAAAAAAAAAEAAACkgWgAAABvbGQvaXQudHh0UEsBAh4DCgAJAAAAL0CaXQAAAAAMAAAAAAAAAAUAAAAAAAAAAAAA"
        "AKSBuQAAAGVtcHR5UEsFBgAAAAAEAAQA1gAAAPgAAAAAAA==";
    EXPECT_EQ(Opened(StringUtils::Decode(Packed), "secret"), "whole");
    EXPECT_THAT(file, UnorderedElementsAre(Pair("lvl", "5"), Pair("it", R"({"l":[0,0,0,0,0,0,0,0,0,0,0,0]})"),
                                           Pair("empty", "")));
}

TEST_F(ZipFileTest, PassesOverWhatHasNoSize) {
    using namespace std::string_literals;
    // The entry's header gives zero sizes, and the real ones follow its data, so the reader has to
    // find the next entry without them. The s suffix keeps the zero bytes, the first of which
    // would end a plain C string.
    const std::string streamed =
        "PK\3\4\24\0\10\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\4\0\0\0lost"s
        "textPK\7\10\0\0\0\0\4\0\0\0\4\0\0\0"s;
    EXPECT_EQ(Opened(streamed + ZipFile::Save({{" ", "?"}, {"a/ ", "?"}, {"b", "2"}}, "")), "whole");
    EXPECT_THAT(file, UnorderedElementsAre(Pair("b", "2"), Pair("fix", "some text fix")));
    EXPECT_EQ(engine.TakeInfo(), "zip wrong name  \nzip wrong name a/ ");
}

TEST_F(ZipFileTest, AWrongPasswordOpensNothing) {
    const std::string archive = ZipFile::Save(Profile, "secret");
    for (const char* password : {"", "Secret", "secret "}) {
        EXPECT_EQ(Opened(archive, password), "no") << password;
        EXPECT_THAT(file, IsEmpty());
        EXPECT_EQ(engine.TakeLog(), "Error reading zip file:\n wrong password or damaged data");
    }
    // An empty archive doesn't open either, but logs no error.
    EXPECT_EQ(Opened(""), "no");
    EXPECT_EQ(engine.TakeLog(), "");
}

TEST_F(ZipFileTest, ACutArchiveGivesItsFirstEntries) {
    const std::string archive = ZipFile::Save(Profile, "secret");
    const size_t directory = archive.find("PK\1\2");
    size_t most = 0;
    for (size_t size = 1; size < archive.size(); size++) {
        // Once the four bytes of the first directory signature are there, the archive counts as
        // whole, even if the rest of the directory is missing. Any shorter piece still opens, down
        // to a single byte, and gives complete texts only.
        ASSERT_EQ(Opened(archive.substr(0, size), "secret"), size < directory + 4 ? "cut" : "whole") << size;
        ASSERT_GE(file.size(), most);
        most = file.size();
        for (const auto& [name, text] : file) ASSERT_EQ(text, name == "fix" ? "some text fix" : Profile.at(name));
    }
    EXPECT_EQ(most, Profile.size() + 1);
    EXPECT_EQ(engine.TakeLog(), "");
}

TEST_F(ZipFileTest, DamageNeverGivesAWrongText) {
    engine.AllowErrors("Error reading zip file");
    const std::string archive = ZipFile::Save({{"a", "one"}, {"b", "two"}}, "secret");
    for (size_t place = 0; place < archive.size(); place++) {
        std::string damaged = archive;
        // Flips one bit in each byte in turn: in byte 10 it is bit 2, as 10 % 8 is 2.
        damaged[place] = static_cast<char>(damaged[place] ^ 1 << place % 8);
        file.Load(damaged, "secret");
        for (const auto& [name, text] : file) {
            ASSERT_THAT(text, testing::AnyOf("one", "two", "some text fix")) << "byte " << place;
        }
        // Damage may cost entries, but then the archive must not pass for whole.
        if (file.IsWhole()) ASSERT_TRUE(file.contains("a") && file.contains("b")) << "byte " << place;
    }
}

TEST_F(ZipFileTest, HostileArchivesDontFillTheMemory) {
    engine.AllowErrors("Error reading zip file");
    // 65 << 20 bytes are 65 MiB of spaces, which pack into very little. The load fails, yet the
    // entry read before them stays.
    const std::string bomb = ZipFile::Save({{"a", "1"}, {"b", std::string(65 << 20, ' ')}}, "");
    EXPECT_EQ(Opened(bomb), "no");
    EXPECT_EQ(file.size(), 1u);

    std::string claims = ZipFile::Save({{"a", "1"}}, "");
    // A zip entry's header holds the packed size at offset 18 and the unpacked one at 22. The huge
    // unpacked size alone is refused, while a packed size reaching past the end makes the archive
    // look cut.
    claims.replace(22, 4, "\xFF\xFF\xFF\xFF");  // its unpacked size
    EXPECT_EQ(Opened(claims), "no");
    claims.replace(18, 4, "\xFF\xFF\xFF\xFF");  // and its packed one
    EXPECT_EQ(Opened(claims), "cut");

    const std::string archive = ZipFile::Save({{"../a", "1"}}, "");
    std::string many;
    // Repeats the record of the first entry, which ends where the next signature begins. Equal
    // names collapse into one entry, and "../a" comes back as "a", without its folder.
    for (int i = 0; i < 10'000; i++) many += archive.substr(0, archive.find("PK", 1));
    EXPECT_EQ(Opened(many + archive), "whole");
    EXPECT_THAT(file, UnorderedElementsAre(Pair("a", "1"), Pair("fix", "some text fix")));
}

}  // namespace Tolvar::SDK
