/*
 * Checks how rooms appear on screen: loading them into a view, filling its slots, playing effects,
 * scrolling, and offering stages as bubbles. Most tests spawn a small template from JSON whose
 * components find each other by "#key", then step frames, because loads, delays and tweens finish
 * over time. Fixtures build on the shared rooms and add a view, a sofa with a part to show, or a
 * whole background room. Whether bubbles may show is static state, which lessons and tests switch
 * through the view controller.
 */
#include "interior/views/InteriorView.h"

#include <gtest/gtest.h>

#include "core/facades/TestAds.h"
#include "engine/canvas/widgets/ScrollView.h"
#include "engine/drawing/SpriteView.h"
#include "engine/pools/Pool.h"
#include "gui/lists/GUIList.h"
#include "interior/rooms/InteriorViewController.h"
#include "interior/TestRooms.h"
#include "interior/views/InteriorAtlas.h"
#include "interior/views/InteriorPositionTweener.h"
#include "interior/views/RoomBackgroundController.h"
#include "interior/views/RoomEffectsSpawner.h"
#include "interior/windows/InteriorBubbles.h"
#include "interior/windows/InteriorVideoButtons.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

/// Loads rooms into a view and records how the loads end.
struct TestRoomLoads : TestRooms {
    // Hides the inherited Load that takes a profile, so inside this fixture the name means loading
    // a room into the view.
    void Load(const char* name) {
        // Runs when a load ends, also when it fails. By then the current atlas must already belong
        // to the room that is reported.
        const auto note = [this](const Shared<IRoom>& room, bool isSuccess) {
            EXPECT_EQ(InteriorAtlas::Current->Room().Get(), room.Get());
            ends += room->Data()->Name() + (isSuccess ? " " : " failed ");
        };
        view.LoadRoom(Interiors().GetRoomByName(name), InteriorView::LoadCallback(&view, note));
    }

    InteriorView& view = SceneObject::Create("view").Add<InteriorView>();
    std::string ends;
};

TEST(InteriorView, AnswersOnlyTheLastOfQuickRequests) {
    // A gap of 0 puts all requests into one frame, and a gap of 1 lets a frame pass before each,
    // so that a load may be under way when the next request comes.
    for (int gap = 0; gap < 2; ++gap) {
        for (const std::vector<const char*>& rooms :
             {std::vector{"kitchen", "attic"}, std::vector{"kitchen", "kitchen"},
              std::vector{"kitchen", "attic", "kitchen"}, std::vector{"kitchen", "attic", "kitchen", "attic"}}) {
            SCOPED_TRACE(fmt::format("{}, {} frames apart", fmt::join(rooms, " "), gap));
            TestRoomLoads town;
            for (const char* room : rooms) {
                town.Step(gap);
                // Forgets answers that came before the newest request, as those are allowed. For
                // kitchen, attic, kitchen the result must then be "kitchen " once; a late answer
                // to the first request would show up as a second.
                town.ends.clear();
                town.Load(room);
            }
            town.Step(10);
            EXPECT_EQ(town.ends, std::string(rooms.back()) + " ");
        }
    }
}

TEST(InteriorView, TriesAFailedAtlasAgain) {
    TestRoomLoads town;
    // With deliverables on, the room's atlas comes from the reference set below, which doesn't
    // exist. With them off again, the same room loads.
    RoomDatabase::Instance()->enableDeliverables = true;
    town.Kitchen().Data()->atlasReference = AssetReferenceSpriteAtlas("atlas/missing");
    town.Load("kitchen");
    town.Step(10);
    RoomDatabase::Instance()->enableDeliverables = false;
    // The same room is asked for again, so a view that took the failed load for a finished one
    // would never try anew.
    town.Load("kitchen");
    town.Step(10);
    EXPECT_EQ(town.ends, "kitchen failed kitchen ");
    // Empties the log unchecked, since the failure was intended.
    town.TakeLog();
}

TEST(InteriorView, ShowsThatARoomIsLocked) {
    TestRooms town;
    town.Write("view.json", R"({"object": {"components": [
        {"type": "InteriorView", "skipLocked": true, "loadSwitcher": "#modes"},
        {"type": "ModeSwitcher", "key": "modes", "ModeObjects": [{}, {}, {}, {}, {}]}]}})");
    SceneObject& object = Assets::Get<Template>("view")->Spawn();
    // The locked attic comes first, so the kitchen also proves that the view leaves the locked
    // mode again.
    for (const char* room : {"attic", "kitchen"}) {
        object.Find<InteriorView>()->LoadRoom(town.Interiors().GetRoomByName(room));
        town.Step(10);
        // The load state's number serves as the mode of the switcher, so the order of the states
        // has to match the order of the mode objects.
        const bool isLocked = object.Find<ModeSwitcher>()->Mode() == static_cast<int>(InteriorView::LoadState::Locked);
        EXPECT_EQ(isLocked, !town.Interiors().GetRoomByName(room)->IsUnlock());
    }
}

