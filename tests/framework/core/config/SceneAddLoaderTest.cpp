/*
 * Checks a component that loads its list of scenes once its object is active and, when destroyed,
 * unloads the ones marked for it.
 */
#include "core/config/SceneAddLoader.h"

#include "core/Types.h"
#include "engine/assets/TestContent.h"

namespace Tolvar::SDK {
namespace {

TEST(SceneAddLoader, LoadsEachSceneOnceAndUnloadsThoseItShould) {
    TestContent content;
    RegisterCoreTypes();
    for (const char* name : {"sky", "sea"}) content.Write(fmt::format("scenes/{}.json", name), R"({"object": {}})");
    const size_t before = Scenes::All().size();
    SceneObject& object = SceneObject::Create("loader");
    object.SetActive(false);
    // The second value loads over several engine steps, the third asks for unloading. Sky is
    // listed twice but loaded once, hence before + 2 below.
    object.Add<SceneAddLoader>().Scenes = {{"sky", false, true}, {"sky", false, false}, {"sea", true, false}};
    object.SetActive(true);
    EXPECT_TRUE(Scenes::Find("sky")->IsLoaded());
    // The bound lets a load that never finishes fail the test instead of hanging it.
    for (int i = 0; i < 100'000 && !(Scenes::Find("sea") && Scenes::Find("sea")->IsLoaded()); ++i)
        content.engine.Step();
    EXPECT_EQ(Scenes::All().size(), before + 2);
    object.DestroyNow();
    content.engine.Step();
    EXPECT_FALSE(Scenes::Find("sky"));
    EXPECT_TRUE(Scenes::Find("sea"));
}

}  // namespace
}  // namespace Tolvar::SDK
