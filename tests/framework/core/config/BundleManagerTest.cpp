/*
 * Checks how the running program finds its own entry in a list of bundles, how it describes
 * itself, and how it changes to another entry. Builds writes the list as JSON content and pretends
 * to be the program "town" on a chosen system; BundleManager then reads both when a test asks for
 * data. Each test creates its own Builds, so nothing chosen in one case reaches the next.
 */
#include "core/config/BundleManager.h"

#include "core/config/CurrentBundle.h"
#include "core/Types.h"
#include "engine/assets/TestContent.h"
#include "engine/device/DeviceStandIn.h"

namespace Tolvar::SDK {
namespace {

// Settings attached to a bundle. The key repeats the platform of its bundle, so reading it tells
// which entry was found.
class Keys : public BundleData {
public:
    static void Describe(TypeBuilder<Keys>& type) { type.Name("Keys").Base<BundleData>().Field("key", &Keys::key); }
    std::string key;
};

/// A program on some system, whose content lists these builds.
struct Builds {
    explicit Builds(const char* forced, Platform system,
                    const std::vector<std::pair<const char*, const char*>>& bundles)
        : device({.packageId = "town", .version = "1.2", .platform = system}) {
        // Types have to be registered before the content is read, since the JSON refers to "Keys"
        // by its registered name.
        RegisterCoreTypes();
        Type::Register<Keys>();
        std::string list;
        for (const auto& [name, platform] : bundles) {
            // Doubled braces come out of fmt::format as single ones, and every entry after the
            // first gets a comma in front.
            list +=
                fmt::format(R"({}{{"BundleName": "{}", "Platform": "{}", "data": [{{"type": "Keys", "key": "{}"}}]}})",
                            list.empty() ? "" : ", ", name, platform, platform);
        }
        content.Write("DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["Bundles"]})");
        content.Write("Bundles.json",
                      fmt::format(R"({{"type": "Tolvar.SDK.BundleManager", "ForcePlatform": "{}", "Revision": 7,
                                      "bundles": [{}]}})",
                                  forced, list));
    }

    // Members are built in this order, before the constructor's body writes the files.
    TestContent content;
    DeviceStandIn device;
};

TEST(BundleManager, FindsTheRunningBuildAndItsSettings) {
    struct Case {
        const char* name;
        const char* forced;
        Platform system;
        std::vector<std::pair<const char*, const char*>> bundles;
        const char* found;
        const char* log;
    };
    // An entry has to match both name and platform. In "main shop" the farm is passed over because
    // the program is called town. "AMAZON" forced on Android beats the plain ANDROID entry,
    // whereas "IOS" forced on an iOS device has no such effect and the ANDROID entry is found. The
    // last two cases differ in their message: the name exists for another platform, or not at all.
    for (const Case& c :
         {Case{"main shop", "NONE", Platform::Linux, {{"farm", "ANDROID"}, {"town", "ANDROID"}}, "ANDROID", ""},
          Case{"forced shop", "AMAZON", Platform::Android, {{"town", "ANDROID"}, {"town", "AMAZON"}}, "AMAZON", ""},
          Case{"only Android shops are forced",
               "IOS",
               Platform::Ios,
               {{"town", "IOS"}, {"town", "ANDROID"}},
               "ANDROID",
               ""},
          Case{"else that of the system", "NONE", Platform::Windows, {{"town", "MAC"}, {"town", "WIN"}}, "WIN", ""},
          Case{"other platforms", "NONE", Platform::Windows, {{"town", "MAC"}}, "", "Bundle town for WIN is not set!"},
          Case{"other programs", "NONE", Platform::Linux, {{"farm", "WIN"}}, "", "There is no bundles for town"}}) {
        SCOPED_TRACE(c.name);
        Builds builds(c.forced, c.system, c.bundles);
        const Ref<Keys> keys = BundleManager::GetData<Keys>();
        EXPECT_EQ(keys ? keys->key : "", c.found);
        EXPECT_EQ(builds.content.engine.TakeLog(), c.log);
        if (keys) EXPECT_EQ(keys->Owner, BundleManager::CurrentBundle());
    }
}

TEST(BundleManager, DescribesBuildAndDevice) {
    Builds builds("RUSTORE", Platform::Android, {});
    builds.device.facts.model = "Abacus 3";
    StaticEvent<std::string&>& collector = CurrentBundle::InfoCollector;
    // Listeners get the text by reference and append to it, so what they add shows up in fullInfo.
    collector.Add(&SceneObject::Create("account"), [](std::string& text) { text += "\r\nplayer: 5"; });
    const std::string info = CurrentBundle::fullInfo();
    for (const char* part : {"device: Abacus 3 ", "bundle: town v.1.2(7) for RUSTORE u1.0\r\n", " - Unknown  town\r\n",
                             "\r\nIMEI: ", "\r\nplayer: 5"}) {
        EXPECT_THAT(info, testing::HasSubstr(part));
    }
    EXPECT_EQ(CurrentBundle::PlatformName(), "RuStore");
}

TEST(BundleManager, ChangesToAnotherBuild) {
    Builds builds("NONE", Platform::Windows, {{"town", "ANDROID"}, {"portal", "WEB_OK"}});
    // The platform name is found regardless of case: "web_ok" gives WEB_OK. After the change
    // GetData answers from the new bundle.
    BundleManager::ChangeCurrentBundle(CurrentBundle::GetPlatformByName("web_ok"), "portal");
    EXPECT_EQ(builds.content.engine.TakeInfo(), "Found bundle: portal (WEB_OK)");
    EXPECT_EQ(BundleManager::GetData<Keys>()->key, "WEB_OK");
    EXPECT_TRUE(BundleManager::FindBundle("portal")->IsWeb());
    // An empty, a numeric and an unknown name all fall back to WIN.
    for (const char* unknown : {"", "8", "toaster"})
        EXPECT_EQ(CurrentBundle::GetPlatformByName(unknown), PlatformType::WIN);
    using enum PlatformType;
    EXPECT_THAT(AllTypes(PlatformGroup::UNKNOWN), testing::ElementsAre(NONE, WEB_CG, WEB_TG, FAKE));
}

}  // namespace
}  // namespace Tolvar::SDK
