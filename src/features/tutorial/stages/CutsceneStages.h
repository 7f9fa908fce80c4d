#pragma once

#include <optional>

#include "progression/stages/TutorialStage.h"

// Stages that play sequences.

namespace Engine {
class Sequence;
class SequencePlayer;
class StateAnimator;
class StateMachine;
}  // namespace Engine

namespace Tolvar::SDK {

/// Plays a cutscene in which the views of the targets replace placeholder objects.
class TutorialActionPlayCutscene final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionPlayCutscene>& type);

    Ref<SequencePlayer> Target;
    /// Without it, the views are never given back and a copy is never destroyed.
    bool WaitForComplete = true;
    /// Plays a copy of the object of `Target`.
    bool isAsset = false;
    Vec3 cutsceneOffset;
    /// For each entity target, the path of its placeholder below the player. An empty path leaves the target out.
    std::vector<std::string> EndTargetPositions;

private:
    void Begin() override;
    void End() override;
    void Bind(SequencePlayer& director);
    void PlaceEntity(EntityBase& entity, SceneObject& placeholder);
    void Unbind();

    /// What has to be restored on the view of an entity that takes part.
    struct EntityInfo {
        Ref<EntityBase> Entity = {};
        Ref<SceneObject> OriginalParent = {};
        std::optional<int> SortingOrder = {};
        Ref<StateAnimator> Animator = {};
        Ref<StateMachine> Controller = {};
    };

    Ref<SequencePlayer> realTarget;
    std::vector<EntityInfo> entititesUsed;
};

/// Plays a sequence on the first target whose view has a sequence player, which gets its own sequence back afterwards.
/// Without such a target, the stage logs an error and never completes.
class TutorialActionPlayCutsceneAtTarget final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionPlayCutsceneAtTarget>& type);

    Ref<Sequence> Timeine;
    bool WaitForComplete = true;

private:
    void Begin() override;
    void PlayOn(SequencePlayer& director);

    Subscriptions playback;  // outlives the stage's end
};

}  // namespace Tolvar::SDK
