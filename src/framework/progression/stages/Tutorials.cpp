/*
 * Tracks which tutorials are running and how often each has been played. The running list is
 * static, while the counts belong to the current Tutorials instance and are saved with it. Begin
 * lists and counts a tutorial before raising OnBegin, and Stop unlists it before raising OnEnd.
 * Running tutorials can veto a save, and all are stopped before a profile load. The play count
 * condition builds on the same list, counts and OnEnd event.
 */
#include "progression/stages/Tutorials.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "player/profile/Player.h"
#include "progression/stages/Tutorial.h"

namespace Tolvar::SDK {

constinit StaticEvent<Tutorial&, int> Tutorials::OnBegin, Tutorials::OnEnd;
constinit StaticEvent<> Tutorials::OnStageUpdate;

void Tutorials::Describe(TypeBuilder<Tutorials>& type) { type.Base<PlayerStored<Tutorials>>(); }

void Tutorials::SubscribeEvents() {
    Player::CanSave.Add<&Tutorials::PlayerOnCanSave>();
    Player::OnBeforeLoad.Add<&Tutorials::StopAllForLoad>();
}

void Tutorials::Reset() { activeTutorials.clear(); }

bool Tutorials::IsPlaying(const Tutorial& tutorial) {
    return std::ranges::count(activeTutorials, &tutorial, &Ref<Tutorial>::Get) > 0;
}

int Tutorials::PlayCount(const Ref<const Tutorial>& tutorial) {
    // Without a current instance, counts read as 0 and PlayeCountSet drops its value.
    if (!tutorial || !Current()) return 0;
    const auto found = Current()->playCount.find(tutorial->SavegameKey);
    return found != Current()->playCount.end() ? found->second : 0;
}

void Tutorials::PlayeCountSet(const Tutorial& tutorial, int count) {
    if (Current()) Current()->playCount[tutorial.SavegameKey] = count;
}

void Tutorials::Begin(Tutorial& tutorial) {
    activeTutorials.push_back(&tutorial);
    // The clamp comes before the addition to avoid overflow: 0 becomes 1, and INT_MAX stays
    // INT_MAX.
    const int count = std::min(PlayCount(&tutorial), INT_MAX - 1) + 1;
    PlayeCountSet(tutorial, count);
    OnBegin.Raise(tutorial, count);
}

void Tutorials::Stop(Tutorial& tutorial) {
    // Unlisting comes first, because a listener of OnEnd may begin the same tutorial again and its
    // new entry must survive.
    Forget(tutorial);
    if (executeEvents) OnEnd.Raise(tutorial, PlayCount(&tutorial));
}

void Tutorials::Forget(const Tutorial& tutorial) {
    std::erase_if(activeTutorials,
                  [&](const Ref<Tutorial>& running) { return !running || running.Get() == &tutorial; });
}

std::string Tutorials::PlayerOnCanSave(bool& canSave) {
    std::string reason;
    for (size_t i = activeTutorials.size(); i-- > 0;) {
        // Weak tutorials don't block saving. If A and then B are running and neither is weak, the
        // reason reads "TutorialsBlocked: B, A".
        if (activeTutorials[i]->IsWeak()) continue;
        reason += (reason.empty() ? "TutorialsBlocked: " : ", ") + activeTutorials[i]->Name();
        canSave = false;
    }
    return reason;
}

void Tutorials::StopAllForLoad() {
    executeEvents = false;
    // Forget erases from activeTutorials, so the loop needs a copy.
    const std::vector<Ref<Tutorial>> running = activeTutorials;
    for (size_t i = running.size(); i-- > 0;) {
        // Each tutorial is guarded on its own, so an exception neither spares the others nor
        // leaves executeEvents off.
        if (running[i]) Guard(running[i].Get(), [&] { running[i]->Stop(); });
    }
    executeEvents = true;
}

Shared<JsonObject> Tutorials::Serialize() const {
    auto saved = MakeShared<JsonObject>();
    for (const auto& [key, count] : playCount) {
        // Zero counts can be left out, since PlayCount returns 0 for a key it doesn't find.
        if (!key.empty() && count > 0) saved->Set(key, count);
    }
    return saved;
}

void Tutorials::Deserialize(const Shared<JsonObject>& saved) {
    // Cleared even when there is no saved data, so counts from before the load don't carry over.
    playCount.clear();
    if (!saved) return;
    for (const auto& [key, count] : *saved) playCount[key.ToString()] = count.To<int>(0);
}

void TutorialConditionPlayCount::Describe(TypeBuilder<TutorialConditionPlayCount>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/TutorialPlayCount")
        .Field("Target", &TutorialConditionPlayCount::target)
        .Field("Type", &TutorialConditionPlayCount::conditionType)
        .Field("Count", &TutorialConditionPlayCount::count);
}

bool TutorialConditionPlayCount::CheckCondition(int plays) const {
    // The comparisons are strict: with count 2, MoreThan first passes at 3 plays and LessThan last
    // passes at 1.
    switch (conditionType) {
        case ConditionType::NotPlayed:
            return plays == 0;
        case ConditionType::Played:
            return plays > 0;
        case ConditionType::ExactValue:
            return plays == count;
        case ConditionType::MoreThan:
            return plays > count;
        case ConditionType::LessThan:
            return plays < count;
    }
    return false;
}

void TutorialConditionPlayCount::Begin() {
    // A play is counted when it begins, so a running tutorial is already included and the test
    // must wait for its end. A missing target has 0 plays, which completes NotPlayed at once.
    const bool isRunning = target && Tutorials::IsPlaying(*target);
    if (!isRunning && CheckCondition(Tutorials::PlayCount(target))) return Complete();
    Listen(Tutorials::OnEnd, [this](Tutorial& ended, int plays) {
        if (target == &ended && CheckCondition(plays)) Complete();
    });
}

}  // namespace Tolvar::SDK
