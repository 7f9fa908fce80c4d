/*
 * Tests avatars that walk to targets, work through a queue and are led by taps, swipes, stages,
 * graphs and trips between scenes. The fixture puts a hero on a flat island; many tests place
 * trees, let the hero or UIEntityAvatar interact with them, pass time with RunFor and then look at
 * trees, wood and the reserved price. Felling is the sample work: it costs 5 wood and leaves the
 * tree incomplete. The queue and the reserved price are static, shared by all avatars.
 */
#include <gmock/gmock.h>

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "characters/avatar/EntityAvatarViewController.h"
#include "characters/avatar/InteractionAnimator.h"
#include "characters/avatar/InteractionBubbles.h"
#include "characters/avatar/JoystickGUI.h"
#include "characters/avatar/UIEntityAvatar.h"
#include "characters/events/EventReference.h"
#include "characters/TestMapEvents.h"
#include "core/config/SceneData.h"
#include "core/runtime/Messages.h"
#include "engine/input/InputSource.h"
#include "engine/navigation/NavSurface.h"
#include "entities/map/ComponentMapObject.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"
#include "player/scenes/PlayerSceneManager.h"
#include "units/walking/Unit.h"
#include "world/bubbles/Bubbles.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

/// Fells a tree for five wood, after which it can't be worked on again.
class FellingHandle final : public InteractionHandleOf<EntityBase> {
public:
    static void Describe(TypeBuilder<FellingHandle>& type) { type.Name("FellingHandle").Base<InteractionHandle>(); }

    // Just names the price. The wood stays in stock until Interact takes it, so cancelled work
    // costs nothing.
    InteractionPayment GetPaymentData(EntityBase&) override { return {{TestItems::Some("wood", 5)}}; }
    // Felling makes the tree incomplete, which rules out a second felling. The name keeps the
    // handle away from other entities.
    bool CanInteract(EntityBase& entity) override { return entity.Name() == "tree" && entity.IsComplete(); }
    void Interact(EntityBase& entity) override {
        TestQuests::Give("wood", -5);
        entity.SetComplete(false);
    }
    bool AutoSelectNextTarget() const override { return true; }
};

// The ids are used in the tests: 1 places the hero in a scene, 2 is the costume to change to, and
// 5 is the tree that animators look up.
constexpr const char* AvatarRecords =
    R"({"all/": {"settings": {"category": "all", "componentSettings": {"MAP": {"isDynamic": true}}},
    "hero": {"id": 1, "view": "views/tree", "behaviour": {"type": "EntityAvatar", "allowQueue": true, "maxNextDistance": 30,
        "showNextEntity": true,
        "handles": [{"type": "EventInteractionHandle"}, {"type": "FellingHandle"}]}},
    "costume": {"id": 2, "view": "views/house"},
    "tree": {"id": 5, "view": "views/tree"}}})";

/// An avatar at the origin of an island that reaches 8 units in each direction. It walks 4 units per second.
class Avatars : public testing::Test, public TestMapEvents {
protected:
    Avatars()
        : TestMapEvents(AvatarRecords, [] {
              // This function replaces the default one, so it has to call that itself. The handle
              // is added because the hero's record names it.
              RegisterCharactersTypes();
              Type::Register<FellingHandle>();
          }) {
        auto& surface = SceneObject::Create("surface").Add<NavSurface>();
        // A box is given by its centre and size, so 16 reaches from -8 to 8.
        surface.SetData(surface.Build(std::vector<NavBox>{{{}, {16, 0, 16}}}));
        Put("hero", {});
        EquipHero();
        // Enough for two trees, so a third one can't be paid for.
        Give("wood", 10);
    }

    /// Must be called again after a load, which replaces the avatar.
    void EquipHero() {
        hero = EntityAvatar::Instance();
        // Makes the view right now, as it is used two lines below.
        hero->ViewObjectCreate();
        EntityAvatarView& view = *hero->AvatarView();
        Fill(view, R"({"animations": [{"type": "EventInteractionAnimator"}, {"type": "InteractionAnimatorEntity"}]})");
        view.Init(*hero, hero->EntityData());
        // At this speed a tree 4 units away is reached within a second, which the waits of 1.2
        // seconds build on.
        view.Unit()->Speed = 4;
    }

