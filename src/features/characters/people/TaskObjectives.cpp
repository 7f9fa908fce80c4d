/*
 * Tracks quest objectives that count completed tasks, serve a queue of visitors or wait for
 * achievements. Each one subscribes in OnQuestBegin until its end, and its handlers update the
 * progress and report it or complete the objective. Those that save progress also compare it with
 * the goal in OnObjectiveStart, because a loaded value may already meet it. The two task
 * objectives share ShowOpenTask, which leads the player to somebody with an open task.
 */
#include "characters/people/TaskObjectives.h"

#include <algorithm>

#include "characters/people/EntityCitizen.h"
#include "core/data/JSONHelper.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/ExShow.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/toasts/SoaringText.h"
#include "items/inventory/PlayerItems.h"
#include "items/tasks/TaskDatabase.h"
#include "items/tasks/Tasks.h"
#include "progression/achievements/AchievementManager.h"

namespace Tolvar::SDK {

namespace {

/// Moves the view to the nearest of `users` that has an open task. If none has one, moves it to `fallback`. Without a
/// fallback, shows the nearest user and a message that nobody needs anything.
void ShowOpenTask(const ExShow::Owner& owner, const std::vector<Ref<EntityBase>>& users,
                  const Ref<EntityData>& fallback = {}) {
    const auto isOpen = [](const Shared<QuestInfo>& task) { return task && !task->IsComplete(); };
    std::vector<Ref<IObjectGetter>> present, offering;
    for (const Ref<EntityBase>& user : users) {
        // Characters that are indoors have no view, and a train is loaded at its crates.
        if (!user || !user->ViewObject()) continue;
        if (const auto place = user->GetData<ComponentMapObjectData>(); place && !place->IsClickable()) continue;
        // `present` collects all users that can be shown, and `offering` the part of them with an
        // open task. The first serves only as a last resort below.
        present.emplace_back(user.Get());
        const auto* const giver = dynamic_cast<const ITaskUser*>(user.Get());
        if (giver != nullptr && std::ranges::any_of(giver->GetTasks(), isOpen)) offering.emplace_back(user.Get());
    }
    if (!offering.empty()) return ExShow::ShowObject(owner, offering);
    if (fallback) return ExShow::ShowObject(owner, *fallback);
    // With nobody in view, ShowWayHome gets the first try, and the message appears only if it
    // returns false.
    if (present.empty() && ExShow::ShowWayHome(owner)) return;
    ExShow::ShowObject(owner, present);
    SoaringText::Show(Language::Get("QuestNoTasks"), 2.5f);
}

}  // namespace

// QuestLogicCompleteTasks ---------------------------------------------------------------------------------------------

void QuestLogicCompleteTasks::Describe(TypeBuilder<QuestLogicCompleteTasks>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Quests/NPC_CompleteTasks")
        .Field("Target", &QuestLogicCompleteTasks::Target)
        .Field("Count", &QuestLogicCompleteTasks::Count)
        .Field("IgnoreTimeouts", &QuestLogicCompleteTasks::IgnoreTimeouts)
        .Field("ShowEntity", &QuestLogicCompleteTasks::shownEntity);
}

void QuestLogicCompleteTasks::OnQuestBegin() {
    // This holds for a loaded Progress that reached the goal and for a Count of 0. Returning here
    // avoids subscribing for an objective that is already done.
    if (Progress >= Count) return Complete();
    ListenUntilEnd(Tasks::OnGlobalQuestComplete, [this](Tasks&, QuestInfo& task) {
        // With Count 3 and Progress 2, the next matching task raises Progress to 3 and reports
        // true. Before that, each one reports false.
        if (IsOfTarget(task)) ReportProgress(++Progress >= Count);
    });
    if (IgnoreTimeouts) {
        ListenUntilEnd(EntityNPC::OnGlobalQuestComplete, [this](const EntityNPC::QuestEnd& end) { HandOutNext(end); });
    }
    // The requests of a train aren't announced in any other way.
    ListenUntilEnd(QuestInfo::OnStateChange, [this](QuestInfo& task) {
        if (IsOfTarget(task)) RefreshReadySoon();
    });
    ListenUntilEnd(EntityNPC::OnGlobalQuestChanged, [this] { RefreshReady(); });
    // Whether a task is ready depends on the items the player owns, so every inventory change
    // needs a new look.
    ListenUntilEnd(PlayerItems::OnGlobalItemsUpdate, [this] { RefreshReady(); });
    RefreshReady();
}

void QuestLogicCompleteTasks::OnObjectiveStart() {
    if (Progress >= Count) Complete();
}

std::vector<Ref<EntityBase>> QuestLogicCompleteTasks::TaskUsers() const {
    return PlayerEntities::Current()->FindAll([this](const EntityBase& entity) {
        const auto* const user = dynamic_cast<const ITaskUser*>(&entity);
        // Target must be tested first. If it were unset, it would equal the null that
        // EntityNPC::GetTaskGenerator returns, and characters without a generator would match.
        return user != nullptr && Target && user->GetTaskGenerator() == Target;
    });
}

void QuestLogicCompleteTasks::RefreshReady() {
    // Null entries and tasks that are already complete don't count. One ready task of one user is
    // enough to mark the objective as ready.
    const auto isReady = [](const Shared<QuestInfo>& task) { return task && !task->IsComplete() && task->Ready(); };
    SetProgressReady(std::ranges::any_of(TaskUsers(), [&](const Ref<EntityBase>& entity) {
        // The cast to a reference can't throw, because TaskUsers returns only entities that are an
        // ITaskUser.
        return std::ranges::any_of(dynamic_cast<const ITaskUser&>(*entity).GetTasks(), isReady);
    }));
}

void QuestLogicCompleteTasks::RefreshReadySoon() {
    Delay::Call(Action(this, [this] {
        // The objective may have completed while the call was waiting.
        if (!IsComplete()) RefreshReady();
    }));
}

void QuestLogicCompleteTasks::HandOutNext(const EntityNPC::QuestEnd& end) const {
    // Rejected quests and those of other generators don't lead to a new one. The quest list of a
    // destroyed character is never looked at.
    if (!end.isCompleted || !IsOfTarget(end.quest) || end.npc.IsDestroyed()) return;
    // No more tasks are handed out once the count is reached, and a character that already has
    // another quest keeps it.
    if (Progress < Count && !end.npc.Quest()) end.npc.GiveQuest(nullptr);
}

std::optional<QuestLogic::Info> QuestLogicCompleteTasks::GetObjectivesInfo() {
    // An unset Target gives an empty name here and no icon below.
    const std::string name = Target ? ExLocalization::CapitalLocalize(Target->Name()) : "";
    return Info{.Owner = this,
                .Text = Language::Get("QuestCompleteTasks", {name}),
                .progress = static_cast<double>(Progress),
                .MaxProgress = static_cast<double>(Count),
                .icon = Target ? Target->Icon() : nullptr};
}

void QuestLogicCompleteTasks::Show() { ShowOpenTask(&Root()->AsComponent(), TaskUsers(), shownEntity); }

Shared<JsonObject> QuestLogicCompleteTasks::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    saved->Set("p", Progress);
    return saved;
}

