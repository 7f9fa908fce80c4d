/*
 * Sets up a small playable expedition for tests: ground drawn as text, a navigation surface, an
 * avatar and a known stock of items. The records are registered on construction, but the map and
 * the avatar come into being in Begin, so a test has to call it before it uses the hero. Begin
 * also routes message requests into a string that tests can read. From there a test gives the hero
 * targets, lets time pass with RunFor and checks the stock and the map.
 */
#pragma once

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "core/runtime/Messages.h"
#include "engine/navigation/NavSurface.h"
#include "exploring/Types.h"
#include "gathering/collectables/EntityCollectable.h"
#include "land/TestLand.h"
#include "units/walking/Unit.h"

namespace Tolvar::SDK {

/// The small map of TestLand with a lock grid and an avatar in its south-west corner. A rock is dug away for 2 wood, a
/// gate in two levels, and a flower is a wild animal.
class TestExpedition : public TestLand {
public:
    // The first level of the gate costs 4 wood less 25 percent, which is 3. Its second level has
    // no price but drops 100000 wood, far more than the storage takes. The mine has three queue
    // slots with jobs of one second.
    static constexpr const char* ExpeditionRecords = R"({
        "rocks/": {"settings": {"category": "rocks"},
            "rock": {"id": 1, "view": "views/tree", "behaviour": {"type": "EntityDiggerGarbage",
                "levels": [{"Price": "items#wood 2", "Drop": ["items#coin 5"], "Discount": 0, "IsDiscount": false}]}},
            "gate": {"id": 2, "view": "views/tree", "behaviour": {"type": "EntityDiggerGarbage", "levels": [
                {"Price": "items#wood 4", "Discount": 0.25, "IsDiscount": true}, {"Drop": ["items#wood 100000"]}]}}},
        "finds/": {"settings": {"category": "finds"},
            "flower": {"id": 3, "behaviour": {"type": "EntityCollectableAnimal", "itemRequired": "items#wood", "DroppedItems": ["items#coin 7"]}},
            "present": {"id": 4, "view": "views/tree", "behaviour": {"type": "EntityPresent", "itemRequired": "items#wood",
                "DroppedItems": ["items#coin 9"], "openForAd": true, "openForAdTag": "gift"}},
            "mine": {"id": 5, "view": "views/tree", "behaviour": {"type": "EntityMine"}, "components": {
                "JOB": {"queueSlotsBasic": 3, "queueSlotsMax": 3, "recipeList": [{"item": "items#coin", "time": 1}]},
                "Repairable": {"isRepairable": true, "repairingDataPacks": [{"StartPrice": ["items#wood"]}]}}},
            "buried": {"id": 6, "view": "views/tree", "behaviour": {"type": "EntityDigAnimal", "zooEntity": "#deer"}},
            "deer": {"id": 8}},
        "avatars/": {"settings": {"componentSettings": {"MAP": {"isDynamic": true}}},
            "hero": {"id": 9, "view": "views/tree", "behaviour": {"type": "EntityAvatar", "allowQueue": true, "handles": [
                {"type": "InteractionHandleDiggerGarbage", "CheckStorageSpace": true}, {"type": "InteractionHandlePresents"},
                {"type": "InteractionHandleCollectable"}, {"type": "InteractionHandleArea"}]}}}})";

    TestExpedition() : TestLand(ExpeditionRecords, RegisterExploringTypes) {}

    /// `components` are added to those of the lock grid, and must begin with a comma.
    SceneObject& Begin(const Picture& ground, const std::string& components = "", const std::string& children = "") {
        // The start point is the centre of the corner cell seen from the middle of an 8 by 4 grid:
        // -4 + 0.5 and -2 + 0.5. A picture therefore needs four rows of eight cells, and its last
        // row is the one with cell y = 0.
        SceneObject& object = Build(ground,
                                    R"({"type": "MapLocking", "startPoint": [-3.5, 0, -1.5],
            "obstacleMask": {"type": "MapWalkableMask"}, "handles": [{"type": "EntityHandle",
            "filter": {"type": "EntityCategoryFilter", "ObstacleCategories": ["rocks"], "VisibilityCategories": []}}]})" +
                                        components,
                                    children);
        SetMesh({{{}, {8, 0, 4}}});
        hero = &Put<EntityAvatar>("hero", {0, 0});
        EntityAvatarView& view = *hero->AvatarView();
        Fill(
            view,
            R"({"animations": [{"type": "InteractionBeforeAnimatorEntity", "animationDefault": "Work", "minDuration": 1},
            {"type": "InteractionAnimatorAnimal"}, {"type": "InteractionAnimatorArea"}]})");
        view.Init(*hero, hero->EntityData());
        view.Unit()->Speed = 4;
        // Giving the difference leaves exactly 10 wood whatever the stock was before. A negative
        // amount takes items away, which is how the coins are brought to zero.
        Give("wood", 10 - Held("wood"));
        Give("coin", -Held("coin"));
        Messages::OnMessageShowRequested.Add(hero.Get(), [this](const std::string& text, float) { toast = text; });
        return object;
    }

    void SetMesh(const std::vector<NavBox>& boxes) {
        // The surface is created once. Later calls replace its data, so a test can change the
        // walkable boxes without a second surface.
        if (!surface) surface = &SceneObject::Create("surface").Add<NavSurface>();
        surface->SetData(surface->Build(boxes));
    }

    template<class T>
    static T& Put(std::string_view record, Cell cell) {
        // The view is created at once because the entity is made directly here. The cast to a
        // reference throws std::bad_cast if the record's behaviour is not a T.
        EntityBase& entity = Make(record, At(cell));
        entity.ViewObjectCreate();
        return dynamic_cast<T&>(entity);
    }
    // One second is 64 steps, and a fraction of a step is cut off: 0.9 seconds gives 57 steps, not
    // 57.6.
    void RunFor(double seconds) { Step(static_cast<int>(seconds * 64)); }

    Ref<EntityAvatar> hero;
    Ref<NavSurface> surface;
    std::string toast;  // the last one
};

}  // namespace Tolvar::SDK
