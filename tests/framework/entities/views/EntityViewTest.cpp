/*
 * Checks the life of an entity's view: the calls its components get, what survives when it is
 * taken away, who may refuse it, and what happens when its object is destroyed from outside. Most
 * steps call ViewObjectCreate directly, and others let the town's frames make the views. Position
 * belongs to the entity, so a view that is made again appears where the last one was.
 */
#include "entities/views/EntityView.h"

#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

/// Notes whom it shows, and whether it was on then.
class Doorplate final : public Component, public IEntityView, public IEarlyEntityView {
public:
    static void Describe(TypeBuilder<Doorplate>& type) { type.Name("Doorplate").Base<Component>(); }

    // Shared by all plates, so the order of calls across several entities can be read from one
    // string; clear it before the part to be checked.
    static inline std::string calls;

    void InitEarly(EntityBase& entity, const EntityData&) override { Note("early ", entity); }
    void Init(EntityBase& entity, const EntityData&) override { Note("", entity); }

private:
    void Note(const char* what, const EntityBase& entity) {
        calls += what + entity.Name() + (GetObject().IsActiveInScene() ? " on, " : " off, ");
    }
};

TEST(EntityView, TellsItsPartsWhomItShows) {
    TestEntities town;
    town.Record("house")->ViewTemplate()->Root().Add<Doorplate>();  // a mill looks like a house
    EntityBase& house = town.Make("house");
    EntityBase& mill = town.Make("mill");
    mill.SetParent(&house);
    Doorplate::calls.clear();
    mill.ViewObjectCreate();
    // Asking for the view of the mill also makes that of its parent. The early calls run from
    // child to parent while the objects are off, and the Init calls from parent to child once they
    // are on.
    EXPECT_EQ(Doorplate::calls, "early mill off, early house off, house on, mill on, ");
    EXPECT_EQ(mill.ViewGameObject()->Parent(), &house.ViewObject()->ChildNode());
    EXPECT_EQ(house.ViewGameObject()->Name(), "house");
}

TEST(EntityView, ComesBackWhereItWas) {
    int changes = 0;
    TestEntities town;
    EntityBase& house = town.Make("house", {1, 0, 2});
    house.OnGameObjectChanged().Add(&house, [&] { ++changes; });
    house.ViewObjectCreate();
    // Moving the view moves the entity too, which is why the position can still be read after the
    // view is gone.
    house.SetViewObjectWorldPosition({5, 0, 6});
    house.SetViewObjectRotation({0, 90, 0});
    house.ViewObjectDestroy();
    EXPECT_FALSE(house.GetGameObject());
    EXPECT_EQ(house.Position(), Vec3(5, 0, 6));
    town.Step();
    house.ViewObjectCreate();
    EXPECT_EQ(house.ViewGameObject()->LocalPosition(), Vec3(5, 0, 6));
    EXPECT_NEAR(house.ViewObjectRotation().y, 90, 0.001);
    // One change for each create, destroy and create; moving and turning the view add none.
    EXPECT_EQ(changes, 3);
}

TEST(EntityView, MayBeRefused) {
    TestEntities town;
    EntityBase& house = town.Make("house");
    EntityBase& tree = town.Make("tree");
    int asked = 0;
    EntityBase::OnVisibilityConfirm.Add(&house, [&](EntityBase& entity) { return &entity != &house; });
    EntityBase::OnVisibilityConfirm.Add(&house, [&](EntityBase&) { return ++asked > 0; });
    town.Step(3);
    EXPECT_FALSE(house.ViewObject());
    EXPECT_TRUE(tree.ViewObject());
    // The first handler's refusal of the house ends the questions, so the second is asked about
    // the tree alone.
    EXPECT_EQ(asked, 1);
    EXPECT_FALSE(town.Make("hole").ViewObjectCreate()) << "its record has no view";
    // The Shared keeps the entity alive after Destroy, so that it can still be asked for a view.
    const Shared gone(&town.Make("tree"));
    gone->Destroy();
    EXPECT_FALSE(gone->ViewObjectCreate());
}

TEST(EntityView, TellsWhenSomebodyElseDestroysIt) {
    int hidden = 0;
    TestEntities town;
    EntityBase& house = town.Make("house", {3, 0, 0});
    house.ViewObjectCreate();
    house.OnThisEntityVisibility.Add(&house, [&](EntityView&, bool isVisible) { hidden += isVisible ? 0 : 1; });
    // Goes past ViewObjectDestroy on purpose: the entity must notice, tell its listeners once and
    // let go of the view.
    house.ViewGameObject()->Destroy();
    town.Step();
    EXPECT_EQ(hidden, 1);
    EXPECT_FALSE(house.ViewObject());
    EXPECT_EQ(town.TakeLog(), "View object for house - 20 was destroyed manually. May cause issues.");
    house.ViewObjectCreate();
    EXPECT_EQ(house.ViewGameObject()->Position(), Vec3(3, 0, 0));
}

}  // namespace
}  // namespace Tolvar::SDK