    static EntityBase& Put(std::string_view record, Vec3 position) {
        EntityBase& entity = Make(record, position);
        entity.ViewObjectCreate();
        return entity;
    }
    static Ref<EntityBase> Tree(float x, float z = 0) { return &Put("tree", {x, 0, z}); }
    static bool IsFelled(const Ref<EntityBase>& tree) { return !tree->IsComplete(); }
    // Looks at the first entry alone, as wood is the one price in these tests. An empty list means
    // that nothing is reserved.
    static double Reserved() { return EntityAvatar::CommonPrice.empty() ? 0 : EntityAvatar::CommonPrice[0]->Count(); }

    // Sets up input by taps: "offer" is the usual bubble, and a target of FellingHandle that is
    // being worked on or waits gets "cancel". The templates are written before the input that
    // names them is spawned.
    UIEntityAvatar& AddInput() {
        SceneObject::Create("bubbles").Add<Bubbles>();
        Write("offer.json", R"({"object": {"components": [{"type": "BubbleInteractByType"}]}})");
        Write("cancel.json", R"({"object": {"components": [{"type": "BubbleCancelInteract"}]}})");
        Write("input.json",
              R"({"object": {"components": [{"type": "UIEntityAvatar", "bubble": "offer", "notReachableTag": "far",
            "links": [{"handler": "FellingHandle", "bubble": "cancel"}]}]}})");
        Assets::Get<Template>("input")->Spawn();
        return *UIEntityAvatar::Instance();
    }
    template<class T>
    static std::vector<Ref<T>> BubblesOver(const InteractionTarget& target) {
        // Looks below the node of this one target, so bubbles over other targets don't count.
        return UIEntityAvatar::GetBubbleNode(target)->GetObject().template FindAllBelow<T>();
    }

    Ref<EntityAvatar> hero;
};

TEST_F(Avatars, WorkThroughTheirQueue) {
    const Ref<EntityBase> first = Tree(4), second = Tree(-4), third = Tree(0, 4);
    // A target may be given by the object of its view or, as below, by the entity itself.
    EXPECT_TRUE(hero->InteractWith(first->ViewGameObject()).IsRunning());
    EXPECT_FALSE(first->GetData<ComponentMapObjectData>()->IsClickable());
    hero->InteractWith(second);
    SceneObject::Create("pricing").Add<GamePricing>();
    // Declines at once, so the shortage for the third tree ends in a refusal.
    Payment::OnConfirmationRequested.Add(hero.Get(), [](const Payment::Shortage& offer) { offer.decline(); });
    hero->InteractWith(third);
    EXPECT_THAT(EntityAvatar::QueueTargets(), testing::ElementsAre(second)) << "there is no wood for the third";
    // 5 for the running work and 5 for the waiting one, although the queue lists the second tree
    // alone.
    EXPECT_EQ(Reserved(), 10);

    RunFor(1.2);
    EXPECT_TRUE(IsFelled(first) && !IsFelled(second));
    EXPECT_TRUE(hero->ActiveInteractionTarget() == second);
    // The trees are 8 units apart, which takes 2 seconds at most.
    RunFor(2);
    EXPECT_TRUE(IsFelled(second) && !IsFelled(third) && !hero->IsBusy());
    // The hero stops next to the tree, not in its middle.
    EXPECT_LT(Distance(hero->Position(), second->Position()), 1.5f);
    EXPECT_EQ(Reserved(), 0);
}

TEST_F(Avatars, CancelWithoutChargingAnything) {
    const Ref<EntityBase> first = Tree(4), second = Tree(-4);
    // The first pass cancels one target after the other, the second one cancels both at once.
    // Nothing is felled, so the same trees serve twice.
    for (const bool cancelsAll : {false, true}) {
        hero->InteractWith(first);
        hero->InteractWith(second);
        // 5 steps of 1/64 second at speed 4 are about 0.3 units, so the hero is on his way but
        // still near the origin.
        Step(5);
        if (!cancelsAll) {
            EXPECT_TRUE(hero->CancelInteractWith(first));
            EXPECT_TRUE(hero->ActiveInteractionTarget() == second)
                << "the next one has started, and can be cancelled too";
        }
        EXPECT_TRUE(cancelsAll ? hero->CancelInteractAll() : hero->CancelInteractWith(second));
        RunFor(2);
        EXPECT_FALSE(hero->IsBusy());
        EXPECT_TRUE(first->GetData<ComponentMapObjectData>()->IsClickable());
        EXPECT_LT(hero->Position().Length(), 1);
        EXPECT_EQ(Reserved(), 0);
        // The price was just reserved, so the stock is untouched.
        EXPECT_EQ(Held("wood"), 10);
    }
}

