/*
 * Conditions that watch map events, blackboard variables and quests, and pass their current truth
 * to SetTrue. OnInit subscribes to the signals and also looks at the present state where it can,
 * since a subscription tells nothing about earlier changes. Conditions on a variable or a page
 * cope with an event that isn't there yet by waiting until it is enabled or initialized.
 * ConditionEventComplete saves its result, because a finished run leaves nothing to read back; the
 * others work theirs out anew.
 */
#include "characters/events/MapEventConditions.h"

#include "characters/events/QuestLogicEvent.h"
#include "characters/events/QuestObjectiveUtilities.h"
#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "player/scenes/PlayerSceneManager.h"
#include "player/scenes/SceneConnections.h"
#include "progression/quests/QuestManager.h"

namespace Tolvar::SDK {

// ConditionEventComplete ----------------------------------------------------------------------------------------------

void ConditionEventComplete::Describe(TypeBuilder<ConditionEventComplete>& type) {
    type.Base<ConditionSerializable>()
        .Field("EventRef", &ConditionEventComplete::EventRef)
        .Field("PageMask", &ConditionEventComplete::PageMask)
        .Field("Result", &ConditionEventComplete::Result);
}

void ConditionEventComplete::OnInit() {
    subscriptions.Add<&ConditionEventComplete::HandleFinish>(MapEvent::OnFinished, this);
    // The saved result counts from the start. Later runs that don't match leave it alone, so once
    // true it stays true until a load replaces it.
    SetTrue(isTrueSerialized);
}

void ConditionEventComplete::HandleFinish(const MapEvent::RunResult& run) {
    if (!EventRef.IsTarget(run.sender)) return;
    // Any lets both outcomes pass. With Success, a failed run compares false with true and is
    // dropped.
    if (Result != EventResultFilter::Any && run.success != (Result == EventResultFilter::Success)) return;
    // Bit 0 stands for the first page, so a PageMask of 5 (binary 101) accepts the pages at index
    // 0 and 2. Index 32 would share bit 0.
    if (HasPageBit(PageMask, run.sender.IndexOf(&run.page))) SetTrue(isTrueSerialized = true);
}

Shared<JsonObject> ConditionEventComplete::Serialize() const {
    if (!isTrueSerialized) return nullptr;
    const auto saved = MakeShared<JsonObject>();
    saved->Set("cmp", true);
    return saved;
}

void ConditionEventComplete::Deserialize(const Shared<JsonObject>& saved) {
    // A missing entry means false, which clears a result left over from the profile before.
    isTrueSerialized = JSONHelper::Get(saved, "cmp", false);
}

// ConditionEventFlag --------------------------------------------------------------------------------------------------

void ConditionEventFlag::Describe(TypeBuilder<ConditionEventFlag>& type) {
    type.Base<Condition>()
        .Field("Board", &ConditionEventFlag::Board)
        .Field("Name", &ConditionEventFlag::Name)
        .Field("Value", &ConditionEventFlag::Value)
        .Field("Comparison", &ConditionEventFlag::Comparison);
}

void ConditionEventFlag::OnInit() {
    if (const Ref<Blackboard> board = Board.Board()) return BindBoard(*board);
    // The board can't be resolved yet. OnEnabled is raised after an event has joined the registry,
    // so IsTarget can recognize it by then.
    subscriptions.Add<&ConditionEventFlag::BindIfTarget>(MapEvent::OnEnabled, this);
}

void ConditionEventFlag::BindIfTarget(MapEvent& event) {
    if (Board.IsTarget(event)) BindBoard(event);
}

void ConditionEventFlag::BindBoard(Blackboard& board) {
    // This ends the wait for OnEnabled. Otherwise, enabling the same event again would add a
    // second Check.
    subscriptions.Clear();
    const Ref<BlackboardVariable> variable = board.Variables().Find(Name);
    if (!variable) return;
    subscriptions.Add<&ConditionEventFlag::Check>(variable->OnChanged, this);
    // OnChanged reports later changes only, so the present value is checked by hand.
    Check(variable->Get());
}

void ConditionEventFlag::Check(const Engine::Value& value) {
    // A value that doesn't convert is logged and leaves the last result standing.
    if (const std::optional<int> number = value.TryTo<int>()) return SetTrue(Compare(*number));
    Log::Error("Unable to convert {} to int.", value.To<std::string>());
}

// The variable is the left operand. With Value 3, Greater holds for 4 but not for 3, while
// GreaterEquals holds for both. A Comparison that no case covers gives false.
bool ConditionEventFlag::Compare(int number) const {
    switch (Comparison) {
        case ComparisonKind::Equals:
            return number == Value;
        case ComparisonKind::Greater:
            return number > Value;
        case ComparisonKind::GreaterEquals:
            return number >= Value;
        case ComparisonKind::Less:
            return number < Value;
        case ComparisonKind::LessEquals:
            return number <= Value;
    }
    return false;
}

// ConditionEventPage --------------------------------------------------------------------------------------------------

void ConditionEventPage::Describe(TypeBuilder<ConditionEventPage>& type) {
    type.Base<Condition>()
        .Field("EventRef", &ConditionEventPage::EventRef)
        .Field("PageMask", &ConditionEventPage::PageMask);
}

void ConditionEventPage::OnInit() {
    subscriptions.Add<&ConditionEventPage::BindIfTarget>(MapEvent::OnInitialized, this);
    subscriptions.Add<&ConditionEventPage::Unbind>(MapEvent::OnDeinitializing, this);
    // An event that is enabled but not initialized is left to OnInitialized. Binding it here as
    // well would subscribe to its page changes twice.
    if (const Ref<MapEvent> event = EventRef.GetEvent(); event && event->IsInitialized()) BindIfTarget(*event);
}

void ConditionEventPage::BindIfTarget(MapEvent& event) {
    if (!EventRef.IsTarget(event)) return;
    subscriptions.Add<&ConditionEventPage::Check>(event.OnPageChanged, this);
    Check(event.ActivePage());
}

// The condition keeps its last result while the event is away. BindIfTarget subscribes and checks
// again once the event is initialized anew.
void ConditionEventPage::Unbind(MapEvent& event) {
    subscriptions.Remove<&ConditionEventPage::Check>(event.OnPageChanged, this);
}

void ConditionEventPage::Check(Ref<EventPage> page) {
    // If no page is active, IndexOf gives -1, and IsPageAllowed decides on that. An event that
    // can't be resolved leaves the result as it was.
    if (const Ref<MapEvent> event = EventRef.GetEvent()) SetTrue(IsPageAllowed(event->IndexOf(page)));
}

// ConditionGotEventQuest ----------------------------------------------------------------------------------------------

void ConditionGotEventQuest::Describe(TypeBuilder<ConditionGotEventQuest>& type) {
    type.Base<Condition>().Field("eventRef", &ConditionGotEventQuest::eventRef);
}

void ConditionGotEventQuest::OnInit() {
    subscriptions.Add<&ConditionGotEventQuest::Check>(QuestManager::OnQuestBegin, this);
    subscriptions.Add<&ConditionGotEventQuest::Check>(QuestManager::OnQuestStage, this);
    subscriptions.Add<&ConditionGotEventQuest::Check>(QuestManager::OnQuestUpdateProgress, this);
    subscriptions.Add<&ConditionGotEventQuest::Check>(QuestManager::OnQuestComplete, this);
    Check();
}

// The answer is worked out from scratch on each quest signal, so the signals may come in any order
// or more than once.
void ConditionGotEventQuest::Check() { SetTrue(!QuestLogicEvent::GetActive(eventRef.GetEvent()).empty()); }

// ConditionDoorGotQuest -----------------------------------------------------------------------------------------------

void ConditionDoorGotQuest::Describe(TypeBuilder<ConditionDoorGotQuest>& type) {
    type.Base<Condition>().Field("Scene", &ConditionDoorGotQuest::Scene);
}

void ConditionDoorGotQuest::OnInit() {
    // Paths start at the active scene, so a scene load can change the answer without any change to
    // a quest.
    subscriptions.Add<&ConditionDoorGotQuest::Check>(PlayerSceneManager::OnLoadEnd, this);
    subscriptions.Add<&ConditionDoorGotQuest::Check>(QuestManager::OnQuestBegin, this);
    subscriptions.Add<&ConditionDoorGotQuest::Check>(QuestManager::OnQuestStage, this);
    subscriptions.Add<&ConditionDoorGotQuest::Check>(QuestManager::OnQuestComplete, this);
    Check();
}

void ConditionDoorGotQuest::Check() {
    const Ref<Engine::Scene> here = PlayerSceneManager::ActiveScene();
    // Without a scene or a quest manager the condition turns false instead of keeping an answer
    // that belonged to another place.
    if (!here || !QuestManager::Current()) return SetTrue(false);
    const auto leadsThroughDoor = [&](const QuestObjectiveUtilities::CurrentObjective& current) {
        const std::optional<std::string> target = ExQuestLogicScenes::GetTargetScene(*current.objective.Owner);
        // An objective without a target scene, or with one that can't be reached from here, gives
        // no path and doesn't count. If the path holds the scenes A, B and C, a Scene of B makes
        // the condition true and a Scene of D doesn't. One matching objective is enough.
        const auto path = target ? SceneConnectionSettings::Instance().FindPath(here->Name(), *target) : std::nullopt;
        return path && std::ranges::count(path->Scenes, Scene) > 0;
    };
    SetTrue(std::ranges::any_of(QuestObjectiveUtilities::GetAllObjectives(*QuestManager::Current()), leadsThroughDoor));
}

}  // namespace Tolvar::SDK
