/*
 * Changes how actors are staged while a dialogue runs: on entry, a node edits the state of one or
 * more actors through UpdateActor, then continues at once or keeps running. The nodes that can
 * keep running count timeLeft down in Update, which for ActorSetVisible is the normal end and for
 * ActorSetPosition a fallback in case the transition's OnComplete doesn't come. A path through a
 * node should lead to one Continue, since that hands the flow on.
 */
#include "characters/dialogue/ActorNodes.h"

#include "engine/log/Log.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

void ActorSetExpression::Describe(TypeBuilder<ActorSetExpression>& type) {
    type.Base<DialogueNode>()
        .Field("Expressions", &ActorSetExpression::expressions)
        .Field("KeepActive", &ActorSetExpression::keepActive);
}

void ActorSetExpression::ActorExpression::Describe(TypeBuilder<ActorExpression>& type) {
    type.Field("ActorName", &ActorExpression::ActorName).Field("Expression", &ActorExpression::Expression);
}

void ActorSetExpression::Enter() {
    // This comes before the loop, so the listed actors end up active whatever the call does to
    // activity.
    Dialogue().SetActivity({.chainWithNext = keepActive});
    for (const ActorExpression& entry : expressions) {
        Dialogue().UpdateActor(Dialogue().FindActor(entry.ActorName), [&](DialogueActorState& state) {
            state.active.Set(true);
            if (entry.Expression.empty()) {
                state.visible.Set(false);
            } else {
                state.expression.Set(entry.Expression);
            }
        });
    }
    Continue();
}

void ActorSetName::Describe(TypeBuilder<ActorSetName>& type) {
    type.Base<DialogueNode>().Field("ActorName", &ActorSetName::displayName);
}

void ActorSetName::Enter() {
    // The text is looked up on entry, so the state receives the finished text and not the key.
    Dialogue().UpdateActor(Actor(), [this](DialogueActorState& state) { state.name.Set(displayName.Text()); });
    Continue();
}

void ActorSetPosition::Describe(TypeBuilder<ActorSetPosition>& type) {
    type.Base<DialogueNode>().Field("Position", &ActorSetPosition::position);
}

void ActorSetPosition::Enter() {
    constexpr double LongestWait = 5;
    auto* const transition = dynamic_cast<IAnimatedDialogueActorPosition*>(position.Get());
    if (transition != nullptr) {  // This comes first, because the transition may end while it is being started.
        KeepRunning();
        timeLeft = LongestWait;
        subscriptions.Add<&ActorSetPosition::Finish>(transition->OnComplete, this);
    }
    Dialogue().SetActivity({.actor = Actor()});
    Dialogue().UpdateActor(Actor(), [this](DialogueActorState& state) { state.position.Set(position); });
    // A transition continues through Finish, perhaps already during UpdateActor, so continuing
    // here as well would do it twice.
    if (transition == nullptr) Continue();
}

void ActorSetPosition::Update() {
    // A transition has to end within the limit set in Enter, or the flow goes on before the move
    // is over.
    timeLeft -= Time::Delta();
    if (timeLeft > 0) return;
    Log::Error("OnComplete was not called. ActorSetPosition was stuck - force continuing the dialogue...");
    Finish();
}

void ActorSetPosition::Finish() {
    // The subscription goes first, so an OnComplete raised after the time limit can't continue the
    // flow again.
    subscriptions.Clear();
    Continue();
}

void ActorSetVisible::Describe(TypeBuilder<ActorSetVisible>& type) {
    type.Base<DialogueNode>()
        .Field("IsVisible", &ActorSetVisible::isVisible)
        .Field("Wait", &ActorSetVisible::wait)
        .Field("Actors", &ActorSetVisible::actors);
}

void ActorSetVisible::Enter() {
    constexpr double FadeSeconds = 0.5;
    const auto hide = [](DialogueActorState& state) { state.visible.Set(false); };
    if (actors.empty()) Dialogue().UpdateActor(Actor(), hide);
    for (const std::string& listed : actors) Dialogue().UpdateActor(Dialogue().FindActor(listed), hide);
    // With frames of 0.2 seconds, timeLeft runs 0.3, 0.1, -0.1, and the third Update continues.
    timeLeft = FadeSeconds;
    wait ? KeepRunning() : Continue();
}

void ActorSetVisible::Update() {
    timeLeft -= Time::Delta();
    if (timeLeft <= 0) Continue();
}

void ActorSetActive::Describe(TypeBuilder<ActorSetActive>& type) {
    type.Base<DialogueNode>().Field("IsActive", &ActorSetActive::isActive);
}

void ActorSetActive::Enter() {
    Dialogue().SetChained(true);
    Dialogue().UpdateActor(Actor(), [this](DialogueActorState& state) { state.active.Set(isActive); });
    Continue();
}

}  // namespace Tolvar::SDK
