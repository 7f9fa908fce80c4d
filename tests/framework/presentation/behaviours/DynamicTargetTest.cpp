/*
 * Tests that dynamic targets can be found by name while they are active, and that listeners hear
 * of them coming and going in the order of the children.
 */
#include "presentation/behaviours/DynamicTarget.h"

#include "presentation/BuiltObjects.h"

namespace Tolvar::SDK {
namespace {

using DynamicTargets = BuiltObjects;

TEST_F(DynamicTargets, AreFoundWhileTheyAreThere) {
    std::string log;
    SceneObject& listener = SceneObject::Create("listener");
    DynamicTarget::OnEnabled.Add(&listener, [&](const DynamicTarget& target) { log += "+" + target.Name(); });
    DynamicTarget::OnDisabled.Add(&listener, [&](const DynamicTarget& target) { log += "-" + target.Name(); });
    SceneObject& window = Build(R"({"children": [
        {"name": "buy", "components": [{"type": "DynamicTarget", "Name": "button"}]},
        {"name": "close", "components": [{"type": "DynamicTarget"}]}]})");
    ASSERT_EQ(DynamicTarget::Find("button").size(), 1);
    // Find goes by the field "Name", here "button", while the log gets the object's name, "buy".
    EXPECT_EQ(DynamicTarget::Find("button")[0], window.Child("buy")->Find<DynamicTarget>());
    // A target that is given no name goes by "testTarget".
    EXPECT_EQ(DynamicTarget::Find("testTarget").size(), 1);
    window.SetActive(false);
    EXPECT_TRUE(DynamicTarget::Find("button").empty());
    EXPECT_TRUE(DynamicTarget::Existing().empty());
    EXPECT_EQ(log, "+buy+close-buy-close");
}

}  // namespace
}  // namespace Tolvar::SDK
