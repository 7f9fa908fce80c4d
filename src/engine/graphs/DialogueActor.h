#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/scene/Component.h"

namespace Engine {

/// A character that speaks in dialogues.
class IDialogueActor {
public:
    virtual ~IDialogueActor() = default;

    virtual std::string ActorName() const = 0;
    virtual Ref<Sprite> Portrait() const = 0;
    virtual Color DialogueColor() const = 0;
    virtual Ref<SceneObject> ActorObject() const = 0;
    /// An actor without expressions ignores this.
    virtual void SetExpression(std::string_view /*expression*/) {}
    virtual std::vector<std::string> GetExpressions() const { return {}; }
};

/// The simplest actor: a name, a portrait and a colour. Without a name it uses that of its object.
class DialogueActor final : public Component, public IDialogueActor {
public:
    static void Describe(TypeBuilder<DialogueActor>& type);

    std::string ActorName() const override { return actorName.empty() ? Name() : actorName; }
    Ref<Sprite> Portrait() const override { return portrait; }
    Color DialogueColor() const override { return color; }
    Ref<SceneObject> ActorObject() const override;

private:
    std::string actorName;
    Ref<Sprite> portrait;
    Color color = {1, 1, 1, 1};
};

/// A value that remembers whether it has changed since the start of a batch of changes.
template<class T>
class TrackedValue {
public:
    const T& Get() const { return value; }
    bool HasChanged() const { return hasChanged; }
    /// Returns whether Set was called in this batch, even with the same value.
    bool WasSet() const { return wasSet; }

    void Set(T newValue) {
        wasSet = true;
        if (value == newValue) return;
        value = std::move(newValue);
        hasChanged = true;
    }
    void BeginBatch() { hasChanged = wasSet = false; }

private:
    T value{};
    bool hasChanged = false;
    bool wasSet = false;
};

/// How an actor stands in the present dialogue. The presenter applies it to the screen.
struct DialogueActorState {
    Ref<IDialogueActor> actor;
    /// Counts the actors in the order in which the dialogue met them, from 0.
    int index = 0;

    TrackedValue<bool> visible;
    /// Empty for the actor's own name.
    TrackedValue<std::string> name;
    TrackedValue<std::string> expression;
    /// The engine only passes it on; the game defines what a position is.
    TrackedValue<Shared<Counted>> position;
    TrackedValue<bool> active;

    void BeginBatch();
};

}  // namespace Engine
