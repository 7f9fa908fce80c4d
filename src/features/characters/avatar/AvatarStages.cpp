/*
 * Connects tutorial stages and a graph condition to the avatars. The condition stage either
 * completes in Begin or subscribes to one interaction event and completes when a matching
 * interaction arrives. The action stage swaps the main avatar's look and completes in the same
 * call. AvatarIsControlled combines a check of the view with one-time reports from events.
 */
#include "characters/avatar/AvatarStages.h"

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"

namespace Tolvar::SDK {

void TutorialConditionAvatarInteraction::Describe(TypeBuilder<TutorialConditionAvatarInteraction>& type) {
    type.Name("Tolvar.SDK.Tutorial.TutorialConditionAvatarInteraction")
        .Base<TutorialCondition>()
        .Constant("Name", "Conditions/Avatar/Interact")
        .Field("condition", &TutorialConditionAvatarInteraction::condition)
        .Field("limitToTargets", &TutorialConditionAvatarInteraction::limitToTargets)
        .Field("limitToTypes", &TutorialConditionAvatarInteraction::limitToTypes)
        .Field("skipIfNotActive", &TutorialConditionAvatarInteraction::skipIfNotActive);
}

void TutorialConditionAvatarInteraction::Begin() {
    // With no targets, the any_of in OnInteracted could never be true and the stage would wait
    // forever.
    if (limitToTargets && GetTargets().empty()) return Complete();
    // An idle avatar raises no end event until it has begun something new, so the stage doesn't
    // wait for one.
    if (condition == Condition::End && skipIfNotActive && !EntityAvatarManager::IsBusy()) return Complete();
    auto& event = condition == Condition::Begin ? EntityAvatar::OnInteractionBegin : EntityAvatar::OnInteractionEnd;
    subscriptions.Add<&TutorialConditionAvatarInteraction::OnInteracted>(event, this);
}

void TutorialConditionAvatarInteraction::OnInteracted(InteractionHandle& handle, const InteractionTarget& target) {
    if (limitToTypes != nullptr && !Type::Of(handle).Is(*limitToTypes)) return;
    // The comparison by identity also matches an entity that the interaction has destroyed.
    const auto isMeant = [&](const Ref<EntityBase>& entity) {
        return entity == target || (entity && IsCorrectObject(*entity, target));
    };
    if (!limitToTargets || std::ranges::any_of(Targets(), isMeant)) Complete();
}

bool TutorialConditionAvatarInteraction::IsCorrectObject(const EntityBase& entity, const InteractionTarget& target) {
    const Ref<SceneObject> object = SceneObjectOfTarget(target), view = entity.ViewGameObject();
    // The second test needs both scene objects. Without a view, only the entity itself matches.
    return target == &entity || (object && view && (object == view || object->IsBelow(*view)));
}

void TutorialActionChangeAvatar::Describe(TypeBuilder<TutorialActionChangeAvatar>& type) {
    type.Name("Tolvar.SDK.Quests.TutorialActionChangeAvatar")
        .Base<TutorialAction>()
        .Constant("Name", "Avatar/ChangeAvatar")
        .Field("prefabSource", &TutorialActionChangeAvatar::prefabSource);
}

void TutorialActionChangeAvatar::Begin() {
    if (const Ref<EntityAvatar> avatar = EntityAvatar::Instance())
        avatar->SetViewObjectSource(EntityDatabase::Instance()->Get(prefabSource));
    // Completes without a main avatar too, so that the tutorial isn't held up.
    Complete();
}

bool AvatarIsControlled::OnCheck() {
    const Ref<EntityAvatarView> view = AgentAs<EntityAvatarView>();
    return view && view->IsControlled();
}

void AvatarIsControlled::OnEnable() {
    const Ref<EntityAvatarView> view = AgentAs<EntityAvatarView>();
    const Ref<EntityAvatar> avatar = view ? view->Owner() : nullptr;
    // Without an avatar there is no event to subscribe to, and OnCheck alone decides.
    if (!avatar) return;
    subscriptions.Add(avatar->OnTeleport, this, [this] { ReportTrueOnce(); });
    subscriptions.Add(EntityAvatar::OnInteractionBegin, this, [this, avatar](InteractionHandle& handle) {
        // The event is raised for all avatars, so the handle's owner tells whether this one is
        // meant.
        if (handle.Owner == avatar) ReportTrueOnce();
    });
}

}  // namespace Tolvar::SDK
