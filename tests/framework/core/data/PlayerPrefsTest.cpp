/*
 * Checks that the bundle chosen for the device decides where preferences are stored. Two extra
 * backends are added to the list of known ones, and each round writes a bundle file naming one of
 * them, lets PlayerPrefs choose, and looks at which of two stores received the value.
 */
#include "core/data/PlayerPrefs.h"

#include "core/data/PlayerPrefsWrapperConfig.h"
#include "core/Types.h"
#include "engine/assets/TestContent.h"
#include "engine/device/DeviceStandIn.h"

namespace Tolvar::SDK {
namespace {

TEST(PlayerPrefs, UsesTheBackendThatTheBundleNames) {
    // Static, because the lambda below has no captures and still has to reach the store of the
    // current round.
    static PreferenceStore* hosted = nullptr;
    PlayerPrefsTag::Members().emplace_back("Hosted", [](PreferenceStore&) { return PlayerPrefsTag::Default(*hosted); });
    PlayerPrefsTag::Members().emplace_back("Missing", [](PreferenceStore&) -> std::unique_ptr<PlayerPrefsWrapper> {
        return nullptr;  // a backend that can't be created
    });
    // Only "Hosted" moves the value to the other store. An unknown name and a backend that returns
    // null both fall back to the default one.
    for (const auto& [tag, isHosted] :
         {std::pair("Hosted", true), {"Default", false}, {"unknown", false}, {"Missing", false}}) {
        SCOPED_TRACE(tag);
        TestContent content;
        // The package id matches the BundleName in the file below, which selects that bundle.
        const DeviceStandIn device({.packageId = "town"});
        RegisterCoreTypes();
        content.Write("Bundles.json", fmt::format(R"({{"type": "BundleManager", "bundles": [{{"BundleName": "town",
            "Platform": "ANDROID", "data": [{{"type": "PlayerPrefsWrapperConfig", "playerPrefsWrapper": "{}"}}]}}]}})",
                                                  tag));
        PreferenceStore local(content.folder / "local"), host(content.folder / "host");
        hosted = &host;
        PlayerPrefs::Use(&local);
        PlayerPrefs::ChooseBackend();
        PlayerPrefs::SetInt("Music", 1);
        EXPECT_EQ(host.Has("Music"), isHosted);
        EXPECT_EQ(local.Has("Music"), !isHosted);
        PlayerPrefs::SetData("{}");
        EXPECT_EQ(content.engine.TakeLog(), "PlayerPrefs Data recieve not supported");
        // Detaches PlayerPrefs before the stores of this round go out of scope.
        PlayerPrefs::Use(nullptr);
        EXPECT_FALSE(PlayerPrefs::Initialized());
    }
    // The list outlives the test, so the two entries added above are taken off its end again.
    PlayerPrefsTag::Members().resize(PlayerPrefsTag::Members().size() - 2);
}

}  // namespace
}  // namespace Tolvar::SDK
