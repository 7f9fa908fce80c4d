#pragma once

#include "characters/dialogue/ActorPositions.h"
#include "engine/events/Subscriptions.h"
#include "engine/graphs/DialogueActor.h"
namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

/// An actor that stands somewhere on the dialogue screen.
class IDialogueActorWithPosition : public IDialogueActor {
public:
    virtual Shared<IDialogueActorPosition> Position() const = 0;
    /// Moves the actor at once, or over time if the position is animated.
    virtual void SetPosition(const Shared<IDialogueActorPosition>& newPosition) = 0;
    virtual bool IsVisible() const = 0;
    virtual void SetVisible(bool visible) = 0;
};

/// A portrait on the dialogue screen. Its object's name is the key of its display name. Its animator has a state for
/// each expression and the parameter "IsVisible".
class AnimatedDialogueActor final : public Component, public IDialogueActorWithPosition {
public:
    static void Describe(TypeBuilder<AnimatedDialogueActor>& type);

    std::string ActorName() const override { return Name(); }
    Ref<Sprite> Portrait() const override { return mainSprite; }
    Color DialogueColor() const override { return dialogueColor; }
    Ref<SceneObject> ActorObject() const override { return &GetObject(); }
    void SetExpression(std::string_view expression) override;
    std::vector<std::string> GetExpressions() const override { return expressions; }

    /// Returns the position that was set last, or else a copy of the rectangle's placement.
    Shared<IDialogueActorPosition> Position() const override;
    void SetPosition(const Shared<IDialogueActorPosition>& newPosition) override;
    bool IsVisible() const override { return isVisible; }
    void SetVisible(bool visible) override;

    bool IsAnimationActive() const { return static_cast<bool>(animation); }
    /// Ends the running transition at once, if it allows that.
    void SkipAnimation();

    void OnEnable() override { SetVisible(isVisible); }
    void OnDisable() override { StopAnimation(); }

private:
    Ref<StateAnimator> Animator();
    void ApplyPosition(const ActorPlacement& values);
    Routine<> Play(Shared<IAnimatedDialogueActorPosition> transition, ActorPlacement start);
    void StopAnimation();

    Ref<Sprite> mainSprite;
    Ref<StateAnimator> animator;  // defaults to the first one on this object or below it
    std::vector<std::string> expressions;
    Color dialogueColor{1, 1, 1, 1};

    Shared<IDialogueActorPosition> position;
    bool isVisible = true;
    Shared<IAnimatedDialogueActorPosition> animation;
    RoutineRef<> animationRoutine;
    Subscriptions skipping;
};

}  // namespace Tolvar::SDK