TEST_F(Avatars, ANewLookFinishesTheRunningWorkAndIsSaved) {
    const Ref<EntityBase> first = Tree(4), second = Tree(-4);
    hero->InteractWith(first);
    hero->InteractWith(second);
    // Source 2 is the costume. No time passes after this, so both trees must be felled within the
    // call.
    Lesson({Stage("TutorialActionChangeAvatar", "change", R"("prefabSource": 2)")}).Begin();
    EXPECT_TRUE(IsFelled(first) && IsFelled(second) && !hero->IsBusy()) << "the new view has no animators";
    Reload();
    EXPECT_EQ(EntityAvatar::Instance()->ViewObjectSource().Name(), "costume");
}

TEST_F(Avatars, ForgetTheQueueWhenTheProfileUnloads) {
    hero->InteractWith(Tree(4));
    hero->InteractWith(Tree(-4));
    Reload();
    // Both are static and would outlive the old avatar if unloading did not empty them.
    EXPECT_TRUE(EntityAvatar::QueueTargets().empty() && EntityAvatar::CommonPrice.empty());
    EXPECT_EQ(Held("wood"), 10);
}

TEST_F(Avatars, WalkShortWaysAndTeleportOverLongOnes) {
    EntityAvatarView& view = *hero->AvatarView();
    // The island ends at 8, so there is no way to this point.
    EXPECT_FALSE(hero->MoveTo({10, 0, 0}));
    // 6 units are short enough to walk, which takes 1.5 seconds.
    EXPECT_TRUE(hero->MoveTo({-6, 0, 0}) && view.IsControlled());
    RunFor(2);
    // 12 units are too long to walk: the hero is there at once, without a step of time.
    EXPECT_TRUE(hero->MoveTo({6, 0, 0}));
    EXPECT_NEAR(hero->Position().x, 6, 0.01);
    EXPECT_FALSE(view.IsControlled());

    // With teleporting forbidden he must walk the same 12 units. After 1.5 seconds he has made 6
    // of them and is near 0.
    hero->OnCanTeleport.Add(hero.Get(), [] { return false; });
    hero->MoveTo({-6, 0, 0});
    RunFor(1.5);
    EXPECT_NEAR(hero->Position().x, 0, 0.3);
}

TEST_F(Avatars, ChooseTheNearestFreeAvatarAndTheNextTarget) {
    const Ref<EntityBase> other = &Put("hero", {5, 0, 0}), near = Tree(6), next = Tree(6, 3), far = Tree(-3);
    EXPECT_TRUE(EntityAvatarManager::Main() == hero);
    EXPECT_TRUE(EntityAvatarManager::GetInteractionAvatar(near) == other);
    // In this state the other avatar is not chosen, although it stands 1 unit from the tree and
    // the hero 6.
    other->StateChange(EntityState::IDLE);
    EXPECT_TRUE(EntityAvatarManager::GetInteractionAvatar(near) == hero);

    InteractionHandle& handle = *hero->GetInteractionHandle(near);
    EXPECT_TRUE(hero->GetClosestTarget(handle, near) == next);
    // The closest other tree is 9 units away and is not taken, while the one 3 units from near
    // was.
    EXPECT_FALSE(hero->GetClosestTarget(handle, far));
}

