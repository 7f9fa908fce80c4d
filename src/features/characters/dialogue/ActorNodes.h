#pragma once

#include "characters/dialogue/ActorPositions.h"
#include "core/localisation/StringLocale.h"
#include "engine/events/Subscriptions.h"
#include "engine/graphs/DialogueNodes.h"

namespace Tolvar::SDK {

// Dialogue nodes that stage the actors. Each shows the actor that it changes, unless it says otherwise.

/// Makes the listed actors the active ones and sets their expressions. An empty expression hides the actor.
class ActorSetExpression final : public DialogueNode {
public:
    static void Describe(TypeBuilder<ActorSetExpression>& type);

    struct ActorExpression {
        static void Describe(TypeBuilder<ActorExpression>& type);
        std::string ActorName{DialogueTree::Self}, Expression;
    };

private:
    void Enter() override;

    std::vector<ActorExpression> expressions{ActorExpression()};
    bool keepActive = false;  // If set, the next node leaves these actors active.
};

/// Gives its actor another display name. An empty key restores the actor's own.
class ActorSetName final : public DialogueNode {
public:
    static void Describe(TypeBuilder<ActorSetName>& type);

private:
    void Enter() override;

    StringLocale displayName = "???";
};

/// Makes its actor the active one and moves it. With a transition, the flow waits for the move to end.
class ActorSetPosition final : public DialogueNode {
public:
    static void Describe(TypeBuilder<ActorSetPosition>& type);

private:
    void Enter() override;
    void Update() override;
    void OnGraphStopped() override { subscriptions.Clear(); }
    void Finish();

    Shared<IDialogueActorPosition> position = MakeShared<ActorPosition>();
    double timeLeft = 0;
    Subscriptions subscriptions;
};

/// Hides the listed actors, or its own actor if the list is empty.
class ActorSetVisible final : public DialogueNode {
public:
    static void Describe(TypeBuilder<ActorSetVisible>& type);

private:
    void Enter() override;
    void Update() override;

    bool isVisible = false;  // It has no effect.
    bool wait = true;        // If set, the flow waits for the actors to fade out.
    std::vector<std::string> actors;
    double timeLeft = 0;
};

/// Sets whether its actor is active, and keeps the next node from changing that of the other actors.
class ActorSetActive final : public DialogueNode {
public:
    static void Describe(TypeBuilder<ActorSetActive>& type);

private:
    void Enter() override;

    bool isActive = true;
};

/// Waits for the player's tap.
class WaitForInput final : public DialogueNode {
    void Enter() override { Dialogue().Presenter().ShowStatement({.node = this, .onContinue = ContinueLater()}); }
};

}  // namespace Tolvar::SDK
