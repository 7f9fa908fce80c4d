/*
 * These stages steer the tree of stages: they wait, call code, jump, change the root's weakness,
 * restrict input, or tie a follow-up or a game condition to the run. Begin does the work and then
 * calls Complete, either at once or later from a routine or an event; the jump is the exception
 * and leaves the next step to the target's owner. End takes back what should last no longer than
 * the stage. Effects that must outlive it are registered under the owner or the root instead.
 */
#include "progression/stages/FlowStages.h"

#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "player/profile/Player.h"
#include "progression/stages/LockoutGuard.h"
#include "progression/stages/Tutorial.h"

namespace Tolvar::SDK {

void TutorialActionWait::Describe(TypeBuilder<TutorialActionWait>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/Wait")
        .Field("Seconds", &TutorialActionWait::Seconds)
        .Field("TemporaryRemoveTargets", &TutorialActionWait::TemporaryRemoveTargets);
}

std::string TutorialActionWait::Autoname() const {
    return Seconds > 0 ? fmt::format(" for {} seconds", Seconds) : " for update";
}

void TutorialActionWait::Begin() {
    // Moving the lists out leaves the shared ones empty, and the update passes that emptiness on
    // to the camera.
    if (TemporaryRemoveTargets) {
        targets = std::exchange(Targets(), {});
        uiTargets = std::exchange(UITargets(), {});
        TargetLists().UpdateRestrictions();
    }
    Start(WaitAndComplete());
}

Routine<> TutorialActionWait::WaitAndComplete() {
    if (Seconds > 0) {
        co_await Engine::Seconds(Seconds);
    } else {
        co_await Frame();
    }
    Complete();
}

void TutorialActionWait::End() {
    StopAll();
    if (!TemporaryRemoveTargets) return;
    // The saved targets are appended, not assigned, so targets added during the wait survive: with
    // A saved and B added since, the list becomes B, A. The exchange empties the saved copy, so a
    // second End adds nothing.
    std::ranges::copy(std::exchange(targets, {}), std::back_inserter(Targets()));
    std::ranges::copy(std::exchange(uiTargets, {}), std::back_inserter(UITargets()));
    TargetLists().UpdateRestrictions();
}

void TutorialActionExecute::Begin() {
    const uint32_t began = Phase();
    // The call may end the branch, which destroys this stage and empties the field.
    if (const Engine::Action<> action = Action) action();
    // The phase was read before the call. If the action has already moved this stage on, the
    // numbers differ and the stage isn't completed a second time.
    if (Phase() == began) Complete();
}

void TutorialActionExecute::OnDestroy() {
    TutorialAction::OnDestroy();
    // Drops the function together with whatever it captured, so the captures don't live on with
    // the destroyed stage.
    Action = {};
}

void TutorialActionGoTo::Describe(TypeBuilder<TutorialActionGoTo>& type) {
    type.Base<TutorialAction>().Constant("Name", "Misc/GoTo").Field("Target", &TutorialActionGoTo::Target);
}

// Jumps can form a ring, so the name of another jump isn't expanded.
std::string TutorialActionGoTo::Autoname() const {
    if (!Target) return " NULL";
    return dynamic_cast<const TutorialActionGoTo*>(Target.Get()) != nullptr ? " GoTo" : " " + Target->name();
}

void TutorialActionGoTo::Begin() {
    // The jump goes through the target's owner, which may be a different controller from the one
    // that runs this stage. Without a target or its owner, nothing is called.
    if (Target && Target->Owner() != nullptr) Target->Owner()->StateChange(Target);
}

void TutorialActionSetWeak::Describe(TypeBuilder<TutorialActionSetWeak>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/SetWeak")
        .Constant("Description", "Слабые туториалы не препятствуют сохранению игры.")
        .Field("IsWeak", &TutorialActionSetWeak::IsWeak);
}

void TutorialActionSetWeak::Begin() {
    RequireOwner().SetWeak(IsWeak);
    Complete();
}

void TutorialActionCtrl::Describe(TypeBuilder<TutorialActionCtrl>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Camera/SetRestrictions")
        .Constant("Description",
                  "Устанавливает ограничения на управление, привязанные к данному туториалу. Они автоматически "
                  "отменяются в конце туториала.")
        .Field("Restrictions", &TutorialActionCtrl::Restrictions)
        .Field("Permissions", &TutorialActionCtrl::Permissions)
        .Field("AllowTargets", &TutorialActionCtrl::AllowTargets)
        .Field("AllowUITargets", &TutorialActionCtrl::AllowUITargets);
}

void TutorialActionCtrl::Begin() {
    using Kinds = StageTargets::Kinds;
    // Turns the two flags into one value: entities allowed without interface targets gives
    // Kinds::Entities, and neither gives Kinds::None.
    const Kinds kinds =
        AllowTargets ? (AllowUITargets ? Kinds::Both : Kinds::Entities) : (AllowUITargets ? Kinds::UI : Kinds::None);
    // The owner is the key, not this stage, because the restriction must outlast the Complete
    // below. LiftRestrictions removes the block and the permission under this same key.
    Component& key = RequireOwner().AsComponent();
    // What the camera follows for the player would pull the view away from the lesson, and would go on answering taps.
    if (GameCamera::Instance()) GameCamera::Instance()->StopFollow();
    LockoutGuard::Watch(key);
    GameCamera::Block(&key, Restrictions);
    TargetLists().Allow(&key, Permissions, kinds);
    Complete();
}

void TutorialActionExecuteOnEnd::Describe(TypeBuilder<TutorialActionExecuteOnEnd>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/ExecuteOnEnd")
        .Constant("Description",
                  "Выполняет указанный туториал по завершении данного. Особенность в том, что выполнение происходит "
                  "даже если туториал прерывается на полпути, позволяя очистить какие-то временные изменения")
        .Field("Actions", &TutorialActionExecuteOnEnd::Actions);
}

void TutorialActionExecuteOnEnd::Begin() {
    if (ITutorialStageController* root = Root()) {
        // Removing before adding keeps the handler single when several of these stages run under
        // one root.
        root->OnStopEvent.Remove<&RunFollowUp>();
        root->OnStopEvent.Add<&RunFollowUp>();
        // Entries whose root is gone are dropped here, since nothing else would raise the event
        // that takes them out.
        std::erase_if(Registered, [](const auto& entry) { return !entry.first; });
        // The last stage to run decides: if one registers A and a later one B under the same root,
        // only B begins.
        Registered[&root->AsComponent()] = Actions;
    }
    Complete();
}

// Unsubscribes and takes the entry out before beginning the follow-up, so a stage in it can
// register under the same root again without losing its entry. An unset tutorial is skipped.
void TutorialActionExecuteOnEnd::RunFollowUp(ITutorialStageController& root) {
    root.OnStopEvent.Remove<&RunFollowUp>();
    const auto entry = Registered.extract(&root.AsComponent());
    if (entry && entry.mapped()) entry.mapped()->Begin();
}

void TutorialOnCondition::Describe(TypeBuilder<TutorialOnCondition>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/OnCondition")
        .Field("condition", &TutorialOnCondition::condition)
        .Field("isTrue", &TutorialOnCondition::isTrue);
}

std::string TutorialOnCondition::Autoname() const {
    return fmt::format(": {}", condition ? Type::Of(*condition).ShortName() : "null");
}

void TutorialOnCondition::Begin() {
    if (!condition) {
        Log::Error("Unlock condition is empty");
        // Without a condition there is nothing to wait for, so the stage completes and doesn't
        // hold its owner.
        return Complete();
    }
    End();  // A parallel owner doesn't end a stage that has completed.
    isObserving = true;
    condition->Init();
    // While a profile loads, what it holds doesn't count yet, such as the quests that are restored one by one.
    const auto isMet = [this] { return Player::Current()->IsLoaded() && condition->IsTrue() == isTrue; };
    // Loading needs its own listener: isMet is false until the profile is loaded, and a condition
    // met during loading may not announce another change.
    Listen(Player::OnLoadFinished, [this, isMet] {
        if (isMet()) Complete();
    });
    CompleteWhen(condition->OnChanged(), isMet);
}

void TutorialOnCondition::End() {
    // The flag pairs each DeInit with one Init, even though Begin, End and OnDestroy can all come
    // through here.
    if (std::exchange(isObserving, false)) condition->DeInit();
}

void TutorialOnCondition::OnDestroy() {
    TutorialCondition::OnDestroy();
    End();
}

}  // namespace Tolvar::SDK
