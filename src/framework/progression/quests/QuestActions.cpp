/*
 * Runs one act of a quest. It announces the act's begin and end, turns the entries of `logic` into
 * objective snapshots and a reward, keeps the reward stage in its place in easy mode, and saves
 * and restores progress. `logic` is the state most of this rests on: OnFilled settles the list,
 * and later calls rely on its order and length. `Orders` is set only when the running quest
 * begins, so until then the act has no index.
 */
#include "progression/quests/QuestActions.h"

#include <algorithm>
#include <cmath>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "gui/pointers/FloatingGUI.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestActionsOrder.h"
#include "progression/quests/QuestData.h"
#include "progression/quests/QuestLogic.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

constinit StaticEvent<const std::string&, int> QuestActions::OnGlobalQuestActionBegin,
    QuestActions::OnGlobalQuestActionEnd;

void QuestActions::Describe(TypeBuilder<QuestActions>& type) {
    type.Base<TutorialBase>()
        .Field("LevelFixed", &QuestActions::LevelFixed)
        .Field("OwnerQuest", &QuestActions::OwnerQuest)
        .Field("logic", &QuestActions::logic)
        .Field("easyModeAllowed", &QuestActions::easyModeAllowed)
        .Field("WindowStatus", &QuestActions::WindowStatus)
        .Field("Skip", &QuestActions::Skip)
        .Field("easyMode", &QuestActions::easyMode);
}

void QuestActions::QuestRewardReciever::Describe(TypeBuilder<QuestRewardReciever>& type) {
    type.Base<TutorialAction>().Field("CollectMode", &QuestRewardReciever::CollectMode);
}

void QuestActions::OnFilled() {
    TutorialBase::OnFilled();
    // Nulls go first, so a list that held only nulls also falls back to the search. The other
    // methods dereference the entries without a check.
    std::erase_if(logic, [](const Ref<QuestLogic>& each) { return !each; });
    if (logic.empty()) logic = GetObject().FindAllBelow<QuestLogic>(Search::All);
}

void QuestActions::OnBegin() {
    // Raised before the base class begins, so listeners hear of the act ahead of whatever its
    // stages do.
    OnGlobalQuestActionBegin.Raise(QuestName(), Index());
    TutorialBase::OnBegin();
}

void QuestActions::OnStop() {
    OnGlobalQuestActionEnd.Raise(QuestName(), Index());
    FloatingGUI::ClearVisible(this);
    TutorialBase::OnStop();
}

std::string QuestActions::QuestName() const { return OwnerQuest ? OwnerQuest->Name() : std::string(); }

// Compares by identity, so the first act of a running quest gives 0. The result is -1 while
// `Orders` is null or if the order doesn't list this act.
int QuestActions::Index() const {
    if (!Orders) return -1;
    const auto found = std::ranges::find(Orders->Acts, this, &Ref<QuestActions>::Get);
    return found != Orders->Acts.end() ? static_cast<int>(found - Orders->Acts.begin()) : -1;
}

std::string QuestActions::ToString() const {
    return fmt::format("{} STG[{}]", QuestName(), Orders ? std::to_string(Index()) : "?");
}

// The third act of quest 12 gives "12_2". Without a quest and a running order the prefix is
// "-1_-1", which such acts share.
std::optional<std::string> QuestActions::InstancePrefix() const {
    return fmt::format("{}_{}", OwnerQuest ? OwnerQuest->ID() : -1, Index());
}

// Judges only the front root, and only while clicks are restricted. Weakness counts in opposite
// ways: an act is a cutscene if it is weak and has no objectives, any other root if it is not
// weak.
bool QuestActions::IsCutsceneActive() {
    if (Active().empty() || !GameCamera::IsRestricted(Restrictions::Clicks)) return false;
    const Ref<TutorialBase>& first = Active().front();
    const Ref<QuestActions> act = Cast<QuestActions>(first);
    return act ? !act->IsConditionalStage() && act->IsWeak() : !first->IsWeak();
}

// Objectives and the reward -------------------------------------------------------------------------------------------

std::vector<QuestActions::Objective> QuestActions::GetObjectives() const {
    std::vector<Objective> objectives;
    objectives.reserve(logic.size());
    for (const Ref<QuestLogic>& each : logic) {
        // An objective without info is left out, so positions in the result need not match those
        // in `logic`.
        if (std::optional<Objective> info = each->GetFinalObjectivesInfo()) objectives.push_back(*std::move(info));
    }
    return objectives;
}

// An act without objective snapshots counts as complete, since all_of is true for an empty list.
bool QuestActions::IsComplete() const { return std::ranges::all_of(GetObjectives(), &Objective::IsComplete); }

ItemList QuestActions::GetReward() const {
    ItemList reward = OwnerQuest ? OwnerQuest->RewardItems() : ItemList();
    for (const Ref<QuestLogic>& each : logic) AddItemsToListWithoutDuplicates(each->GetBonusReward(), reward);
    return reward;
}

