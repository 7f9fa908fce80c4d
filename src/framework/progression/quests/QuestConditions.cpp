/*
 * Answers questions about the state of quests in four forms: unlock conditions, observable
 * conditions, stages that wait, and graph checks. The first two share ObserveQuests, whose
 * handlers ignore what the event was about and ask the quest manager again. The waiting stages
 * attach their own listeners, and a graph check is answered on demand. Unlock conditions ask the
 * quests of their owner and cope with a missing manager; the other forms dereference the current
 * manager, so it must exist by the time they run.
 */
#include "progression/quests/QuestConditions.h"

#include "core/runtime/Messages.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestManager.h"

namespace Tolvar::SDK {

namespace {

/// Calls `handler` whenever a quest begins, reaches an act or completes.
template<class F>
void ObserveQuests(Subscriptions& subscriptions, const Tracked* owner, F handler) {
    // Clearing first means that a repeated call replaces the earlier subscriptions instead of
    // doubling them.
    subscriptions.Clear();
    subscriptions.Add(QuestManager::OnQuestBegin, owner, handler);
    // Raised by acts of any quest, so a handler has to check its own. The order has already made
    // the act current by then, so the new act counts as reached.
    subscriptions.Add(QuestActions::OnGlobalQuestActionBegin, owner, handler);
    subscriptions.Add(QuestManager::OnQuestComplete, owner, handler);
}

// A condition without an owner falls back to the current manager. Callers must expect null.
Ref<QuestManager> QuestsOfOwner(const Ref<Player>& owner) {
    return owner ? QuestHelpers::Quests(owner) : QuestManager::Current();
}

// An empty tag selects the default key. An unknown quest leaves the title in the message empty.
void ShowQuestLockMessage(const Ref<QuestData>& quest, const std::string& tag, const std::string& defaultTag) {
    Messages::Show(Language::Get(tag.empty() ? defaultTag : tag, {quest ? quest->Title.Text() : std::string()}));
}

std::string QuestAutoname(const Ref<QuestData>& quest) { return quest ? ": " + quest->Name() : std::string(); }

}  // namespace

// Unlock conditions ---------------------------------------------------------------------------------------------------

void UnlockConditionQuests::Describe(TypeBuilder<UnlockConditionQuests>& type) {
    type.Base<UnlockConditionLevel>()
        .Field("QuestsStarted", &UnlockConditionQuests::QuestsStarted)
        .Field("QuestsComplete", &UnlockConditionQuests::QuestsComplete)
        .Field("defaultBeginTag", &UnlockConditionQuests::defaultBeginTag)
        .Field("defaultCompleteTag", &UnlockConditionQuests::defaultCompleteTag);
}

bool UnlockConditionQuests::Init(Ref<Tracked> newOwner) {
    subscriptions.Clear();
    // The base Init runs whether or not the quests are met, but its result is returned only if
    // they are. In that case no quest events are observed.
    const bool hasLevel = UnlockConditionLevel::Init(newOwner);
    if (CheckQuests(false)) return hasLevel;
    Lock();
    ObserveQuests(subscriptions, this, [this] {
        if (!CheckQuests(false)) return;
        // Dropped before TryUnlock, so that quest events caused by the unlocking don't run this
        // handler again.
        subscriptions.Clear();
        TryUnlock();
    });
    return false;
}

void UnlockConditionQuests::Unsubscribe() {
    subscriptions.Clear();
    UnlockConditionLevel::Unsubscribe();
}

bool UnlockConditionQuests::IsUnlocked(bool showLockMessage, const std::string& completeTag,
                                       const std::string& beginTag) {
    // Once unlocked, the condition is not checked again and shows no message.
    return IsUnlocked() || CheckUnlocked(showLockMessage, completeTag, beginTag);
}

bool UnlockConditionQuests::CheckUnlocked(bool showLockMessage, const std::string& completeTag,
                                          const std::string& beginTag) {
    // The level is checked first. If it fails, the quests are not looked at, so their message
    // doesn't appear on top of the level's.
    return UnlockConditionLevel::CheckUnlocked(showLockMessage) && CheckQuests(showLockMessage, completeTag, beginTag);
}

// Stops at the first quest that fails, so at most one message is shown. With QuestsComplete {3,
// 5}, where 3 is complete and 5 isn't, the message names 5 and QuestsStarted is not examined.
// Empty lists pass, even without a manager.
bool UnlockConditionQuests::CheckQuests(bool showLockMessage, const std::string& completeTag,
                                        const std::string& beginTag) const {
    const Ref<QuestManager> quests = QuestsOfOwner(Owner());
    const auto all = [&](const std::vector<int>& ids, auto test, const std::string& tag, const std::string& otherwise) {
        for (const int id : ids) {
            const Ref<QuestData> quest = QuestDatabase::GetQuest(id);
            // Without a manager the first listed quest fails, which keeps the condition locked.
            if (quests && std::invoke(test, *quests, quest)) continue;
            if (showLockMessage) ShowQuestLockMessage(quest, tag, otherwise);
            return false;
        }
        return true;
    };
    return all(QuestsComplete, &QuestManager::IsComplete, completeTag, defaultCompleteTag) &&
           all(QuestsStarted, &QuestManager::IsPlayingOrComplete, beginTag, defaultBeginTag);
}

void UnlockConditionQuestStage::Describe(TypeBuilder<UnlockConditionQuestStage>& type) {
    type.Base<UnlockConditionPlayer>()
        .Field("questID", &UnlockConditionQuestStage::questID)
        .Field("stageIndex", &UnlockConditionQuestStage::stageIndex)
        .Field("defaultTag", &UnlockConditionQuestStage::defaultTag);
}

bool UnlockConditionQuestStage::Init(Ref<Tracked> newOwner) {
    subscriptions.Clear();
    UnlockConditionPlayer::Init(newOwner);
    Lock();
    if (IsUnlocked()) return true;
    ObserveQuests(subscriptions, this, [this] {
        // Any quest's event arrives here, so most calls may change nothing. No message is shown,
        // since the player didn't ask for the unlock.
        if (!CheckUnlocked(false)) return;
        subscriptions.Clear();
        TryUnlock();
    });
    return false;
}

void UnlockConditionQuestStage::Unsubscribe() {
    subscriptions.Clear();
    UnlockConditionPlayer::Unsubscribe();
}

bool UnlockConditionQuestStage::IsUnlocked(bool showLockMessage, const std::string& beginTag) {
    return IsUnlocked() || CheckUnlocked(showLockMessage, beginTag);
}

bool UnlockConditionQuestStage::CheckUnlocked(bool showLockMessage, const std::string& beginTag) const {
    const Ref<QuestManager> quests = QuestsOfOwner(Owner());
    const Ref<QuestData> quest = QuestDatabase::GetQuest(questID);
    // Acts count from 0, so the default index of 1 asks for the second act.
    if (quests && quests->HasReached(quest, stageIndex)) return true;
    if (showLockMessage) ShowQuestLockMessage(quest, beginTag, defaultTag);
    return false;
}

// Observable conditions -----------------------------------------------------------------------------------------------

void ConditionQuest::OnLoaded(Player&) {
    const auto update = [this] { SetTrue(Evaluate(*QuestManager::Current(), QuestDatabase::GetQuest(QuestId))); };
    ObserveQuests(subscriptions, this, update);
    // Evaluated once right away, because a quest that is already past the point in question may
    // raise no further event.
    update();
}

void ConditionQuest::OnDeInit() {
    subscriptions.Clear();
    ConditionPlayer::OnDeInit();
}

void ConditionQuestBegin::Describe(TypeBuilder<ConditionQuestBegin>& type) {
    type.Base<ConditionQuest>().Field("QuestId", &ConditionQuestBegin::QuestId);
}

bool ConditionQuestBegin::Evaluate(const QuestManager& quests, const Ref<QuestData>& quest) const {
    // IsTrue() comes first and acts as a latch: once true, the condition stays true without asking
    // the manager. ConditionQuestComplete and ConditionQuestStage do the same.
    return IsTrue() || quests.IsPlayingOrComplete(quest);
}

void ConditionQuestComplete::Describe(TypeBuilder<ConditionQuestComplete>& type) {
    type.Base<ConditionQuest>().Field("QuestId", &ConditionQuestComplete::QuestId);
}

bool ConditionQuestComplete::Evaluate(const QuestManager& quests, const Ref<QuestData>& quest) const {
    return IsTrue() || quests.IsComplete(quest);
}

void ConditionQuestPlaying::Describe(TypeBuilder<ConditionQuestPlaying>& type) {
    type.Base<ConditionQuest>().Field("QuestId", &ConditionQuestPlaying::QuestId);
}

bool ConditionQuestPlaying::Evaluate(const QuestManager& quests, const Ref<QuestData>& quest) const {
    // There is no latch here, since the condition has to turn false again when the quest ends. A
    // quest that counts as both playing and complete gives false.
    return quests.IsPlaying(quest) && !quests.IsComplete(quest);
}

void ConditionQuestStage::Describe(TypeBuilder<ConditionQuestStage>& type) {
    // The data key is spelled "QuestID" here but "QuestId" in the other quest conditions. Changing
    // either spelling would disconnect data that uses it.
    type.Base<ConditionQuest>()
        .Field("QuestID", &ConditionQuestStage::QuestId)
        .Field("StageIndex", &ConditionQuestStage::StageIndex);
}

bool ConditionQuestStage::Evaluate(const QuestManager& quests, const Ref<QuestData>& quest) const {
    return IsTrue() || quests.HasReached(quest, StageIndex);
}

// Stages --------------------------------------------------------------------------------------------------------------

void TutorialConditionQuestComplete::Describe(TypeBuilder<TutorialConditionQuestComplete>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/OnQuestComplete")
        .Field("Quest", &TutorialConditionQuestComplete::Quest)
        .Field("stageIndex", &TutorialConditionQuestComplete::stageIndex)
        .Field("ExecuteIfAlreadyComplete", &TutorialConditionQuestComplete::ExecuteIfAlreadyComplete)
        .Field("ExecuteAfterComplete", &TutorialConditionQuestComplete::ExecuteAfterComplete);
}

std::string TutorialConditionQuestComplete::Autoname() const { return QuestAutoname(Quest); }

// An index of 2 asks whether the third act was reached. Zero and negative indices ask for
// completion instead, so act 0 can't be awaited by index.
bool TutorialConditionQuestComplete::IsMet() const {
    const QuestManager& quests = *QuestManager::Current();
    return stageIndex > 0 ? quests.HasReached(Quest, stageIndex) : quests.IsComplete(Quest);
}

void TutorialConditionQuestComplete::Begin() {
    // Without a quest there is nothing to wait for, so the stage completes at once.
    if (!Quest || (ExecuteIfAlreadyComplete && IsMet())) return Complete();
    if (stageIndex > 0 && !IsMet()) {
        Listen(QuestActions::OnGlobalQuestActionBegin, [this] {
            // The event comes from acts of every quest, hence the test that this one is playing
            // and far enough.
            if (QuestManager::Current()->IsPlaying(Quest) && IsMet()) Complete();
        });
    }
    if (!ExecuteAfterComplete) return;
    // Also applies when an act is awaited: a quest that completes before reaching `stageIndex`,
    // for example because it was abandoned, can still end the wait.
    Listen(QuestManager::OnQuestComplete, [this] {
        if (QuestManager::Current()->IsComplete(Quest)) Complete();
    });
}

void TutorialConditionQuestStarted::Describe(TypeBuilder<TutorialConditionQuestStarted>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/OnQuestStarted")
        .Field("Quest", &TutorialConditionQuestStarted::Quest);
}

std::string TutorialConditionQuestStarted::Autoname() const { return QuestAutoname(Quest); }

void TutorialConditionQuestStarted::Begin() {
    // Without a quest the test is true, so the stage doesn't wait for a particular one. A quest
    // that has already completed passes as well as a running one.
    CompleteWhen(QuestManager::OnQuestBegin,
                 [this] { return !Quest || QuestManager::Current()->IsPlayingOrComplete(Quest); });
}

// Graphs --------------------------------------------------------------------------------------------------------------

void CheckQuestData::Describe(TypeBuilder<CheckQuestData>& type) {
    type.Base<ConditionTask>()
        .Field("QuestID", &CheckQuestData::QuestID)
        .Field("CheckType", &CheckQuestData::CheckType);
}

bool CheckQuestData::OnCheck() {
    const QuestManager& quests = *QuestManager::Current();
    // Both parameters are read at each check, so a graph may change them between checks.
    const Ref<QuestData> quest = QuestDatabase::GetQuest(QuestID.Get());
    switch (CheckType.Get()) {
        case CheckQuestType::IsComplete:
            return quests.IsComplete(quest);
        case CheckQuestType::IsPlaying:
            return quests.IsPlaying(quest);
        case CheckQuestType::IsPlayingOrComplete:
            return quests.IsPlayingOrComplete(quest);
        case CheckQuestType::IsIgnoredInCommonCount:
            return quests.IsIgnoredInCommonCount(quest);
    }
    // Reached only if the parameter holds a value outside the enumeration. A new enumerator needs
    // its own case, or it ends up here as false.
    return false;
}

}  // namespace Tolvar::SDK
