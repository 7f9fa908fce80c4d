#include <gmock/gmock.h>
#include <SDL.h>

#include <chrono>
#include <thread>

#include "engine/device/DesktopDevice.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"

namespace Engine {

using testing::ElementsAre;

TEST(Device, OpensOnlyKnownKindsOfLinks) {
    DeviceStandIn device;
    // The part before the colon must match a known kind as a whole, so a leading space or one more
    // letter is enough to refuse a link.
    for (const char* link : {"file:///etc/passwd", "javascript:alert(1)", "/bin/sh", "--help", "https", "", ":",
                             " https://example.org", "httpsx://example.org"})
        EXPECT_FALSE(device.OpenLink(link)) << link;
    EXPECT_TRUE(device.OpenLink("HTTPS://example.org/?a=b:c"));
    EXPECT_TRUE(device.OpenLink("mailto:help@example.org?subject=Hi"));
    EXPECT_TRUE(device.OpenLink("market://details?id=town"));
    EXPECT_THAT(device.calls, ElementsAre("Open HTTPS://example.org/?a=b:c", "Open mailto:help@example.org?subject=Hi",
                                          "Open market://details?id=town"));
}

TEST(Device, TheLastMadeIsCurrentWhileItLives) {
    DeviceStandIn first({.packageId = "first"});
    {
        // The end of the block destroys this device, and the first must become current again.
        DeviceStandIn second({.packageId = "second"});
        EXPECT_EQ(Device::Current().application.packageId, "second");
    }
    EXPECT_EQ(Device::Current().application.packageId, "first");
}

TEST(DesktopDevice, LinksReachTheOpenerAsOneArgument) {
    TemporaryFolder folder;
    const std::string opened = folder / "opened";
    // This script takes the place of the system's opener, as its folder comes first in `PATH`. It
    // ends each argument with a bar, and renames the finished file so that the waiting loop never
    // sees half of it.
    Files::Write(folder / "xdg-open",
                 "#!/bin/sh\nprintf '%s|' \"$@\" > '" + opened + ".new'\nmv '" + opened + ".new' '" + opened + "'\n");
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder.path + ':' + path).c_str(), 1);

    // A shell would run the `touch` in this link and split it at the semicolon.
    const std::string link = "https://example.org/?a=$(touch " + folder.path + "/harm)&b='c d\"; ls *";
    EXPECT_TRUE(DesktopDevice({}).OpenLink(link));
    // The opener may still be running when `OpenLink` returns, so this waits for up to five
    // seconds.
    for (int i = 0; i < 500 && !Files::Exists(opened); i++) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    setenv("PATH", path.c_str(), 1);
    EXPECT_EQ(Files::ReadText(opened), link + '|');
    EXPECT_FALSE(Files::Exists(folder / "harm"));
}

TEST(DesktopDevice, LanguageComesFromTheUsersSettings) {
    struct Case {
        const char *list, *locale, *language;
    };
    // `LANGUAGE` goes before the locale and counts with its first entry. The locale "C" names no
    // language.
    for (const Case& c : {Case{"", "ru_RU.UTF-8", "ru"}, Case{"de:en", "ru_RU.UTF-8", "de"}, Case{"", "fr", "fr"},
                          Case{"", "C.UTF-8", ""}, Case{"", "", ""}}) {
        setenv("LANGUAGE", c.list, 1);
        setenv("LC_ALL", c.locale, 1);
        EXPECT_EQ(DesktopDevice({}).Language(), c.language) << c.list << ' ' << c.locale;
    }
    unsetenv("LANGUAGE");
    unsetenv("LC_ALL");
}

TEST(DesktopDevice, AsksTheMainLoopToQuit) {
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    DesktopDevice({}).Quit();
    EXPECT_TRUE(SDL_HasEvent(SDL_QUIT));
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

}  // namespace Engine
