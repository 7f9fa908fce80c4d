#pragma once

#include "characters/avatar/InteractionHandle.h"
#include "core/data/TypeSerialized.h"
#include "engine/graphs/GraphTask.h"
#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// Waits until an avatar begins or ends an interaction.
class TutorialConditionAvatarInteraction final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionAvatarInteraction>& type);

    enum class Condition { Begin, End };

    /// Returns whether `target` is `entity` or a part of its view.
    static bool IsCorrectObject(const EntityBase& entity, const InteractionTarget& target);

private:
    void Begin() override;
    void OnInteracted(InteractionHandle& handle, const InteractionTarget& target);

    Condition condition = Condition::Begin;
    bool limitToTargets = false;
    TypeSerialized limitToTypes = nullptr;  // the class of handle that counts; null for all
    bool skipIfNotActive = true;            // With End, the stage completes at once if no avatar is busy.
};

/// Gives the main avatar the look of another entity record, or its own look back.
class TutorialActionChangeAvatar final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionChangeAvatar>& type);

private:
    void Begin() override;

    int prefabSource = -1;
};

/// A graph condition that holds while the avatar on its agent is controlled, and once after each of its teleports and
/// starts of an interaction.
class AvatarIsControlled final : public ConditionTask {
    bool OnCheck() override;
    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