TEST_F(Avatars, CancelAnEventOnlyWhereItsGraphAllowsIt) {
    WriteGraph(
        "marked",
        R"({"type": "GraphAgent", "key": "self"}, {"type": "Approach", "target": "@self.Object", "agent": "$activator"},
                            {"type": "WaitSeconds"}, {"type": "Cancelable"}, {"type": "WaitSeconds"})");
    struct Case {
        const char* graph;
        double after;
        bool isRunning, cancels;
    };
    // The first event is not yet active after 0.2 seconds, as the hero is still approaching it. It
    // can be cancelled until its graph has passed the Cancelable node. "second" has no such node
    // and can't be cancelled once it runs.
    for (const Case& c : {Case{"marked", 0.2, false, true}, Case{"marked", 1.5, true, true},
                          Case{"marked", 2.5, true, false}, Case{"second", 0.2, true, false}}) {
        SCOPED_TRACE(fmt::format("{} after {}", c.graph, c.after));
        // Puts 5 units between the hero and the event, more than a second of walking.
        hero->TeleportTo({0, 0, 5});
        MapEvent& event = AddEvent("a", fmt::format(R"({{"graph": "{}"}})", c.graph), "",
                                   R"({"components": [{"type": "EventAppearance"}]})");
        hero->InteractWith(event.GetObject().Children()[0]);
        // The appearance and the event are one target, so the second call must not queue it again.
        hero->InteractWith(&event);
        EXPECT_FALSE(EntityAvatar::IsQueued(&event));
        RunFor(c.after);
        EXPECT_EQ(event.IsActive(), c.isRunning);
        EXPECT_EQ(hero->CancelInteractAll(), c.cancels);
        EXPECT_EQ(event.IsActive(), !c.cancels);
        EXPECT_EQ(hero->IsBusy(), !c.cancels);
        // An event may vanish while it runs, and the hero must be free again a few steps later.
        event.GetObject().DestroyNow();
        Step(3);
        EXPECT_FALSE(hero->IsBusy());
    }
}

TEST_F(Avatars, TapsOfferATargetThenQueueItThenCancelIt) {
    UIEntityAvatar& input = AddInput();
    const Ref<EntityBase> first = Tree(4), second = Tree(-4);
    // The first tap on a target just offers it. Offering the first tree takes the offer away from
    // the second.
    EXPECT_TRUE(input.Show(second) && input.Show(first));
    Step();
    EXPECT_TRUE(BubblesOver<BubbleInteract>(second).empty());
    EXPECT_EQ(Names(BubblesOver<BubbleInteract>(first).at(0)->Price.Elements()), "wood x5");
    EXPECT_FALSE(hero->IsBusy());

    // The first tree is tapped again, which starts the work. The second is offered anew by one tap
    // and queued by the next.
    EXPECT_TRUE(input.Show(first) && input.Show(second) && input.Show(second));
    EXPECT_TRUE(EntityAvatar::IsQueued(second));
    // A tap on a target that already waits does nothing more.
    EXPECT_FALSE(input.Show(second));
    RunFor(1.2);
    EXPECT_TRUE(BubblesOver<Bubble>(first).empty());
    ASSERT_EQ(BubblesOver<BubbleCancelInteract>(second).size(), 1u);
    // The first tree is felled by now and the hero is heading for the second, so this stops
    // running work.
    BubblesOver<BubbleCancelInteract>(second)[0]->OnTap();
    RunFor(2);
    EXPECT_TRUE(IsFelled(first) && !IsFelled(second));
}

TEST_F(Avatars, RefuseWhatIsOutOfReachOrTooExpensive) {
    UIEntityAvatar& input = AddInput();
    int toasts = 0, shortages = 0;
    Messages::OnMessageShowRequested.Add(&input, [&] { ++toasts; });
    BubbleInteract::OnNotEnoughResources.Add(&input, [&] { ++shortages; });
    // 12 lies beyond the edge of the island at 8.
    EXPECT_FALSE(input.Show(Tree(12)));
    EXPECT_EQ(toasts, 1);

    // Leaves 4 wood, one less than a tree costs.
    Give("wood", -6);
    const Ref<EntityBase> tree = Tree(3);
    input.Show(tree);
    // A reference into the open bubble, so the checks below see it follow the stock without
    // another tap.
    const BDNumber& mode = BubblesOver<BubbleInteract>(tree).at(0)->Mode;
    EXPECT_EQ(mode.Value(), static_cast<int>(BubbleInteract::InteractMode::PriceNotEnougth));
    Give("wood", 6);
    EXPECT_EQ(mode.Value(), static_cast<int>(BubbleInteract::InteractMode::Price));
    Give("wood", -6);
    // The tap that would accept the offer reports the shortage instead of starting work.
    input.Show(tree);
    EXPECT_EQ(shortages, 1);
    EXPECT_FALSE(hero->IsBusy());
}

