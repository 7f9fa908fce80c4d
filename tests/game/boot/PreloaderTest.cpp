#include "game/boot/Preloader.h"

#include "engine/device/DeviceStandIn.h"
#include "engine/frame/Application.h"
#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

TEST(Preloader, KeepsTheScreenOnOnlyWhileTheGameHasTheFocus) {
    TestEngine engine;
    const DeviceStandIn device;
    // The component is destroyed as soon as it is added, so what it set up must outlive it: the
    // device still has to follow each change of focus.
    SceneObject::Create("boot").Add<Preloader>().GetObject().DestroyNow();
    EXPECT_TRUE(device.awake);
    Application::TellFocus(false);
    EXPECT_FALSE(device.awake);
    Application::TellFocus(true);
    EXPECT_TRUE(device.awake);
}

}  // namespace
}  // namespace Tolvar::SDK
