/*
 * Carries quest objectives that are met at a map event or by being in a scene, from the start of
 * their stage through saving to their end. For goods, GetActive chooses the objectives to serve,
 * and the caller then settles each through SoftSkip or MarkPaid. A condition is initialised by
 * InitObjectives and must be released before its saved state is replaced or its owner goes away.
 * While an objective is pending, markers on the event and on the exit towards its scene follow
 * what appears and disappears in the world.
 */
#include "characters/events/QuestLogicEvent.h"

#include "characters/avatar/EntityAvatar.h"
#include "characters/events/QuestObjectiveUtilities.h"
#include "core/config/IconManager.h"
#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "engine/scene/Scene.h"
#include "engine/text/Utf8.h"
#include "entities/map/ExShow.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/widgets/ExItems.h"
#include "items/inventory/PlayerItems.h"
#include "player/scenes/PlayerSceneManager.h"
#include "player/scenes/SceneConnections.h"
#include "progression/quests/ObjectiveBubble.h"
#include "progression/quests/QuestManager.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

/// Moves the camera to an event, and sends the avatar there if it can start the event.
void LeadToEvent(MapEvent& event) {
    if (GameCamera::Instance()) GameCamera::Instance()->Show(event.GetObject());
    const Ref<EntityAvatar> avatar = EntityAvatar::Instance();
    // An event the avatar is already queued for is left alone, so showing the objective twice
    // doesn't order the interaction twice.
    if (!avatar || !event.CanBeActivated() || EntityAvatar::IsQueued(&event)) return;
    const Ref<InteractionHandle> handle = avatar->GetInteractionHandle(&event);
    if (handle && handle->CanReach(&event)) {
        avatar->InteractWith(&event);
    } else {
        // Without a handle that can reach the event, the avatar stays put and the event is merely
        // pointed out.
        ExShow::ShowObject(&event, Ref(&event.GetObject()));
    }
}

void LeadToExit(SceneConnectionData& exit) {
    // An exit may be a door with an event of its own. Then the avatar can use it like any other
    // event.
    if (const Ref<MapEvent> door = exit.Find<MapEvent>()) return LeadToEvent(*door);
    ExShow::ShowObject({}, Ref(&exit.GetObject()));
}

/// Returns whether a view has appeared that is an exit. Such an exit is newer than the quests that a load restores.
bool IsNewExit(const EntityView& view, bool isShown) { return isShown && view.Find<SceneConnectionData>(); }

}  // namespace

// QuestLogicEvent -----------------------------------------------------------------------------------------------------

void QuestLogicEvent::Describe(TypeBuilder<QuestLogicEvent>& type) {
    type.Name("Tolvar.SDK.Quests.QuestLogicEvent")
        .Base<QuestLogic>()
        .Constant("Name", "Quests/EventQuest")
        .Field("actionText", &QuestLogicEvent::actionText)
        .Field("eventRef", &QuestLogicEvent::eventRef)
        .Field("itemRequest", &QuestLogicEvent::itemRequest)
        .Field("allowItemComplete", &QuestLogicEvent::allowItemComplete)
        .Field("objectiveCondition", &QuestLogicEvent::objectiveCondition)
        .Field("keepComplete", &QuestLogicEvent::keepComplete)
        .Field("showType", &QuestLogicEvent::showType)
        .Field("Window", &QuestLogicEvent::window)
        .Field("hideObjectives", &QuestLogicEvent::hideObjectives)
        .Field("showSceneIndicator", &QuestLogicEvent::showSceneIndicator);
}

