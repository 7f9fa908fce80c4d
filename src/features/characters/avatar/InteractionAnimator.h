#pragma once

#include "characters/avatar/InteractionAnimation.h"
#include "entities/base/IInteractionTagProvider.h"

namespace Tolvar::SDK {

/// Builds the scripts for one kind of interaction. The avatar's view asks the first animator that accepts both the
/// handle and the target. Derive from InteractionAnimatorOf.
class InteractionAnimator : public Counted {
public:
    static void Describe(TypeBuilder<InteractionAnimator>& type);

    /// Both are set from before Init until after DeInit.
    Ref<EntityAvatar> Owner;
    Ref<EntityAvatarView> View;

    virtual void Init() {}
    virtual void DeInit() {}

    virtual bool CanInteract(const InteractionHandle& /*handle*/) const { return true; }
    virtual bool CanInteract(const InteractionTarget& target) const { return static_cast<bool>(target); }
    /// Returns the script, or null if the interaction should take effect at once.
    virtual Shared<InteractionAnimation> Interact(InteractionHandle& handle, const InteractionTarget& target) = 0;

protected:
    [[noreturn]] static void RejectType(const Tracked* given, const std::type_info& wanted);
};

/// An animator for handles of class THandle and targets of class TTarget.
template<class THandle, class TTarget = Tracked>
class InteractionAnimatorOf : public InteractionAnimator {
public:
    bool CanInteract(const InteractionHandle& handle) const final {
        return dynamic_cast<const THandle*>(&handle) != nullptr;
    }
    bool CanInteract(const InteractionTarget& target) const final {
        const Ref<TTarget> typed = TargetAs<TTarget>(target);
        return typed && Accepts(*typed);
    }
    /// Throws if the handle or the target is of another class.
    Shared<InteractionAnimation> Interact(InteractionHandle& handle, const InteractionTarget& target) final {
        auto* const typedHandle = dynamic_cast<THandle*>(&handle);
        const Ref<TTarget> typedTarget = TargetAs<TTarget>(target);
        if (typedHandle == nullptr) RejectType(&handle, typeid(THandle));
        if (!typedTarget) RejectType(target.Get(), typeid(TTarget));
        return Animate(*typedHandle, *typedTarget);
    }

protected:
    virtual bool Accepts(const TTarget& /*target*/) const { return true; }
    virtual Shared<InteractionAnimation> Animate(THandle& handle, TTarget& target) = 0;
};

/// Returns a script in which the avatar walks up to `entity`, runs `onArrival` and applies the handle's effect. The
/// entity ignores taps meanwhile.
Shared<InteractionAnimation> MakeEntityScript(InteractionHandle& handle, EntityBase& entity,
                                              InteractionAnimation::AnimationRoutineDelegate onArrival);

/// A work animation of the avatar, and the limits on how long it holds the interaction, in seconds.
struct AvatarWork {
    std::string animation;  // If it is blank, the interaction takes effect on arrival.
    float minDuration = 0, maxDuration = 100;

    /// Reports the avatar's arrival at `entity` and plays the animation.
    static Routine<> Perform(AvatarWork work, Ref<EntityAvatarView> view, Ref<EntityBase> entity);
    /// Returns the script of MakeEntityScript that performs this work on arrival.
    Shared<InteractionAnimation> MakeScript(InteractionHandle& handle, EntityBase& entity) const;
};

/// Works on an entity with an animation that is chosen by the entity's record or category.
class InteractionAnimatorEntity : public InteractionAnimatorOf<InteractionHandle, EntityBase> {
public:
    static void Describe(TypeBuilder<InteractionAnimatorEntity>& type);

    struct EntityFilter {
        static void Describe(TypeBuilder<EntityFilter>& type);
        bool IsMatched(const EntityData& data) const;
        bool IsMatched(int id) const;

        std::vector<Ref<EntityData>> Entities;
        std::vector<StringHashed> Categories;
    };
    struct EntityAnimation {
        static void Describe(TypeBuilder<EntityAnimation>& type);

        std::optional<std::string> AnimationName;  // If it is omitted, the default animation plays.
        EntityFilter Filter;
    };

    /// These return an empty string if no animation should play.
    std::string GetAnimation(const EntityData& data) const;
    std::string GetAnimation(int id) const;

protected:
    Shared<InteractionAnimation> Animate(InteractionHandle& handle, EntityBase& target) override;

    std::vector<EntityAnimation> animations;
    std::string animationDefault;
    float minDuration = 0, maxDuration = 100;
};

/// Works on an entity with an animation that is chosen by the entity's interaction tag.
class InteractionAnimatorTag final : public InteractionAnimatorOf<InteractionHandle, IInteractionTagProvider> {
public:
    static void Describe(TypeBuilder<InteractionAnimatorTag>& type);

    struct TagAnimation {
        static void Describe(TypeBuilder<TagAnimation>& type);

        std::optional<std::string> AnimationName;  // If it is omitted, the default animation plays.
        std::string Tag;
    };

    /// Returns an empty string if no animation should play.
    std::string GetAnimation(std::string_view tag) const;

private:
    bool Accepts(const IInteractionTagProvider& target) const override;
    Shared<InteractionAnimation> Animate(InteractionHandle& handle, IInteractionTagProvider& target) override;

    std::vector<TagAnimation> animations;
    std::string animationDefault;
    float minDuration = 0, maxDuration = 100;
};

}  // namespace Tolvar::SDK
