/*
 * Lets running roots hold off saving, take turns on named locks, stay weak until their conditions
 * are met, or abandon their quest. The vetoes and locks are static and outlive a single stage, so
 * a root that ends early must clear its entries, which the callbacks given to RootRun().AtEnd do.
 * SubscribeEvents has to run first, to connect the save veto to Player::CanSave and the lock reset
 * to Player::OnBeforeLoad.
 */
#include "tutorial/stages/RootStages.h"

#include <algorithm>

#include "core/config/CurrentBundle.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestActions.h"
#include "progression/stages/Tutorial.h"
#include "progression/stages/Tutorials.h"
#include "tutorial/stages/TargetObjects.h"

namespace Tolvar::SDK {

namespace {

// Does nothing for a root that isn't a QuestActions, since the cast then gives null; the calling
// stage still completes.
void AbandonQuest(ITutorialStageController* root) {
    if (auto* act = dynamic_cast<QuestActions*>(root)) act->Abandon();
}

}  // namespace

void TutorialActionSave::Describe(TypeBuilder<TutorialActionSave>& type) {
    type.Base<TutorialAction>().Constant("Name", "Misc/SaveGame");
}

void TutorialActionSave::Begin() {
    Player::Current()->Save(true);
    Complete();
}

void TutorialActionSaveAllow::Describe(TypeBuilder<TutorialActionSaveAllow>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/SaveAllow")
        .Field("IsAllowed", &TutorialActionSaveAllow::IsAllowed);
}

void TutorialActionSaveAllow::SubscribeEvents() { Player::CanSave.Add<&TutorialActionSaveAllow::BlockSave>(); }

void TutorialActionSaveAllow::Begin() {
    const Ref<Component> root = &RootComponent(*this);
    if (IsAllowed) {
        std::erase(users, root);
    } else if (std::ranges::count(users, root) == 0) {
        users.push_back(root);
        // Repeated vetoes of one root make one entry, so a single allow lifts them. After that the
        // callback has no effect, as erasing a missing root changes nothing.
        RootRun().AtEnd(this, [root] { std::erase(users, root); });
    }
    Complete();
}

// Sets `canSave` to false but not back to true, so a veto from another handler stands. Two roots
// give a reason such as "SaveAllowBlockers: A (T), B (T)"; destroyed roots are skipped and don't
// veto.
std::string TutorialActionSaveAllow::BlockSave(bool& canSave) {
    std::string reason;
    for (const Ref<Component>& root : users) {
        if (!root) continue;
        reason += fmt::format("{}{} ({})", reason.empty() ? "SaveAllowBlockers: " : ", ", root->Name(),
                              root->GetType().Name());
        canSave = false;
    }
    return reason;
}

void TutorialActionInterlock::Describe(TypeBuilder<TutorialActionInterlock>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/Interlock")
        .Constant("Description", "Блокировать выполнение квестов по тегу")
        .Field("lockTag", &TutorialActionInterlock::lockTag)
        .Field("isRelease", &TutorialActionInterlock::isRelease);
}

void TutorialActionInterlock::SubscribeEvents() { Player::OnBeforeLoad.Add<&TutorialActionInterlock::Reset>(); }

void TutorialActionInterlock::Begin() {
    const int32_t hash = lockTag.Hash();
    // While the lock is held, its holder stands at the front of the queue and the others wait
    // behind it. A new entry starts out free, because operator[] value-initialises it.
    Lock& lock = lockers[hash];
    if (isRelease) {
        if (std::exchange(lock.isHeld, false)) lock.queue.erase(lock.queue.begin());
        return Complete();
    }
    RootRun().AtEnd(this, [stage = Ref<TutorialStage>(this), hash] { ReleaseOnStop(stage, hash); });
    lock.queue.emplace_back(this);
    TryNext(hash);
}

void TutorialActionInterlock::End() {
    if (isRelease) TryNext(lockTag.Hash());
}

void TutorialActionInterlock::TryNext(int32_t hash) {
    Lock& lock = lockers[hash];
    if (lock.isHeld) return;
    std::erase_if(lock.queue, [](const Ref<TutorialStage>& stage) { return !stage; });
    if (lock.queue.empty()) return;
    // Must be set before Complete(), which may run further stages that call this method for the
    // same tag; they would complete the front stage again.
    lock.isHeld = true;
    lock.queue.front()->Complete();
}

// With A holding and B waiting, the end of A's run frees the lock and hands it to B, while the end
// of B's run just takes B out. A stage released earlier is no longer queued, so nothing happens.
void TutorialActionInterlock::ReleaseOnStop(const Ref<TutorialStage>& stage, int32_t hash) {
    Lock& lock = lockers[hash];
    if (lock.isHeld && lock.queue.front() == stage) lock.isHeld = false;
    if (std::erase(lock.queue, stage) > 0) TryNext(hash);
}

void TutorialActionConditionsEnd::Describe(TypeBuilder<TutorialActionConditionsEnd>& type) {
    type.Base<TutorialAction>().Constant("Name", "Misc/ConditionsEnd");
}

void TutorialActionConditionsEnd::OnEnable() { Tutorials::OnBegin.Add<&TutorialActionConditionsEnd::OnBegin>(this); }

void TutorialActionConditionsEnd::OnDisable() {
    Tutorials::OnBegin.Remove<&TutorialActionConditionsEnd::OnBegin>(this);
}

// The event is raised for other tutorials too, hence the comparison with the owner.
void TutorialActionConditionsEnd::OnBegin(Tutorial& tutorial) {
    if (Owner() == &tutorial) tutorial.SetWeak(true);
}

void TutorialActionConditionsEnd::Begin() {
    if (auto* tutorial = dynamic_cast<Tutorial*>(Owner())) tutorial->SetWeak(false);
    Complete();
}

void TutorialActionAbandon::Describe(TypeBuilder<TutorialActionAbandon>& type) {
    type.Base<TutorialAction>().Constant("Name", "Quests/Abandon");
}

void TutorialActionAbandon::Begin() {
    AbandonQuest(Root());
    Complete();
}

void TutrorialActionSkipOnPlatform::Describe(TypeBuilder<TutrorialActionSkipOnPlatform>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Quests/SkipOnPlatforms")
        .Field("platforms", &TutrorialActionSkipOnPlatform::platforms);
}

void TutrorialActionSkipOnPlatform::Begin() {
    // An empty list abandons on no platform.
    if (std::ranges::count(platforms, CurrentBundle::platform()) > 0) AbandonQuest(Root());
    Complete();
}

}  // namespace Tolvar::SDK