// Searches quest by quest and returns at once when the objectives collected from a quest can each
// be paid. Otherwise the first quest with waiting objectives is the answer. For example, if quest
// A wants 5 of an item and the player has 3, while quest B wants 2 of another and the player has
// 2, A becomes the fallback but B is returned.
std::vector<Ref<QuestLogicEvent>> QuestLogicEvent::GetActive(const Ref<MapEvent>& event) {
    std::vector<Ref<QuestLogicEvent>> fallback;
    if (!event || !QuestManager::Current()) return fallback;
    for (const Shared<QuestList>& group : QuestManager::Current()->AllQuests) {
        for (const Ref<QuestActionsOrder>& order : group->GetCurrents()) {
            if (!order) continue;
            // Collected anew for each order, so the result doesn't mix the objectives of different
            // quests.
            std::vector<Ref<QuestLogicEvent>> waiting;
            // An order without a current act is searched in full, since RemainingActs would give
            // nothing for it.
            for (const Ref<QuestActions>& act :
                 order->Active() ? QuestObjectiveUtilities::RemainingActs(*order) : order->Acts) {
                for (const Ref<QuestLogic>& logic : act->logic) {
                    const Ref<QuestLogicEvent> delivery = Cast<QuestLogicEvent>(logic);
                    if (!delivery || delivery->IsSkipped || delivery->IsComplete()) continue;
                    if (delivery->AllowItemComplete() && delivery->GetEvent() == event) waiting.push_back(delivery);
                }
                const auto canPay = [](const Ref<QuestLogicEvent>& delivery) { return delivery->CanPay(); };
                // Tested after each act, so a payable current act is returned without regard to
                // later acts. If the current act can't be paid, its objectives stay in the list
                // and the quest can only become the fallback.
                if (!waiting.empty() && std::ranges::all_of(waiting, canPay)) return waiting;
            }
            if (fallback.empty()) fallback = std::move(waiting);
        }
    }
    return fallback;
}

bool QuestLogicEvent::CanPay() const {
    return PlayerItems::Current()->CanRemoveItem(itemRequest.ID(), itemRequest.count);
}

bool QuestLogicEvent::IsObjectiveComplete() const {
    // With keepComplete, a condition that was true once counts for good; without it, the condition
    // must be true now. An objective without a condition is met here just by being skipped.
    return IsSkipped || (objectiveCondition && ((keepComplete && isObjectiveComplete) || objectiveCondition->IsTrue()));
}

bool QuestLogicEvent::CanSkip() const {
    const Ref<MapEvent> event = GetEvent();
    return event && (event->CanBeActivated() || event->IsActive());
}

// Splits skipping in two. The flag works at once: GetActive no longer offers the objective and
// IsObjectiveComplete holds. The stage itself goes on until the caller runs the returned action,
// which lets an event graph finish first.
Action<> QuestLogicEvent::SoftSkip() {
    IsSkipped = true;
    SetIndicator(false);
    // A stage that hasn't begun yet completes by itself when it does.
    return Action<>(this, [this] {
        // The caller may keep the action for a while, so the objective can be gone by the time it
        // runs.
        if (!IsDead()) ReportProgress(IsPlaying());
    });
}

void QuestLogicEvent::InitObjectives(bool) {
    const bool isTemplate = !GetObject().GetScene();
    // The exchange stands last so that the flag is set just when Init really follows. Objects
    // outside a scene are templates and must not start listening, and a repeated call must not
    // initialise the condition twice.
    if (objectiveCondition && !isTemplate && !std::exchange(isConditionInitialized, true)) objectiveCondition->Init();
}

void QuestLogicEvent::ReleaseCondition() {
    // The flag pairs each DeInit with an Init and implies that the condition exists. That is why
    // several endings can call this in turn, and why there is no null test.
    if (std::exchange(isConditionInitialized, false)) objectiveCondition->DeInit();
}

void QuestLogicEvent::OnQuestBegin() {
    QuestLogic::OnQuestBegin();
    if (IsRequestingItem()) {
        ListenUntilEnd(PlayerItems::OnGlobalItemsUpdate, [this](const ItemChange& change) {
            // A change in stock can make the goods payable or not without meeting the objective,
            // so progress is reported without claiming completion.
            if (change.id == itemRequest.ID()) ReportProgress();
        });
    }
    // WholeQuest marks the event from here on, before the stage starts, whereas CurrentStage waits
    // for OnObjectiveStart.
    if (showSceneIndicator == SceneIndicatorShow::WholeQuest && !IsSkipped) SetIndicator(true);
}

void QuestLogicEvent::OnObjectiveStart() {
    // Checked before listening, because a condition that is already true may not raise another
    // change. An objective that SoftSkip settled before its stage began also ends here.
    if (IsObjectiveComplete()) {
        isObjectiveComplete = true;
        return Complete();
    }
    if (showSceneIndicator == SceneIndicatorShow::CurrentStage) SetIndicator(true);
    if (!objectiveCondition) return;
    Listen(objectiveCondition->OnChanged(), [this] {
        // The flag isn't lowered when the condition turns false again; keepComplete relies on
        // that.
        if (objectiveCondition->IsTrue()) isObjectiveComplete = true;
        ReportProgress(objectiveCondition->IsTrue());
    });
}