TEST_F(Avatars, OfferTheNextTargetAsSoonAsOneIsStarted) {
    UIEntityAvatar& input = AddInput();
    Fill(input, R"({"quickShowNext": true})");
    // Seen from the hero, far is nearer (4 units) than next (5 units). Seen from the first tree,
    // next is 3 away and far 8, and that is what counts.
    const Ref<EntityBase> first = Tree(4), next = Tree(4, 3), far = Tree(-4);
    hero->InteractWith(first);
    EXPECT_EQ(BubblesOver<BubbleInteract>(next).size(), 1u);

    // One tap is enough, as the offer is already open.
    input.Show(next);
    EXPECT_TRUE(EntityAvatar::IsQueued(next));
    EXPECT_TRUE(BubblesOver<BubbleInteract>(far).empty());
}

TEST_F(Avatars, JumpToATargetThatNoPathLeadsTo) {
    const Ref<NavSurface> surface = Scenes::FindFirst<NavSurface>();
    // The second island reaches from 16 to 24, which leaves a gap of 8 units before the tree at
    // 20.
    surface->SetData(surface->Build(std::vector<NavBox>{{{}, {16, 0, 16}}, {{20, 0, 0}, {8, 0, 8}}}));
    UIEntityAvatar& input = AddInput();
    const Ref<EntityBase> tree = Tree(20);
    EXPECT_FALSE(input.Show(tree));

    Fill(input, R"({"requirePath": "RequiredPoint"})");
    EXPECT_TRUE(input.Show(tree));
    // No time has passed, so the hero can't have walked there.
    EXPECT_LT(Distance(hero->Position(), tree->Position()), 2);
    // The jump alone costs nothing.
    EXPECT_EQ(Held("wood"), 10);
}

TEST_F(Avatars, ShowingAnObjectiveSendsThemToItsEventOnce) {
    MapEvent& event = AddEvent("a", R"({"graph": "second", "gotFinishNode": true})");
    event.GetObject().SetPosition({3, 0, 0});
    Install(Simple("visit", 1, "", R"("type": "QuestLogicEvent", "eventRef": {"GUID": "a"})"));
    // Installing the quest loads the game anew, which replaces the hero.
    EquipHero();
    // Shown twice, the objective must still start its event just once.
    for (int i = 0; i < 2; ++i) Running("visit")->Active()->logic.front()->Show();
    EXPECT_TRUE(event.IsActive());
    // Enough for one run of the graph, which takes a second, but not for two.
    RunFor(1.2);
    EXPECT_FALSE(event.IsActive() || hero->IsBusy());
}

TEST_F(Avatars, AnimatorsChooseTheAnimationByEntityCategoryOrTag) {
    const int tree = 5, costume = 2, unknown = 99;
    InteractionAnimatorEntity byEntity;
    Fill(byEntity, R"({"animationDefault": "Work", "animations": [
        {"AnimationName": "Chop", "Filter": {"Entities": ["entities#tree"]}},
        {"AnimationName": "Wave", "Filter": {"Categories": ["all"]}}]})");
    // The tree fits both filters, as its category is "all" too. The entry that names it gives the
    // animation.
    EXPECT_EQ(byEntity.GetAnimation(tree), "Chop");
    EXPECT_EQ(byEntity.GetAnimation(costume), "Wave");
    EXPECT_EQ(byEntity.GetAnimation(unknown), "Work");

    InteractionAnimatorTag byTag;
    Fill(byTag,
         R"({"animationDefault": "Work", "animations": [{"Tag": "rock", "AnimationName": " "}, {"Tag": "bush"}]})");
    EXPECT_EQ(byTag.GetAnimation("rock"), "") << "a blank name means no animation";
    // No name at all falls back to the default, unlike a blank one.
    EXPECT_EQ(byTag.GetAnimation("bush"), "Work");
}

TEST_F(Avatars, ADelayedCallIsDroppedByAWalk) {
    int calls = 0;
    for (const bool walks : {false, true}) {
        hero->AvatarView()->CallTimeoutWhileIdle(1, Action<>(hero.Get(), [&] { ++calls; }));
        if (walks) hero->MoveTo({2, 0, 0});
        RunFor(1.2);
        // 1 in both passes: the first call has fired, and the second one was dropped when the walk
        // began.
        EXPECT_EQ(calls, 1);
    }
}

