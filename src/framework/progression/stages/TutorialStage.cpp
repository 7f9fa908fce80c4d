#include "progression/stages/TutorialStage.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "player/profile/Player.h"
#include "progression/stages/StageTargets.h"
#include "progression/stages/Tutorials.h"

namespace Tolvar::SDK {

namespace {

// A stage that completes at once begins the next one inside its own Begin, so a loop that never waits shows as nesting.
constexpr int MaxNestedBegins = 500;
constinit int nestedBegins = 0;

}  // namespace

constinit StaticEvent<TutorialStage&> TutorialStage::OnStageBegin, TutorialStage::OnStageEnd;

void TutorialStage::Describe(TypeBuilder<TutorialStage>& type) {
    type.Base<Component>()
        .Constant("Name", "")
        .Constant("Description", "")
        .Field("customName", &TutorialStage::customName);
}

void TutorialStage::SetOwner(ITutorialStageController& controller) {
    owner = &controller;
    ownerComponent = &controller.AsComponent();
}

ITutorialStageController* TutorialStage::Root() { return Owner() != nullptr ? owner->Root() : nullptr; }

ITutorialStageController& TutorialStage::RequireOwner() const {
    if (Owner() == nullptr) throw std::logic_error(fmt::format("The stage {} has no owner", GetType().ShortName()));
    return *owner;
}

void TutorialStage::StageBegin() {
    isComplete = false;
    isPlaying = true;
    const uint32_t began = ++phase;
    subscriptions.Clear();
    if (nestedBegins >= MaxNestedBegins) {
        Log::Error("The stages of {} loop without waiting", GetObject().Name());
        if (ITutorialStageController* root = Root()) root->OnEndlessLoop();
        return;
    }
    ++nestedBegins;
    Guard(this, [this] { OnStageBegin.Raise(*this); });
    // A listener may have ended the stage, and nothing would then undo its Begin.
    if (phase == began) Guard(this, [this] { Begin(); });
    --nestedBegins;
}

void TutorialStage::StageEnd() {
    isComplete = true;
    isPlaying = false;
    ++phase;
    subscriptions.Clear();
    Guard(this, [this] { End(); });
    Guard(this, [this] { OnStageEnd.Raise(*this); });
}

void TutorialStage::OnDestroy() { subscriptions.Clear(); }

void TutorialStage::EnableUpdate() { subscriptions.Add<&TutorialStage::StageUpdate>(Tutorials::OnStageUpdate, this); }

void TutorialStage::Complete() {
    if (isComplete) return;
    isComplete = true;
    if (Owner() != nullptr || FindOwner()) ContinueOwner();
}

bool TutorialStage::FindOwner() {
    Log::Error("Owner is not assigned: {}", name());
    for (const Ref<ITutorialStageController>& controller : GetObject().FindAll<ITutorialStageController>()) {
        if (std::ranges::count(controller->GetStages(), Ref(this)) == 0) continue;
        SetOwner(*controller);
        return true;
    }
    Log::Error("Owner not found in components!");
    return false;
}

// Objects that stages wait for are destroyed when the game quits. The next stage must not begin then, because the
// profile has been unloaded.
void TutorialStage::ContinueOwner() {
    if (Player::IsQuitting()) return;
    const Ref<TutorialStage> current = owner->currentStage();
    if (!current || current == this) owner->TryContinue();
}

void TutorialStage::CompleteDelayed(float seconds) {
    const Ref<Player>& player = Player::Current();
    if (isComplete || !player || !player->IsActiveAndEnabled()) return;
    isComplete = true;
    player->Start(ContinueOwnerLater(this, seconds));
}

Routine<> TutorialStage::ContinueOwnerLater(Ref<TutorialStage> stage, float seconds) {
    if (seconds < 0) {
        co_await Frame();
    } else {
        co_await Seconds(seconds);
    }
    // The owner may have jumped meanwhile, to another stage or back to this one.
    if (stage && stage->isComplete && stage->Owner() != nullptr) stage->ContinueOwner();
}

Component& TutorialStage::TargetsKey() { return RequireOwner().TargetsKey(); }

StageTargets& TutorialStage::TargetLists() { return RequireOwner().TargetLists(); }

std::vector<Ref<EntityBase>>& TutorialStage::Targets() { return TargetLists().Entities; }

std::vector<Ref<SceneObject>>& TutorialStage::UITargets() { return TargetLists().UI; }

}  // namespace Tolvar::SDK
