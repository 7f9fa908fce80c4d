/*
 * Ties an objective to the life of its quest and of its act. Enabling it subscribes to the events
 * of the quest orders, which lead to OnQuestBegin and OnQuestEnd; OnBegin prepares the objective
 * when its turn comes and then skips, abandons or starts it. From then on, ReportProgress tells
 * the listeners and completes it once it is met. Subscriptions are grouped by how long they should
 * last, for the enabled time, the quest, the act or the objective, and each group is cleared when
 * its phase ends.
 */
#include "progression/quests/QuestLogic.h"

#include <cmath>

#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "engine/drawing/Sprite.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"
#include "progression/quests/QuestManager.h"

namespace Tolvar::SDK {

// Constant initialisation lets static objects elsewhere subscribe, whatever the order in which
// they are constructed.
constinit StaticEvent<QuestLogic&> QuestLogic::OnGlobalProgressUpdate;
constinit StaticEvent<QuestLogic&, bool> QuestLogic::OnGlobalProgressReady;

void QuestLogic::Describe(TypeBuilder<QuestLogic>& type) {
    type.Base<TutorialPrefab>()
        .Field("useCustomDescription", &QuestLogic::useCustomDescription)
        .Field("customIcon", &QuestLogic::customIcon)
        .Field("customDescription", &QuestLogic::customDescription);
}

// Null if the root is something other than an act. The objective then takes the time it is enabled
// as the length of its quest.
Ref<QuestActions> QuestLogic::OwnerActions() { return dynamic_cast<QuestActions*>(Root()); }

// The quest's life cycle ----------------------------------------------------------------------------------------------

void QuestLogic::OnEnable() {
    TutorialPrefab::OnEnable();
    if (Root() != nullptr) {
        enabledSubscriptions.Add(Root()->OnStopEvent, this, [this] {
            actSubscriptions.Clear();
            OnOwnerEnd();
        });
    }
    const Ref<QuestActions> act = OwnerActions();
    if (!act) return BeginQuest();

    // The event is raised for orders in general, so the handler has to pick out its own.
    enabledSubscriptions.Add(QuestActionsOrder::OnQuestBegin, this, [this, act](QuestActionsOrder& order) {
        // An objective before this one may already have abandoned the quest.
        if (act->Orders == &order && order.Active()) BeginQuest();
    });
    enabledSubscriptions.Add(QuestActionsOrder::OnQuestComplete, this, [this, act](QuestActionsOrder& order) {
        if (act->Orders == &order) EndQuest();
    });
    // Catches up with a quest that had already begun when this object was enabled.
    if (act->Orders && act->Orders->Active()) BeginQuest();
}

void QuestLogic::OnDisable() {
    enabledSubscriptions.Clear();
    // Within an act, being disabled isn't the end of the quest; OnQuestComplete brings that.
    if (!OwnerActions()) EndQuest();
}

void QuestLogic::BeginQuest() {
    // Clearing first means that a second call doesn't leave handlers subscribed twice.
    questSubscriptions.Clear();
    objectiveSubscriptions.Clear();
    Guard(this, [this] { OnQuestBegin(); });
}

void QuestLogic::EndQuest() {
    questSubscriptions.Clear();
    objectiveSubscriptions.Clear();
    Guard(this, [this] { OnQuestEnd(); });
}

// The stage's life cycle ----------------------------------------------------------------------------------------------

void QuestLogic::OnBegin() {
    actSubscriptions.Clear();
    InitObjectives(false);
    if (IsComplete()) return;  // InitObjectives may abandon.
    // Comes before the check for abandoning, so an objective that was skipped doesn't take the
    // whole quest down with it.
    if (IsSkipped) return Complete();
    if (ShouldAbandon()) return Abandon();
    OnObjectiveStart();
}

void QuestLogic::End() {
    objectiveSubscriptions.Clear();
    TutorialPrefab::End();
}

void QuestLogic::Skip() {
    if (!std::exchange(IsSkipped, true)) Complete();
}

// Outside an act there is no quest to give up, and the objective merely completes.
void QuestLogic::Abandon() {
    if (const Ref<QuestActions> act = OwnerActions()) act->Abandon();
    Complete();
}

// Progress ------------------------------------------------------------------------------------------------------------

void QuestLogic::ReportProgress(bool isMet) {
    // Listeners hear of the last step before the objective completes.
    OnProgressUpdate.Raise();
    OnGlobalProgressUpdate.Raise(*this);
    if (isMet) Complete();
}

void QuestLogic::SetProgressReady(bool isReady) {
    // The events go out on a change alone, so callers may report the same state repeatedly.
    if (std::exchange(isProgressReady, isReady) == isReady) return;
    OnProgressReady.Raise(isReady);
    OnGlobalProgressReady.Raise(*this, isReady);
}

std::optional<QuestLogic::Info> QuestLogic::GetFinalObjectivesInfo() {
    std::optional<Info> info = GetObjectivesInfo();
    if (!info || !useCustomDescription) return info;
    // A blank custom text keeps the generated one, and the icon below is replaced independently of
    // it. An objective without info stays without.
    if (!Utf8::Trim(customDescription).empty()) {
        const std::vector<std::string> values = DescriptionValues();
        info->Text = values.empty() ? Language::Get(customDescription) : Language::Get(customDescription, values);
    }
    if (customIcon) info->icon = customIcon;
    return info;
}

std::string QuestLogic::objective() {
    try {
        const std::optional<Info> info = GetFinalObjectivesInfo();
        return info ? info->Text : std::string();
    } catch (const std::exception& error) {
        // The message takes the place of the text, so a faulty description doesn't throw at
        // whoever displays it.
        return error.what();
    }
}

ItemList QuestLogic::Scaled(const std::vector<ItemLight>& items, double factor) {
    ItemList scaled = ItemLight::AsItems(items);
    // Rounds up, so a small count doesn't fall to zero: 3 at a factor of 0.5 gives 2, and 1 at 0.1
    // stays 1.
    for (const Shared<Item>& item : scaled) item->SetCount(std::ceil(item->Count() * factor));
    return scaled;
}

// Returns an object even when there is nothing to note, because Deserialize takes the mere
// presence of a record as IsLoaded.
Shared<JsonObject> QuestLogic::Serialize() const {
    auto saved = MakeShared<JsonObject>();
    if (IsSkipped) saved->Set("skp", true);
    return saved;
}

// A null record is valid and resets both flags to false.
void QuestLogic::Deserialize(const Shared<JsonObject>& saved) {
    IsLoaded = static_cast<bool>(saved);
    IsSkipped = JSONHelper::Get(saved, "skp", false);
}

Shared<Item> ExQuestLogicItems::IsRequestingItem(const QuestLogic& logic) {
    const auto* const asking = dynamic_cast<const IQuestLogicItem*>(&logic);
    const Shared<Item> item = asking != nullptr ? asking->ItemRequested() : nullptr;
    // An item without data counts as no request, so callers that get an item can rely on its Data.
    return item && item->Data() ? item : nullptr;
}

std::optional<std::string> ExQuestLogicScenes::GetTargetScene(const QuestLogic& logic) {
    const auto* const leading = dynamic_cast<const IQuestLogicScene*>(&logic);
    return leading != nullptr ? std::optional(leading->TargetScene()) : std::nullopt;
}

}  // namespace Tolvar::SDK