void QuestLogicCompleteTasks::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    // A save without this key starts the count at 0.
    Progress = JSONHelper::Get(saved, "p", 0);
}

// QuestFeedMobsQueue --------------------------------------------------------------------------------------------------

void QuestFeedMobsQueue::Describe(TypeBuilder<QuestFeedMobsQueue>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Quests/CompleteTasksQueue")
        .Field("MobQueue", &QuestFeedMobsQueue::MobQueue)
        .Field("Position", &QuestFeedMobsQueue::Position);
}

void QuestFeedMobsQueue::OnQuestBegin() {
    if (IsMet()) return Complete();
    ListenUntilEnd(EntityNPC::OnGlobalQuestComplete, [this](const EntityNPC::QuestEnd& end) {
        // NoteServed uses Progress as an index into the queue, so it must not run once the queue
        // is done.
        if (end.isCompleted && !IsMet()) NoteServed();
    });
}

void QuestFeedMobsQueue::OnObjectiveStart() {
    // This return also protects the index below, since Progress may equal the size of the queue
    // or, after a load, exceed it.
    if (IsMet()) return Complete();
    if (!FindVisitor(Progress)) CallVisitor();  // A visitor that is saved is already there after a load.
}

Ref<EntityBase> QuestFeedMobsQueue::FindVisitor(size_t index) const {
    // The index must be less than the size of the queue. The lookup goes by entity data, so the
    // objective needs no reference to the visitor it created and can find it again after a load.
    // An empty entry gives null.
    return MobQueue[index] ? PlayerEntities::Current()->GetEntity(*MobQueue[index]) : nullptr;
}