void QuestLogicEvent::OnEnd() {
    QuestLogic::OnEnd();
    SetIndicator(false);
    ReleaseCondition();
}

// A quest can end while this stage isn't running. The marker of WholeQuest and an initialised
// condition must be cleared then too.
void QuestLogicEvent::OnQuestEnd() {
    SetIndicator(false);
    ReleaseCondition();
}

void QuestLogicEvent::OnDestroy() {
    ReleaseCondition();
    QuestLogic::OnDestroy();
}

void QuestLogicEvent::ResetComplete() {
    // A repeated quest has to ask for its goods again, so the payment is forgotten along with the
    // result.
    isObjectiveComplete = isPaid = false;
    QuestLogic::ResetComplete();
}

void QuestLogicEvent::SetIndicator(bool isShown) {
    // Dropping the old subscriptions first keeps repeated calls from piling up listeners.
    indicatorSubscriptions.Clear();
    // The exit is looked up just for showing. Hiding uses the remembered one, since a new search
    // could give another exit and leave the old marker behind.
    if (isShown) indicatorTarget = FindExit();
    const auto mark = [this](const Component& target, bool isOn) {
        ObjectiveBubbleUtilities::SetIndicator(*this, &target.GetObject(), isOn);
    };
    if (const Ref<MapEvent> event = GetEvent()) mark(*event, isShown);
    if (indicatorTarget) mark(*indicatorTarget, isShown);
    if (!isShown) return;

    // A disabled event has left the registry, so the reference no longer resolves to it.
    const auto follow = [this, mark](MapEvent& event, bool isOn) {
        // The exit and the event are different components, so they are matched by the object they
        // share. This covers a door that has an event and is also the marked exit.
        const bool isExit = indicatorTarget && &indicatorTarget->GetObject() == &event.GetObject();
        if (isExit || eventRef.IsTarget(event) || event.GUID() == eventRef.GUID) mark(event, isOn);
    };
    indicatorSubscriptions.Add(MapEvent::OnEnabled, this, [follow](MapEvent& event) { follow(event, true); });
    indicatorSubscriptions.Add(MapEvent::OnDisabled, this, [follow](MapEvent& event) { follow(event, false); });
    // A new exit can open a route that the earlier search didn't find, so the search and the
    // marking are repeated.
    indicatorSubscriptions.Add(EntityBase::OnEntityVisibility, this, [this](const EntityView& view, bool isVisible) {
        if (IsNewExit(view, isVisible)) SetIndicator(true);
    });
}

Ref<SceneConnectionData> QuestLogicEvent::FindExit() const {
    return Scenes::Find(eventRef.Scene) ? nullptr : SceneConnectionData::PathfindNext(eventRef.Scene);
}

std::optional<QuestLogic::Info> QuestLogicEvent::GetObjectivesInfo() {
    if (hideObjectives) return std::nullopt;
    // Requested goods provide both the text and the icon; actionText stands in when there are
    // none.
    const Ref<ItemData>& item = itemRequest.data;
    return Info{.Owner = this,
                .Text = Language::Get(item ? item->Name() : actionText),
                .progress = isObjectiveComplete ? 1.0 : 0.0,
                .icon = item ? item->Icon() : nullptr};
}

void QuestLogicEvent::Show() {
    const Ref<GameCamera> camera = GameCamera::Instance();
    switch (showType) {
        case ShowType::Default:
            return ShowDefault();
        case ShowType::ShowEntity:
            if (camera && GetTarget() && GetTarget()->ViewGameObject()) camera->Show(*GetTarget()->ViewGameObject());
            return;
        case ShowType::ShowEvent:
            // The place shown comes from the first interface target, not from eventRef.
            if (camera && !UITargets().empty() && UITargets().front()) camera->Show(UITargets().front()->Position());
            return;
        case ShowType::ShowWindow:
            if (const Ref<WindowBase> found = window != nullptr ? GUIManager::GetWindow(*window) : nullptr)
                found->Open();
            return;
    }
}

void QuestLogicEvent::ShowDefault() {
    // Missing goods come first: with 3 of 5 in hand, the player is shown where to get the item.
    // Once paid, an empty stock no longer matters and the way leads to the event, or to the exit
    // if the event can't be resolved.
    if (IsRequestingItem() && !isPaid && !CanPay()) {
        ExItems::ShowProducerDefault(itemRequest.data, ExItems::ProducerType::Everything);
    } else if (const Ref<MapEvent> event = GetEvent()) {
        LeadToEvent(*event);
    } else if (const Ref<SceneConnectionData> exit = FindExit()) {
        LeadToExit(*exit);
    }
}

