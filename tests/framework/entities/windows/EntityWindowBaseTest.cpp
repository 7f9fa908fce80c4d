/*
 * Checks that an entity window opens just for entities its TryOpen accepts, remembers the entity
 * either way, and can be opened at once or through the queue. OnOpenTarget collects the names of
 * those it was opened for.
 */
#include "entities/windows/EntityWindowBase.h"

#include "engine/canvas/Canvas.h"
#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

/// Shows houses only.
class HouseWindow final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<HouseWindow>& type) { type.Name("HouseWindow").Base<EntityWindowBase>(); }

protected:
    using EntityWindowBase::TryOpen;
    // The using declaration above keeps the base's other TryOpen overloads visible, which this
    // override would otherwise hide.
    bool TryOpen(const Ref<EntityBase>& entity) override { return entity->Name() == "house"; }
};

TEST(EntityWindowBase, OpensForTheEntitiesThatItWants) {
    TestEntities town;
    SceneObject& gui = SceneObject::Create("interface");
    gui.SetActive(false);
    gui.Add<GUIManager>();
    SceneObject& canvas = SceneObject::Create("canvas", &gui);
    canvas.Add<Canvas>();
    SceneObject& object = SceneObject::Create("window", &canvas);
    object.SetActive(false);
    object.Add<HouseWindow>();
    gui.SetActive(true);
    town.Step(10);
    EntityBase &house = town.Make("house"), &tree = town.Make("tree");
    std::string opened;
    EntityWindowBase::OnOpenTarget.Add(&gui, [&](const Ref<EntityBase>& entity) { opened += entity->Name() + " "; });

    const Ref<HouseWindow> window = EntityWindowBase::OpenFor<HouseWindow>(&tree);
    ASSERT_TRUE(window);
    EXPECT_FALSE(window->IsOpened());
    // A refusal leaves the window closed, yet the tree is already its current entity.
    EXPECT_EQ(window->CurrentEntity(), &tree);
    EntityWindowBase::OpenFor<HouseWindow>(&house);
    EXPECT_TRUE(window->IsOpened());
    window->SetCurrentEntity(&tree, true);
    window->SetCurrentEntity(&house);
    // One name comes from OpenFor and one from the return to the house; the tree adds none, even
    // when set on an open window.
    EXPECT_EQ(opened, "house house ");

    window->CloseNow();
    EntityWindowBase::OpenQueuedFor<HouseWindow>(&house, {});
    // A queued window opens in a later frame, so the test has to step before it looks.
    town.Step(8);
    EXPECT_TRUE(window->IsOpened());
}

}  // namespace
}  // namespace Tolvar::SDK