void QuestFeedMobsQueue::CallVisitor() const {
    // Progress must be less than the size of the queue, so callers test IsMet first.
    const Ref<EntityBase> visitor = EntityBase::Create(MobQueue[Progress], Position);
    auto* const citizen = dynamic_cast<EntityCitizen*>(visitor.Get());
    if (citizen == nullptr) return;
    citizen->ViewObjectCreate();
    citizen->StateChange(EntityState::QUEST);  // Its bubble shows only in this state, which also makes it take a quest.
    // By itself, it takes none while too many others have one.
    if (!citizen->Quest()) citizen->GiveQuest(Tasks::Current()->AddQuest(citizen->MainGenerator()));
}

void QuestFeedMobsQueue::NoteServed() {
    // The visitor must be looked up before Progress moves on. In a queue of 3, the first
    // completion destroys visitor 0, sets Progress to 1, calls visitor 1 and reports false. The
    // third sets Progress to 3, calls nobody and reports true.
    if (const Ref<EntityBase> served = FindVisitor(Progress)) served->Destroy();
    ++Progress;
    if (!IsMet()) CallVisitor();
    ReportProgress(IsMet());
}

std::optional<QuestLogic::Info> QuestFeedMobsQueue::GetObjectivesInfo() {
    constexpr int IconGeneratorId = 2;
    const Ref<TaskData> generator = TaskDatabase::GetGenerator(IconGeneratorId);
    return Info{.Owner = this,
                .Text = Language::Get("QuestCompleteTasks", {"TaskData2"}),
                .progress = static_cast<double>(Progress),
                .MaxProgress = static_cast<double>(MobQueue.size()),
                .icon = generator ? generator->Icon() : nullptr};
}

void QuestFeedMobsQueue::Show() {
    std::vector<Ref<EntityBase>> visitors;
    // Visitors who haven't come yet or have left are null here, and ShowOpenTask skips them.
    for (size_t i = 0; i < MobQueue.size(); ++i) visitors.push_back(FindVisitor(i));
    ShowOpenTask(&Root()->AsComponent(), visitors);
}

Shared<JsonObject> QuestFeedMobsQueue::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    saved->Set("p", static_cast<int>(Progress));
    return saved;
}

void QuestFeedMobsQueue::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    // A negative number would turn into a huge size_t and make IsMet true, so it is raised to 0. A
    // number beyond the end of the queue is kept and counts as met.
    Progress = static_cast<size_t>(std::max(JSONHelper::Get(saved, "p", 0), 0));
}

// Achievements --------------------------------------------------------------------------------------------------------

void QuestLogicAchievementCollect::Describe(TypeBuilder<QuestLogicAchievementCollect>& type) {
    type.Base<QuestLogic>().Constant("Name", "Quests/AchievementCollect");
}

void QuestLogicAchievementCollect::OnQuestBegin() {
    ListenUntilEnd(AchievementManager::OnRewardReceived, [this] {
        // The flag is saved, so a claim isn't lost if the quest is loaded again. OnObjectiveStart
        // then completes the objective from it. Claims made before the quest begins aren't
        // noticed.
        IsTaken = true;
        Complete();
    });
}

void QuestLogicAchievementCollect::OnObjectiveStart() {
    if (IsTaken) Complete();
}

Shared<JsonObject> QuestLogicAchievementCollect::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    saved->Set("d", IsTaken);
    return saved;
}

void QuestLogicAchievementCollect::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    IsTaken = JSONHelper::Get(saved, "d", false);
}

void QuestLogicDoAchievement::Describe(TypeBuilder<QuestLogicDoAchievement>& type) {
    type.Base<QuestLogic>().Constant("Name", "Conditions/AchievementReady");
}

bool QuestLogicDoAchievement::IsMet() {
    // Achievements completed before the quest began count too, so the objective can be met at its
    // first check.
    return std::ranges::any_of(AchievementManager::Current()->Achievements(),
                               [](const Shared<Achievement>& achievement) { return achievement->IsCompleted(); });
}

void QuestLogicDoAchievement::OnQuestBegin() {
    QuestLogic::OnQuestBegin();
    ListenUntilEnd(AchievementManager::OnStepsChanged, [this] { Check(); });
    // Claiming the last reward completes an achievement without changing its steps.
    ListenUntilEnd(AchievementManager::OnCompleted, [this] { Check(); });
    // An achievement that is already completed may raise no further event, so the state is checked
    // once directly.
    Check();
}

void QuestLogicDoAchievement::Check() {
    if (IsMet()) Complete();
}

std::optional<QuestLogic::Info> QuestLogicDoAchievement::GetObjectivesInfo() {
    // This class saves no progress of its own. The value is read from the achievements each time
    // and is either 0 or 1.
    return Info{.Owner = this, .Text = Language::Get("QuestDoAchievement"), .progress = IsMet() ? 1.0 : 0.0};
}

}  // namespace Tolvar::SDK