Shared<JsonObject> QuestLogicEvent::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    // Without keepComplete the result isn't saved, because the condition is asked again after
    // loading.
    if (keepComplete && objectiveCondition) saved->Set("cmp", isObjectiveComplete);
    if (isPaid) saved->Set("paid", true);
    // A condition need not have state to save. The cast also gives null for a missing condition,
    // and a null state, such as that of an unmet ConditionEventComplete, leaves the key out.
    if (const auto* const stateful = dynamic_cast<const ISerializable<>*>(objectiveCondition.Get())) {
        if (const Shared<JsonObject> state = stateful->Serialize()) saved->Set("cnd", state);
    }
    return saved;
}

void QuestLogicEvent::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    if (keepComplete && objectiveCondition) isObjectiveComplete = JSONHelper::Get(saved, "cmp", false);
    // Serialize writes this key just for a paid objective, so a missing key means unpaid and also
    // clears an earlier value.
    isPaid = JSONHelper::Get(saved, "paid", false);
    if (auto* const stateful = dynamic_cast<ISerializable<>*>(objectiveCondition.Get())) {
        ReleaseCondition();  // The saved state takes effect when the condition is initialised.
        // Called even if the save has no "cnd", so that the condition can drop what it held
        // before. It stays uninitialised until InitObjectives runs again.
        stateful->Deserialize(JSONHelper::GetRecord(saved, "cnd"));
    }
}

// QuestLogicEnterScene ------------------------------------------------------------------------------------------------

void QuestLogicEnterScene::Describe(TypeBuilder<QuestLogicEnterScene>& type) {
    type.Name("Tolvar.SDK.Quests.QuestLogicEnterScene")
        .Base<QuestLogic>()
        .Constant("Name", "Quests/EnterScene")
        .Constant("Description", "Зайти в указанную сцену.")
        .Field("scene", &QuestLogicEnterScene::scene)
        .Field("sceneDescription", &QuestLogicEnterScene::sceneDescription);
}

bool QuestLogicEnterScene::IsThere() const {
    const Ref<Scene> active = PlayerSceneManager::ActiveScene();
    return active && active->Name() == scene;
}

void QuestLogicEnterScene::OnObjectiveStart() {
    // Being there once is enough: the flag is saved as "been", so the objective stays met if the
    // stage starts again in another scene.
    wasThere |= IsThere();
    if (wasThere) return ReportProgress(true);
    // Exits may appear after the stage has started, so the search runs now and again for each new
    // one.
    Listen(EntityBase::OnEntityVisibility, [this](const EntityView& view, bool isVisible) {
        if (IsNewExit(view, isVisible)) FindConnector();
    });
    FindConnector();
}

void QuestLogicEnterScene::ResetComplete() {
    wasThere = false;
    QuestLogic::ResetComplete();
}

void QuestLogicEnterScene::FindConnector() {
    connector = SceneConnectionData::PathfindNext(scene);
    // Without a route, connector is null, nothing is marked and Show does nothing until an exit
    // turns up.
    if (connector) ObjectiveBubbleUtilities::SetIndicator(*this, &connector->GetObject(), true);
}

void QuestLogicEnterScene::OnEnd() {
    QuestLogic::OnEnd();
    // The exit is null if the stage was met at its start, as no search took place then.
    if (connector) ObjectiveBubbleUtilities::SetIndicator(*this, &connector->GetObject(), false);
}

std::optional<QuestLogic::Info> QuestLogicEnterScene::GetObjectivesInfo() {
    // A description of nothing but spaces counts as missing, and the scene's own name is then used
    // as the key.
    const bool isDescribed = UsesCustomDescription() && !Utf8::Trim(sceneDescription).empty();
    return Info{.Owner = this,
                .Text = Language::Get("go_to", {Language::Get(isDescribed ? sceneDescription : scene)}),
                .progress = IsComplete() ? 1.0 : 0.0,
                .icon = IconManager::Get(Icons::area)};
}

void QuestLogicEnterScene::Show() {
    if (connector) LeadToExit(*connector);
}

Shared<JsonObject> QuestLogicEnterScene::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    if (wasThere) saved->Set("been", true);
    return saved;
}

void QuestLogicEnterScene::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    wasThere = JSONHelper::Get(saved, "been", false);
}

}  // namespace Tolvar::SDK
