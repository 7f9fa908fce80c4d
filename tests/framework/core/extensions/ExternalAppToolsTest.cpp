#include "core/extensions/ExternalAppTools.h"

#include "core/extensions/NativeTools.h"
#include "core/TestCore.h"
#include "engine/device/DeviceStandIn.h"

namespace Tolvar::SDK {
namespace {

TEST(ExternalAppTools, CachesPackagesUntilThePause) {
    TestCore core;
    DeviceStandIn device;
    device.packages = {"org.Farm", "org.mine"};
    Delay::Coroutine(ExternalAppTools::CachePackages());
    core.Step(2, 0.125);
    EXPECT_TRUE(ExternalAppTools::CheckPackageAppIsPresent("ORG.farm"));
    core.Step(4, 0.125);
    EXPECT_FALSE(ExternalAppTools::CheckPackageAppIsPresent("org.mine", true)) << "the test ended the scan";
    // Pausing and resuming lets the next check find org.mine, which was missed a moment ago.
    Delay::SetPaused(true);
    Delay::SetPaused(false);
    EXPECT_TRUE(ExternalAppTools::CheckPackageAppIsPresent("org.mine", true));
    // Passing true launches an app that is found; the failed check left no call.
    EXPECT_THAT(device.calls, testing::ElementsAre("Launch org.mine"));
}

TEST(NativeTools, AsksOnlyForMissingPermissions) {
    DeviceStandIn device;
    device.permissions = {Permission::ReadStorage};
    NativeTools::RequestReadPermissions();
    NativeTools::RequestWritePermissions();
    EXPECT_THAT(device.calls, testing::ElementsAre("Request WriteStorage"));
}

}  // namespace
}  // namespace Tolvar::SDK
