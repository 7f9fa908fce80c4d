/*
 * Owns the player's achievements: creates them, saves and restores them, passes on their events
 * and reports progress to the game services. On a load, Deserialize rebuilds the saved
 * achievements, and Init, which runs on Player::OnAfterLoaded, adds those the save lacks and
 * starts them all. From then on the handlers set up in OnActivated repeat the events of single
 * achievements as static events of the manager, which the indicators listen to. Only the manager
 * of the current player does this.
 */
#include "progression/achievements/AchievementManager.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "player/profile/Player.h"
#include "progression/achievements/GameServices.h"

namespace Tolvar::SDK {

namespace {

constexpr double FullPercent = 100;

// This is the shape that Deserialize expects of each list element. ConvertLegacy uses it too, so
// old and new saves go through the same loop.
Shared<JsonObject> SavedEntry(int id, const Shared<JsonObject>& data) {
    auto entry = MakeShared<JsonObject>();
    entry->Set("id", id);
    entry->Set("data", data);
    return entry;
}

bool IsReportable(const Achievement& achievement) {
    return achievement.SocialID().Count() > 0 && GameServices::IsSignedIn();
}

}  // namespace

constinit StaticEvent<Achievement&> AchievementManager::OnStepsChanged, AchievementManager::OnUnlocked,
    AchievementManager::OnCompleted, AchievementManager::OnRewardReady, AchievementManager::OnRewardReceived;
constinit StaticEvent<> AchievementManager::OnRefresh;

void AchievementManager::Describe(TypeBuilder<AchievementManager>& type) {
    type.Name("Tolvar.SDK.Achievements.AchievementManager")
        .Base<PlayerStored<AchievementManager>>()
        .Field("appearLevel", &AchievementManager::appearLevel)
        .Field("autoCollectReward", &AchievementManager::autoCollectReward)
        .Field("achievementIds", &AchievementManager::achievementIds);
}

void AchievementManager::OnActivated() {
    // A second activation would otherwise leave two sets of handlers, and each event would be
    // passed on twice.
    subscriptions.Clear();
    // The events are static, so the manager of a visited player would repeat them and count the visitor's actions.
    if (!GetPlayer()->IsCurrent()) return;
    subscriptions.Add<&AchievementManager::Init>(Player::OnAfterLoaded, this);
    subscriptions.Add(Achievement::OnStepsChanged, this, [](Achievement& changed) {
        OnStepsChanged.Raise(changed);
        ReportProgress(changed);
    });
    subscriptions.Add(Achievement::OnRewardReady, this, [this](Achievement& ready) {
        // The level is noted before the event, because a listener that takes the reward may also
        // move the achievement on. If it was at level 1 and is now at level 2, the comparison
        // below fails and the reward of level 2 isn't taken by mistake.
        const int levelIndex = ready.LevelIndex();
        OnRewardReady.Raise(ready);
        // A listener may have taken the reward already.
        if (autoCollectReward && ready.LevelIndex() == levelIndex && !ready.IsRewarded()) ready.GetReward();
    });
    subscriptions.Add(Achievement::OnRewardReceived, this, [](Achievement& paid) { OnRewardReceived.Raise(paid); });
    subscriptions.Add(Achievement::OnUnlocked, this, [](Achievement& passed) { OnUnlocked.Raise(passed); });
    subscriptions.Add(Achievement::OnNextLevel, this, [] { OnRefresh.Raise(); });
    subscriptions.Add(Achievement::OnCompleted, this, [](Achievement& done) { OnCompleted.Raise(done); });
}

// The observers must not count what happens while the next profile is read.
void AchievementManager::Unload() {
    // The achievements stay in the list, and a later Init can start them again.
    for (const Shared<Achievement>& achievement : achievements) achievement->Deinit();
}

void AchievementManager::OnDestroy() {
    PlayerStored::OnDestroy();
    OnDeactivated();
    Clear();
}

void AchievementManager::Init() {
    for (const int id : achievementIds) {
        // CanAdd also refuses an id whose achievement exists already, as is normal after a load or
        // when the list repeats an id. Only an id without a record is logged.
        if (CanAdd(id)) {
            achievements.push_back(MakeShared<Achievement>(id));
        } else if (!GetAchievement(id)) {
            Log::Error("The achievement {} has no record", id);
        }
    }
    // The loop runs over a copy, since rewards and events raised inside it can reach code that
    // changes the list. The copied pointers also keep each achievement alive until its turn is
    // over.
    for (const Shared<Achievement>& achievement : std::vector(achievements)) {
        // The search runs backwards, so a repeated id is ordered by its last position. With the
        // ids 5, 8, 5, achievement 5 gets 3 - 1 = 2 and achievement 8 gets 2 - 1 = 1.
        const auto last = std::find(achievementIds.rbegin(), achievementIds.rend(), achievement->ID());
        achievement->Order = static_cast<int>(achievementIds.rend() - last) - 1;
        // An exception that left this method would mark the whole load as failed.
        Guard(this, [&] {
            // Init may find an achievement that is still running from an earlier call, so it is
            // stopped before it is started.
            achievement->Deinit();
            achievement->Init();
            // Takes a reward that was left waiting in the save.
            if (autoCollectReward && achievement->IsRewardReady()) achievement->GetReward();
            ReportFullProgress(*achievement);
        });
    }
    Guard(this, [] { OnRefresh.Raise(); });
}

void AchievementManager::Clear() {
    // The list is emptied before the first Dispose, so code that this calls finds no half-disposed
    // achievements in the manager.
    for (const Shared<Achievement>& achievement : std::exchange(achievements, {})) achievement->Dispose();
}

bool AchievementManager::CanAdd(int id) const {
    // Init and Deserialize both rely on this test to keep ids unique. An id must be listed, have a
    // record and not be in use yet.
    return std::ranges::count(achievementIds, id) > 0 && AchievementDatabase::GetRecord(id) && !GetAchievement(id);
}

// This only answers the question. The methods below that add steps don't ask it, so progress is
// counted before the level is reached.
bool AchievementManager::IsAvailable() const { return GetPlayer()->Level() >= appearLevel; }

Shared<Achievement> AchievementManager::GetAchievement(int id) const {
    const auto found = std::ranges::find(achievements, id, [](const Shared<Achievement>& each) { return each->ID(); });
    return found != achievements.end() ? *found : nullptr;
}

int AchievementManager::GetRewardReadyLevel() const {
    // The result stays -1 if no reward is waiting, and AchievementBubble then removes its bubble.
    // With rewards waiting at levels 0 and 2 it is 2.
    int highest = -1;
    for (const Shared<Achievement>& achievement : achievements) {
        if (achievement->IsRewardReady()) highest = std::max(highest, achievement->LevelIndex());
    }
    return highest;
}

void AchievementManager::Unlock(int id) {
    // An unknown id is ignored without a message, here and in the three methods below. The local
    // pointer keeps the achievement alive during the call, even if a listener clears the list.
    if (const Shared<Achievement> achievement = GetAchievement(id)) achievement->TryUnlock();
}

void AchievementManager::Increment(int id, int stepsToIncrement) {
    if (const Shared<Achievement> achievement = GetAchievement(id)) achievement->Increment(stepsToIncrement);
}

void AchievementManager::Set(int id, int steps) {
    if (const Shared<Achievement> achievement = GetAchievement(id)) achievement->Set(steps);
}

void AchievementManager::Discard(int id) {
    if (const Shared<Achievement> achievement = GetAchievement(id)) achievement->Discard();
}

// Reports -------------------------------------------------------------------------------------------------------------

void AchievementManager::ReportProgress(double percent, const AchievementLevel& level) {
    const std::string id = level.SocialID.Get();
    // An identifier that is empty or consists of blanks means that the level isn't set up for this
    // platform.
    if (id.find_first_not_of(" \t\r\n") == std::string::npos) return;
    // Steps can pass the goal, so the value is capped: a progress of 1.5 arrives as 150 and is
    // sent as 100.
    GameServices::ReportProgress(id, std::min(percent, FullPercent));
}

void AchievementManager::ReportProgress(const Achievement& achievement) {
    // A hidden achievement's current level isn't reported, so the game services don't reveal it
    // early.
    if (!IsReportable(achievement) || achievement.IsHidden()) return;
    ReportProgress(achievement.Progress() * FullPercent, achievement.Level());
}

void AchievementManager::ReportFullProgress(const Achievement& achievement) {
    if (!IsReportable(achievement)) return;
    // Levels below the current one are passed, so they are reported as full again at each load.
    // This makes up for reports that were skipped while the player was signed out. At level index
    // 2, levels 0 and 1 are sent with 100 and level 2 with its real progress.
    for (int i = 0; i < achievement.LevelIndex(); ++i) ReportProgress(FullPercent, achievement.AllLevels()[i]);
    ReportProgress(achievement);
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> AchievementManager::Serialize() const {
    auto list = MakeShared<JsonArray>();
    for (const Shared<Achievement>& each : achievements) list->push_back(SavedEntry(each->ID(), each->Serialize()));
    auto saved = MakeShared<JsonObject>();
    saved->Set("list", list);
    return saved;
}

void AchievementManager::Deserialize(const Shared<JsonObject>& saved) {
    if (!GetPlayer()->IsCurrent()) return;
    // Achievements of the previous state must go first, or CanAdd would refuse the saved ones as
    // duplicates.
    Clear();
    auto list = JSONHelper::FindList(saved, "list");
    // ConvertLegacy always returns a list, if need be an empty one, so the loop can rely on it.
    if (!list) list = ConvertLegacy(saved);
    for (const Value& element : *list) {
        const Shared<JsonObject> entry = JSONHelper::GetRecord(element);
        const int id = JSONHelper::Get(entry, "id", 0);
        const auto data = JSONHelper::GetRecord(entry, "data");
        // Skips entries without data and ids that are no longer listed or have no record. If an id
        // occurs twice, the first entry wins.
        if (!data || !CanAdd(id)) continue;
        data->Set("id", id);  // In a damaged save the two ids may differ.
        // The achievement is only created here. Init starts it once the player is loaded.
        achievements.push_back(MakeShared<Achievement>(data));
    }
}

// Old saves have three flat keys for each position in the id list: steps, level and whether the reward was taken.
Shared<JsonArray> AchievementManager::ConvertLegacy(const Shared<JsonObject>& saved) const {
    auto list = MakeShared<JsonArray>();
    for (size_t i = 0; i < achievementIds.size(); ++i) {
        const std::string prefix = std::to_string(i);
        const int steps = JSONHelper::Get(saved, prefix + "_p", -1), level = JSONHelper::Get(saved, prefix + "_l", -1);
        // The default of -1 marks a missing key. A position needs both steps and level, otherwise
        // Init creates its achievement afresh.
        if (steps < 0 || level < 0) continue;
        auto data = MakeShared<JsonObject>();
        data->Set("stp", steps);
        data->Set("lvl", level);
        // The new format stores the last level whose reward was taken. At level 2 that is 2 if the
        // reward was taken and 1 if not; at level 0 without the reward it is -1.
        data->Set("rew", JSONHelper::Get(saved, prefix + "_r", false) ? level : level - 1);
        // Old saves know an achievement only by its position, so reordering achievementIds would
        // give their progress to the wrong ids.
        list->push_back(SavedEntry(achievementIds[i], data));
    }
    return list;
}

}  // namespace Tolvar::SDK