/// A slot that notes how it shows its part.
class NotingSlot final : public Component, public IInteriorViewSlot {
public:
    static void Describe(TypeBuilder<NotingSlot>& type) { type.Name("NotingSlot").Base<Component>(); }

    SceneObject& Transform() const override { return GetObject(); }
    void Init(SceneObject&, const RoomSlot&) override {}
    // Accepts any part, with or without a sprite, and keeps only the latest mode.
    bool SetPart(const Ref<Sprite>&, const ItemPart&, ItemDisplayMode newMode) override {
        mode = newMode;
        return true;
    }
    void DisablePart() override {}

    // Starts with a mode that no test expects, so a slot that was never filled can't pass by
    // chance.
    ItemDisplayMode mode = ItemDisplayMode::cleanPreview;
};

/// Shows the kitchen, whose sofa has a part for the look "v1".
struct TestSofa : TestRooms {
    /// `component` follows the sofa in the view "#view".
    explicit TestSofa(const std::string& component) {
        // The type must be known before the template that names it is read.
        Type::Register<NotingSlot>();
        // The caller's text is pasted between braces, so it has to be the bare fields of one
        // component.
        Write("view.json", R"({"object": {"components": [
            {"type": "InteriorView", "key": "view", "root": "#root", "partPool": "#pool"},
            {"type": "SimplePool", "key": "pool", "_prefab": "#slot"}, {)" +
                               component + R"(}],
            "children": [{"key": "root"}, {"key": "slot", "components": [{"type": "NotingSlot"}]}]}})");
        RoomData& data = *Kitchen().Data();
        // Slots and parts have to be in place before the room is loaded. Item 2 is the sofa and
        // its variant 1 is "v1"; the part reaches the slot through the shared name "sofa".
        data.Slots = {RoomSlot("sofa_v1")};
        data.Items[2].variants[1].parts = {
            {.item = "sofa", .slot = "sofa", .image = "sofa_v1", .position = {}, .size = {}}};
        view = Assets::Get<Template>("view")->Spawn().Find<InteriorView>();
        view->LoadRoom(Shared<IRoom>(&Kitchen()));
        Step(10);
    }

    Ref<InteriorView> view;
};