TEST_F(Avatars, StagesWaitForInteractionsOfOneKind) {
    Lesson({Stage("TutorialConditionAvatarInteraction", "idle", R"("condition": "End")"), Instant("ready"),
            Stage("TutorialConditionAvatarInteraction", "begin", R"("limitToTypes": "FellingHandle")"),
            Instant("begun"), Stage("TutorialConditionAvatarInteraction", "end", R"("condition": "End")"),
            Waiting("ended")})
        .Begin();
    // The stage "begin" is limited to felling, so this event must not complete it.
    hero->InteractWith(&AddEvent("a", R"({"graph": "instant"})"));
    EXPECT_EQ(TakeJournal(), "+ready-ready");
    hero->InteractWith(Tree(4));
    // Noted as soon as the interaction begins, before the tree is reached. The end is noted after
    // the felling.
    EXPECT_EQ(TakeJournal(), "+begun-begun");
    RunFor(1.2);
    EXPECT_EQ(TakeJournal(), "+ended");
}

TEST_F(Avatars, AGraphNoticesATeleport) {
    WriteGraph("watch", R"({"type": "WaitUntil", "condition": {"type": "AvatarIsControlled", "agent": "$activator"}})");
    MapEvent& event = AddEvent("a", R"({"graph": "watch"})");
    event.Activate(hero->ViewGameObject());
    // The hero stands still, so the condition stays unmet and the graph keeps waiting.
    Step(3);
    EXPECT_TRUE(event.IsActive());
    hero->TeleportTo({1, 0, 1});
    // The teleport is over at once, yet the graph must notice it in the next step.
    Step();
    EXPECT_FALSE(event.IsActive());
}

TEST_F(Avatars, ATripEndsAtTheSpawnPointAndMeetsItsObjective) {
    Write("SceneConnectionSettings.json",
          R"({"type": "SceneConnectionSettings", "connections": [{"from": "home", "to": "isle"}]})");
    Write("scenes/home.json", R"({"object": {"children": [{"components": [
        {"type": "SceneData", "key": "home"}, {"type": "SceneConnectionData", "sceneNameDefault": "isle"},
        {"type": "Event", "guid": "door", "pages": [{"conditions": {"type": "ConditionDoorGotQuest", "Scene": "isle"}}]},
        {"type": "EventProvider", "eventGuid": "door"}]}]}})");
    // Three spawn points at x = 1, 2 and 3: for any origin, for those who come from the cave, and
    // for those from home.
    Write("scenes/isle.json", R"({"object": {"children": [
        {"components": [{"type": "SceneData", "key": "isle", "data": {"en": {"type": "EntitiesData", "entities": [{"id": 1, "entity": "entities#hero"}]}}}]},
        {"position": [1, 0, 0], "components": [{"type": "SpawnPoint"}]},
        {"position": [2, 0, 0], "components": [{"type": "SpawnPoint", "sceneFilter": ["cave"]}]},
        {"position": [3, 0, 0], "components": [{"type": "SpawnPoint", "sceneFilter": ["home"]}]}]}})");
    Install(Simple("trip", 1, "", R"("type": "QuestLogicEnterScene", "scene": "isle")"));
    // Clears away the profile and the scene of the fixture, so that the trips start with home
    // alone.
    Get().Unload();
    Scenes::FindFirst<SceneData>()->GetObject().DestroyNow();
    Fill(SceneObject::Create("travel").Add<PlayerSceneManager>(),
         R"({"scenes": [{"Name": "home"}, {"Name": "isle"}]})");
    const auto travel = [this](const char* scene) { Finish(PlayerSceneManager::Load(scene)); };
    travel("home");
    EXPECT_EQ(Progress("trip"), "0/1");
    // The door has a page while a quest asks for the scene behind it.
    EXPECT_TRUE(Scenes::FindFirst<EventProvider>()->GetEvent()->ActivePage());

    const Ref<QuestActions> act = Running("trip")->Active();
    // Puts in a stored state that says the trip was made, then goes back to the first stage, which
    // must ask for a new one.
    act->logic.front()->Deserialize(Shared(Json::Read(R"({"been": true})").Map()));
    act->StateChange(act->GetStages().front());
    EXPECT_EQ(Progress("trip"), "0/1") << "the act has jumped back to a trip that was made before";

    travel("isle");
    EXPECT_EQ(Progress("trip"), "1/1");
    EXPECT_TRUE(Claim("trip"));
    // Moves the hero off the spawn points, so that a position left over from before can't pass for
    // an arrival.
    EntityAvatar::Instance()->TeleportTo({-4, 0, 0});
    travel("home");
    // The quest is claimed, so nothing leads through the door any more.
    EXPECT_FALSE(MapEvent::FindByGUID("door")->ActivePage());
    travel("isle");
    // The point that names home wins over the one at 1 without a filter.
    EXPECT_EQ(EntityAvatar::Instance()->Position().x, 3);
    EntityAvatar::Instance()->TeleportTo({-4, 0, 0});
    Reload();
    EXPECT_EQ(EntityAvatar::Instance()->Position().x, -4) << "this load is no trip";
}

