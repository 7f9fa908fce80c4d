/*
 * Builds the scripts by which an avatar walks up to an entity, plays an animation there and then
 * interacts with it. InteractionAnimatorEntity chooses the animation by the entity's data and
 * InteractionAnimatorTag by the target's tag; both put it into an AvatarWork and call MakeScript.
 * MakeEntityScript joins the walk, the work and the final action. The walk starts by making the
 * entity unclickable and the action undoes that, so the two have to stay paired.
 */
#include "characters/avatar/InteractionAnimator.h"

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "engine/text/Utf8.h"
#include "engine/time/Time.h"
#include "entities/map/ComponentMapObject.h"
#include "units/appearance/UnitAppearance.h"

namespace Tolvar::SDK {

namespace {

Routine<> WalkUpAndWork(Ref<EntityAvatarView> view, Ref<EntityBase> entity,
                        InteractionAnimation::AnimationRoutineDelegate onArrival) {
    constexpr uint8_t HighestPriority = 255;
    if (const auto footprint = entity->GetData<ComponentMapObjectData>()) {
        // The setting is made in the avatar's name, and the action in MakeEntityScript takes it
        // back in the name of the handle's Owner. Both must be the same avatar.
        footprint->IsClickableSet(view->Owner(), false, HighestPriority);
    }
    // WalkUpTo also ends if the entity can't be reached, and the work is then done where the
    // avatar stands. The entity may disappear during the walk, hence the test after it.
    co_await view->WalkUpTo(entity);
    if (entity) co_await onArrival(*view);
}

}  // namespace

void InteractionAnimator::Describe(TypeBuilder<InteractionAnimator>& type) {
    type.Name("Tolvar.SDK.PlayerAvatar.InteractionAnimator");
}

// This never returns. A null object is reported as "null", since it has no type to name.
void InteractionAnimator::RejectType(const Tracked* given, const std::type_info& wanted) {
    throw std::invalid_argument(fmt::format("{} is supposed to be of type {}",
                                            given != nullptr ? Type::Of(*given).Name() : "null",
                                            Type::OfClass(wanted).Name()));
}

Routine<> AvatarWork::Perform(AvatarWork work, Ref<EntityAvatarView> view, Ref<EntityBase> entity) {
    // This comes before the test for an animation, so it also happens for work that has none.
    AvatarIntermediaryController::ComeInToTarget(*view->Owner(), entity);
    if (work.animation.empty()) co_return;

    const Ref<UnitAppearance> appearance = view->Appearance();
    appearance->TriggerState(work.animation);
    // The time left is read a frame after the trigger, so that the appearance can switch to the
    // new animation first.
    co_await Frame();
    const float length = appearance->CurrentAnimationTimeLeft();
    // The frame spent above is taken off the wait. With limits of 1 and 3 seconds, an animation of
    // 0.5 seconds holds the avatar for 1, one of 2 seconds for 2, and one of 5 seconds for 3.
    co_await Seconds(Clamp(length, work.minDuration, work.maxDuration) - Time::Delta());
    if (length < work.maxDuration) {
        appearance->OnStop();
    } else {
        // The script moves on while a long animation plays out. With 5 seconds and a maximum of 3,
        // the appearance is stopped 2 seconds later, unless a walk begins or ends before that and
        // makes the stop needless.
        view->CallTimeoutWhileIdle(length - work.maxDuration, Bind<&UnitAppearance::OnStop>(appearance.Get()));
    }
}

Shared<InteractionAnimation> AvatarWork::MakeScript(InteractionHandle& handle, EntityBase& entity) const {
    // The work is copied because the script outlives this object, which is a temporary in both
    // Animate methods. A captured this pointer would dangle.
    return MakeEntityScript(handle, entity, [work = *this, target = Ref(&entity)](EntityAvatarView& view) {
        return Perform(work, &view, target);
    });
}

Shared<InteractionAnimation> MakeEntityScript(InteractionHandle& handle, EntityBase& entity,
                                              InteractionAnimation::AnimationRoutineDelegate onArrival) {
    const Ref<EntityBase> target = &entity;
    const auto before = [target, onArrival](EntityAvatarView& view) { return WalkUpAndWork(&view, target, onArrival); };
    // InteractionAnimation runs the action on a cancel too, so this is the place where the entity
    // becomes clickable again in either case.
    const auto action = [target, used = Ref(&handle), avatar = handle.Owner](bool isCancelled) {
        if (isCancelled) {
            avatar->Stop();
        } else if (target && !target->IsDestroyed()) {
            used->Interact(target);
        }
        // The target is tested a second time because the interaction itself may have destroyed it.
        const auto footprint = target && !target->IsDestroyed() ? target->GetData<ComponentMapObjectData>() : nullptr;
        if (footprint) footprint->IsClickableReset(avatar);
    };
    return MakeShared<InteractionAnimation>(before, action);
}

// InteractionAnimatorEntity -------------------------------------------------------------------------------------------

void InteractionAnimatorEntity::Describe(TypeBuilder<InteractionAnimatorEntity>& type) {
    type.Base<InteractionAnimator>()
        .Field("animations", &InteractionAnimatorEntity::animations)
        .Field("animationDefault", &InteractionAnimatorEntity::animationDefault)
        .Field("minDuration", &InteractionAnimatorEntity::minDuration)
        .Field("maxDuration", &InteractionAnimatorEntity::maxDuration);
}

void InteractionAnimatorEntity::EntityFilter::Describe(TypeBuilder<EntityFilter>& type) {
    type.Field("Entities", &EntityFilter::Entities).Field("Categories", &EntityFilter::Categories);
}

void InteractionAnimatorEntity::EntityAnimation::Describe(TypeBuilder<EntityAnimation>& type) {
    type.Field("AnimationName", &EntityAnimation::AnimationName).Field("Filter", &EntityAnimation::Filter);
}

bool InteractionAnimatorEntity::EntityFilter::IsMatched(const EntityData& data) const {
    // A listed entity matches only if it is the very same data object, while categories are
    // compared by hash. A filter with both lists empty matches nothing.
    return std::ranges::any_of(Entities, [&](const Ref<EntityData>& listed) { return listed == &data; }) ||
           std::ranges::any_of(Categories,
                               [&](const StringHashed& listed) { return listed.Hash() == data.Category(); });
}

bool InteractionAnimatorEntity::EntityFilter::IsMatched(int id) const {
    const Ref<EntityData> data = EntityDatabase::Instance()->Get(id);
    // An id that the database doesn't know matches no filter.
    return data && IsMatched(*data);
}

// The first entry whose filter matches wins, so special entries have to stand before general ones.
// An entry without a name falls back to the default. The name is trimmed, so one of mere spaces
// means that Perform plays nothing.
std::string InteractionAnimatorEntity::GetAnimation(const EntityData& data) const {
    const auto found =
        std::ranges::find_if(animations, [&](const EntityAnimation& entry) { return entry.Filter.IsMatched(data); });
    return std::string(
        Utf8::Trim(found != animations.end() ? found->AnimationName.value_or(animationDefault) : animationDefault));
}

std::string InteractionAnimatorEntity::GetAnimation(int id) const {
    const Ref<EntityData> data = EntityDatabase::Instance()->Get(id);
    // An unknown id gets the default animation rather than an error.
    return data ? GetAnimation(*data) : std::string(Utf8::Trim(animationDefault));
}

Shared<InteractionAnimation> InteractionAnimatorEntity::Animate(InteractionHandle& handle, EntityBase& target) {
    // The handle is told before the script exists, and so before the avatar starts to walk.
    handle.OnBeforeInteractAnimation(&target);
    return AvatarWork{GetAnimation(target.EntityData()), minDuration, maxDuration}.MakeScript(handle, target);
}

// InteractionAnimatorTag ----------------------------------------------------------------------------------------------

void InteractionAnimatorTag::Describe(TypeBuilder<InteractionAnimatorTag>& type) {
    type.Base<InteractionAnimator>()
        .Field("animations", &InteractionAnimatorTag::animations)
        .Field("animationDefault", &InteractionAnimatorTag::animationDefault)
        .Field("minDuration", &InteractionAnimatorTag::minDuration)
        .Field("maxDuration", &InteractionAnimatorTag::maxDuration);
}

void InteractionAnimatorTag::TagAnimation::Describe(TypeBuilder<TagAnimation>& type) {
    type.Field("AnimationName", &TagAnimation::AnimationName).Field("Tag", &TagAnimation::Tag);
}

std::string InteractionAnimatorTag::GetAnimation(std::string_view tag) const {
    // The tag has to match exactly, and the first of several equal tags wins. As above, a missing
    // entry or name leads to the default.
    const auto found = std::ranges::find(animations, tag, &TagAnimation::Tag);
    return std::string(
        Utf8::Trim(found != animations.end() ? found->AnimationName.value_or(animationDefault) : animationDefault));
}

bool InteractionAnimatorTag::Accepts(const IInteractionTagProvider& target) const {
    // A tag alone isn't enough: the script walks to an entity, so the provider must be one as
    // well.
    return !Utf8::Trim(target.InteractionTag()).empty() && dynamic_cast<const EntityBase*>(&target) != nullptr;
}

Shared<InteractionAnimation> InteractionAnimatorTag::Animate(InteractionHandle& handle,
                                                             IInteractionTagProvider& target) {
    auto* const entity = dynamic_cast<EntityBase*>(&target);
    // Without an entity there is no script, and EntityAvatarView::Interact passes the null on to
    // its caller.
    if (entity == nullptr) return nullptr;
    handle.OnBeforeInteractAnimation(entity);
    return AvatarWork{GetAnimation(target.InteractionTag()), minDuration, maxDuration}.MakeScript(handle, *entity);
}

}  // namespace Tolvar::SDK