TEST(RoomEffectsSpawner, PlaysOneEffectHoweverOftenTheRoomIsOpened) {
    TestSofa town(R"("type": "RoomEffectsSpawner", "roomView": "#view", "finalPlacementEffect": ["puff"])");
    // The prototype must be registered under the name used by the spawner's field before the
    // effect is due.
    Pool& effects = Pool::FindOrMake("particles");
    effects.Register(SceneObject::Create("puff"));
    // Initialising twice stands for two visits. If each left a listener of its own, the one pick
    // below would play two effects.
    for (int visit = 0; visit < 2; ++visit) town.view->Find<RoomEffectsSpawner>()->Initialize(town.Kitchen());
    town.Pick("sofa");
    // Long enough for the sofa's delay of one second to end and the effect to start.
    town.Step(120);
    EXPECT_EQ(effects.GetObject().Children().size(), 1u);
}

TEST(InteriorVariantHandle, HighlightsALookOnlyUntilItIsApplied) {
    TestSofa town(R"("type": "InteriorVariantHandle", "_interiorView": "#view")");
    const auto* slot = dynamic_cast<NotingSlot*>(town.view->FindSlot("sofa").Get());

    town.Kitchen().SelectVariant(&town.StageOf("sofa"), "v1");
    // The preview reaches the slot some frames after the selection.
    town.Step(10);
    EXPECT_EQ(slot->mode, NotingSlot::ItemDisplayMode::buildPreview);
    town.Pick("sofa");
    // Clears the selection while the delay is still running, so the final mode has to come from
    // applying the look, not from a preview that was left on.
    town.Kitchen().SelectVariant(nullptr, "");
    town.Step(90);
    EXPECT_EQ(slot->mode, NotingSlot::ItemDisplayMode::normal) << "applied after the stage's delay";
}

TEST(InteriorView, PositionsStayFiniteWithoutTiltOrRoomToScroll) {
    const Vec3 tilted = SpiteViewSlot::Tilted({10, 4, 1}, 2, 30);
    EXPECT_FLOAT_EQ(tilted.y, 1);
    EXPECT_NEAR(tilted.z, 4, 1e-4);
    // Without a tilt the point must come back unchanged.
    EXPECT_EQ(SpiteViewSlot::Tilted({10, 4, 1}, 2, 0), (Vec3{10, 4, 1}));
    // Across, 800 - 400 leaves 400 to scroll; centring 300 in a view 400 wide puts its edge at
    // 100, and 100 / 400 = 0.25. Down, 720 - 720 leaves nothing to divide by, so the middle, 0.5,
    // is used.
    EXPECT_EQ(InteriorPositionTweener::ScrollTarget({300, 100}, {800, 720}, {400, 720}), (Vec2{0.25f, 0.5f}));
}

TEST(InteriorView, ALessonWaitsForItsRoomAndHidesTheBubbles) {
    TestRoomLoads town;
    town.Lesson({town.Stage("TutorialConditionWaitRoomLoad", "wait", R"("_room": "rooms#attic")"),
                 town.Stage("TutorialStageSetModeRoomBubble", "hide"), town.Waiting("end")})
        .Begin();
    // Loading another room must leave the lesson waiting, so the bubbles stay allowed.
    town.Load("kitchen");
    town.Step(10);
    EXPECT_TRUE(InteriorViewController::BubbleShow());
    town.Load("attic");
    town.Step(10);
    EXPECT_FALSE(InteriorViewController::BubbleShow());
}

TEST(RoomRewardDrop, PresentsRewardsWithoutAddingThemAgain) {
    TestRooms town;
    SceneObject::Create("rewards").Add<RoomRewardDrop>();
    // Leaves the reward for the third step without items. Claiming it must still succeed, just as
    // the first one does.
    town.Kitchen().Data()->rewards[1].items.clear();
    for (const char* stage : {"junk", "floor", "sofa"}) town.Pick(stage);
    town.Step(80);
    EXPECT_TRUE(town.Kitchen().GiveReward(nullptr, {}));
    EXPECT_TRUE(town.Kitchen().GiveReward(nullptr, {}));
    // Gives the presentation time to run. The 10 coins were added by the claim, so showing them
    // must not raise the count to 20.
    town.Step(80);
    EXPECT_EQ(town.Coins(), 10);
}

/// A background room that can scroll, with a video button for the kitchen. No room offers a stage.
struct TestBackgroundRoom : TestRooms {
    TestBackgroundRoom() {
        // A choice of zero keeps the bubbles out of tests about rooms and scrolling. A test that
        // wants them raises it before spawning.
        Kitchen().Data()->stepChoice = 0;
        // The content is 800 square in a frame of 400, which leaves 400 to scroll each way. The
        // inactive bubble is only the pattern from which the list makes its entries.
        Write("background.json", R"({"object": {"components": [
            {"type": "Rect", "key": "frame", "size": [400, 400]}, {"type": "ScrollView", "key": "scroll", "content": "#room", "view": "#frame"},
            {"type": "RoomBackgroundController", "roomView": "#view", "bubbles": "#bubbles"},
            {"type": "InteriorView", "key": "view"}, {"type": "GUIList", "key": "list", "prefab": "#bubble"},
            {"type": "InteriorBubbles", "key": "bubbles", "stepButtons": "#list"}],
            "children": [{"components": [{"type": "Rect", "key": "room", "size": [800, 800]}]},
                {"key": "bubble", "active": false, "components": [{"type": "Rect"}, {"type": "Image", "key": "face"}, {"type": "Button"},
                    {"type": "SimpleImageButton", "image": "#face"}]},
                {"components": [{"type": "InteriorPositionTweener", "scroller": "#scroll", "interiorView": "#view", "bubbles": "#bubbles"}]},
                {"components": [{"type": "UIRoomDependentVideoButton", "actionId": "x", "roomData": ["rooms#kitchen"]}]}]}})");
    }

    // Steps ten frames so that the controller has chosen its room and the view has loaded it
    // before the test looks.
    SceneObject& Spawn() {
        SceneObject& object = Assets::Get<Template>("background")->Spawn();
        Step(10);
        return object;
    }
    static std::string Shown() { return RoomBackgroundController::Instance()->CurrentRoom()->Data()->Name(); }
};