TEST_F(Avatars, HidingTheJoystickDuringADragFreesTheCamera) {
    SceneObject& eye = SceneObject::Create("camera");
    eye.SetRotation(Quaternion::Euler({45, 45, 0}));
    eye.Add<Camera>();
    eye.Add<GameCamera>();
    Write("swipes.json", R"({"object": {"components": [
        {"type": "JoystickGUI", "key": "stick"}, {"type": "UIEntityAvatar", "moveBySwipe": true, "joystick": "#stick"}]}})");
    const Ref<JoystickGUI> joystick = Assets::Get<Template>("swipes")->Spawn().Find<JoystickGUI>();
    // The joystick is off when the press begins and is switched on while the finger is down, so
    // the drag starts without it.
    joystick->SetEnabled(false);
    InputSource hand;
    hand.Press(0, {100, 100});
    Step();
    joystick->SetEnabled(true);
    GameCamera::OnScrollBegin.Raise();
    // Restrictions are kept by owner, here the input, which blocks moving the camera while the
    // joystick is dragged.
    EXPECT_EQ(GameCamera::GetRestrictions(UIEntityAvatar::Instance()), Restrictions::Move);
    // The finger is never lifted, so switching off must itself end the restriction, or the camera
    // would stay blocked.
    joystick->SetEnabled(false);
    EXPECT_FALSE(GameCamera::GotRestictions(UIEntityAvatar::Instance()));
}

TEST_F(Avatars, ATapNearbyEndsAWalkOfTheController) {
    auto& controller = hero->AvatarView()->GetObject().Add<EntityAvatarViewController>();
    Fill(controller, R"({"keepDistance": 2})");
    controller.Init(*hero, hero->EntityData());
    InputSource mouse;
    mouse.Move(InputSource::Mouse, {-1, -1});  // Off the screen, it points at the origin.
    hero->MoveTo({6, 0, 0});
    Step(10);
    EXPECT_TRUE(hero->AvatarView()->Unit()->IsMoving());
    // After 10 steps the hero is 10 / 64 x 4 = 0.625 units from the tapped origin. That is within
    // the distance of 2 to keep, so he stops.
    Map::OnClick.Raise(nullptr, true);
    EXPECT_FALSE(hero->AvatarView()->Unit()->IsMoving());
}

TEST(AvatarController, StopsWhereTheWayCrossesTheCircle) {
    // The way leads from the centre of the circle at 10 towards 0 and leaves it after 2 units, at
    // 8.
    EXPECT_EQ(EntityAvatarViewController::CircleLine({10, 0, 0}, 2, {10, 0, 0}, {}), (Vec3{8, 0, 0}));
    // The way runs along the x axis, 3 units from the centre, and never meets a circle of radius
    // 2.
    EXPECT_FALSE(EntityAvatarViewController::CircleLine({0, 0, 3}, 2, {10, 0, 0}, {}));
    // A way without length has no direction and so crosses nothing, even inside the circle.
    EXPECT_FALSE(EntityAvatarViewController::CircleLine({}, 2, {1, 0, 0}, {1, 0, 0}));
}

}  // namespace

}  // namespace Tolvar::SDK