void QuestActions::Show() {
    // A current stage that is itself an objective wins. Otherwise the first objective that is
    // playing and unmet is shown, and no other.
    if (const Ref<QuestLogic> current = Cast<QuestLogic>(Stage())) return current->Show();
    for (const Ref<QuestLogic>& each : logic) {
        if (each->IsPlaying() && !each->IsComplete()) return each->Show();
    }
    Log::Warning("No targets or logic. Can't say what to show");
}

void QuestActions::Abandon() {
    // The flag must be set before the order stops, because Stop raises the events whose listeners
    // read it. The local reference keeps hold of the order even if a listener clears `Orders`.
    if (const Ref<QuestActionsOrder> order = Orders) {
        order->IsComplete = true;
        order->Stop();
    }
    Stop();
}

Ref<Sprite> QuestActions::Objective::Icon() const {
    const Ref<QuestActions> act = Owner ? Owner->OwnerActions() : nullptr;
    return !icon && act && act->OwnerQuest ? act->OwnerQuest->Icon() : icon;
}

bool QuestActions::Objective::IsSkipped() const { return Owner && Owner->IsSkipped; }

bool QuestActions::Objective::CanSkip() const { return Owner && Owner->CanSkip(); }

void QuestActions::Objective::Skip() const {
    if (CanSkip()) Owner->Skip();
}

void QuestActions::Objective::Show() const {
    if (Owner) Owner->Show();
}

// With 5 of 10 done, a price of 25 gives 0.5 * 25 = 12.5, rounded up to 13. A met or skipped
// objective has nothing remaining and costs 1, as does one whose MaxProgress is 0, which is tested
// to avoid the division.
int QuestActions::Objective::ScalePrice(int price) const {
    const double remaining = MaxProgress > 0 ? std::clamp((MaxProgress - Progress()) / MaxProgress, 0.0, 1.0) : 0;
    return std::max(static_cast<int>(std::ceil(static_cast<float>(remaining) * static_cast<float>(price))), 1);
}

// Easy mode -----------------------------------------------------------------------------------------------------------

void QuestActions::SetEasyModeAllowed(bool isAllowed) {
    // Forbidding easy mode also switches it off. Allowing it again doesn't switch it back on.
    easyModeAllowed = isAllowed;
    easyMode = easyMode && isAllowed;
}

// Finds the first reward stage and remembers it in `rewardStage`. With objectives, the stages A,
// reward, B become A, B, reward; without objectives the reward stage is removed and destroyed.
bool QuestActions::AutoCollectRefresh() {
    if (!easyMode) return false;
    const auto found = std::ranges::find_if(
        Stages, [](const Ref<TutorialStage>& stage) { return static_cast<bool>(Cast<QuestRewardReciever>(stage)); });
    rewardStage = found != Stages.end() ? Cast<QuestRewardReciever>(*found) : nullptr;
    // `rewardStage` is tested first because `found + 1` is valid only if a stage was found. A
    // stage that is already last stays put, so repeated calls change nothing.
    if (!rewardStage || (IsConditionalStage() && found + 1 == Stages.end())) return false;
    Stages.erase(found);
    if (IsConditionalStage()) {
        Stages.emplace_back(rewardStage.Get());
    } else {
        rewardStage->Destroy();
    }
    return true;
}

// Looks the stage up on first use, which can reorder or remove stages as a side effect. Outside
// easy mode the refresh returns before it searches, so an unset reference stays null.
Ref<QuestActions::QuestRewardReciever> QuestActions::putRewardRef() {
    if (!rewardStage) AutoCollectRefresh();
    return rewardStage;
}

QuestActions::AutoCollectMode QuestActions::AutoCollect() {
    return putRewardRef() ? rewardStage->CollectMode : AutoCollectMode::Manual;
}

void QuestActions::SetAutoCollect(AutoCollectMode mode) {
    if (putRewardRef()) rewardStage->CollectMode = mode;
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> QuestActions::Serialize() const {
    if (logic.empty()) return nullptr;
    auto saved = MakeShared<JsonObject>();
    saved->Set("d", JSONHelper::Serialize(logic));
    saved->Set("h", GetSaveHash());
    saved->Set("l", LevelFixed);
    return saved;
}

void QuestActions::Deserialize(const Shared<JsonObject>& saved) {
    // The level is read before the record is checked, so it is kept even if the objectives'
    // records are rejected. The default is computed on each call, so there must be a current
    // player.
    LevelFixed = JSONHelper::Get(saved, "l", Player::Current()->Level());
    const auto records = JSONHelper::FindList(saved, "d");
    // The hash is the number of stages plus 100 per objective. With 2 objectives, 3 stages give
    // 203 and 5 give 205; both divide to 2 and match, while 303 doesn't. This holds for fewer than
    // 100 stages.
    if (!records || !CompareHash(JSONHelper::Get(saved, "h", 0), GetSaveHash())) return;
    for (size_t i = 0; i < logic.size(); ++i) {
        logic[i]->Deserialize(i < records->size() ? JSONHelper::GetRecord((*records)[i]) : nullptr);
    }
}

}  // namespace Tolvar::SDK