TEST(RoomBackgroundController, RemembersItsRoomAcrossScenes) {
    TestBackgroundRoom town;
    TestAds::Install();
    SceneObject& first = town.Spawn();
    EXPECT_EQ(town.Shown(), "kitchen");
    // The button lists only the kitchen, so it has to be ready here and no longer once the attic
    // is shown.
    EXPECT_TRUE(first.FindBelow<UIRoomDependentVideoButton>(Search::All)->IsReady());

    town.Lesson({town.Stage("TutorialActionEnterRoom", "enter", R"("_room": "rooms#attic")"), town.Instant("end")})
        .Begin();
    // Entering a room takes frames, and the lesson must not move on before the attic is there.
    EXPECT_EQ(town.TakeJournal(), "");
    town.Step(10);
    EXPECT_EQ(town.TakeJournal(), "+end-end");
    EXPECT_FALSE(first.FindBelow<UIRoomDependentVideoButton>(Search::All)->IsReady());

    const ProfileDictionary saved = town.Save();
    // The first scene goes at once, so the room shown afterwards can come only from the new scene
    // and the loaded profile.
    first.DestroyNow();
    town.Spawn();
    town.Load(saved);
    EXPECT_EQ(town.Shown(), "attic");
    // A profile that names no room has to fall back to the kitchen instead of staying in the
    // attic.
    town.Load({});
    EXPECT_EQ(town.Shown(), "kitchen");
}

TEST(RoomBackgroundController, OffersOnlyWhatIsLeftAndNothingWhileALessonHidesIt) {
    TestBackgroundRoom town;
    // Three is enough to offer each stage that is open, so the counts below depend on progress
    // alone.
    town.Kitchen().Data()->stepChoice = 3;
    const_cast<RoomCategorySettings&>(town.Kitchen().Data()->Settings()).useScrollerMode = true;
    SceneObject& screen = town.Spawn();
    // Lets the bubbles settle before counting them, as the list follows a change with some delay.
    const auto offered = [&] {
        town.Step(60);
        return screen.Find<GUIList>()->Count();
    };
    town.Pick("junk");
    // Junk is done and has opened floor, which leaves floor and sofa.
    EXPECT_EQ(offered(), 2);
    InteriorViewController::SetBubbleShow(false);
    // Setting the room again would normally fill the list anew, so this shows that the switch also
    // holds for a refresh.
    RoomBackgroundController::Instance()->SetRoom(Shared<IRoom>(&town.Kitchen()));
    EXPECT_EQ(offered(), 0);
    InteriorViewController::SetBubbleShow(true);
    town.Pick("floor");
    EXPECT_EQ(offered(), 1);
}

TEST(InteriorPositionTweener, ScrollsToItsTargetInScrollerMode) {
    TestBackgroundRoom town;
    const_cast<RoomCategorySettings&>(town.Kitchen().Data()->Settings()).useScrollerMode = true;
    SceneObject& object = town.Spawn();
    object.FindBelow<InteriorPositionTweener>()->RepositionCamera({0.9f, 0.2f});
    // Right after the call the view must still be on its way; a jump would already have reached
    // 0.9.
    EXPECT_LT(object.Find<ScrollView>()->Position().x, 0.8f);
    town.Step(60);
    EXPECT_NEAR(object.Find<ScrollView>()->Position().x, 0.9f, 0.01f);
    EXPECT_NEAR(object.Find<ScrollView>()->Position().y, 0.2f, 0.01f);
}

TEST(SpiteViewSlot, ShowsAPartOnlyIfItHasASprite) {
    TestRooms town;
    town.Write("slot.json", R"({"object": {"components": [{"type": "SpriteView", "key": "sprite"},
        {"type": "View.SpriteView.SpiteViewSlot", "sprite": "#sprite"}]}})");
    SceneObject& object = Assets::Get<Template>("slot")->Spawn();
    auto& slot = *object.Find<SpiteViewSlot>();
    slot.Init(SceneObject::Create("room"), RoomSlot("sofa_v1"));
    // The sprite is made from the texture, so the texture is declared first and thereby destroyed
    // last.
    const Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(4, 4));
    const Owned<Sprite> sprite = Sprite::Make(*texture);
    ItemPart part;
    part.position = {10, 4, 1};
    EXPECT_TRUE(slot.AnimatePart(sprite.Get(), part, nullptr));
    EXPECT_TRUE(object.IsActiveInScene());
    EXPECT_EQ(object.Position(), part.position);
    // A missing sprite is reported by the result and also switches the object off, so the earlier
    // part doesn't stay visible.
    EXPECT_FALSE(slot.AnimatePart(nullptr, part, nullptr));
    EXPECT_FALSE(object.IsActiveInScene());
}

}  // namespace
}  // namespace Tolvar::SDK
