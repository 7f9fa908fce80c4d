/*
 * Turns taps on the map and contacts with trigger shapes into walks and interactions of the
 * avatar. Clicked cancels what the avatar is doing, then tries to interact with a tapped object or
 * lets GoToward walk to a tapped place. GoToward leaves the destination in targetPoint, by which
 * HandleContact tells a trigger at the goal from one on the way. Both taps and contacts reach the
 * avatar through TryInteractWith, and activatedCollider keeps one stay in a trigger from counting
 * twice.
 */
#include "characters/avatar/EntityAvatarViewController.h"

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "characters/events/MapEvent.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/Shape.h"
#include "engine/time/Time.h"
#include "units/appearance/UnitAppearance.h"
#include "units/walking/Unit.h"
#include "world/bubbles/Bubble.h"
#include "world/camera/GameCamera.h"
#include "world/map/LayersManager.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

// The order decides if an object has several of these components. An appearance settles the matter
// even if its Owner is null, and a bubble stands for an event above it in the hierarchy.
InteractionTarget TargetBehind(const SceneObject& object) {
    if (const Ref<MapEvent> event = object.Find<MapEvent>()) return event;
    if (const Ref<IEventAppearance> appearance = object.Find<IEventAppearance>()) return appearance->Owner;
    if (const Ref<EntityView> entityView = object.Find<EntityView>()) return entityView;
    return object.Find<Bubble>() ? object.FindAbove<MapEvent>(Search::All) : nullptr;
}

}  // namespace

void EntityAvatarViewController::Describe(TypeBuilder<EntityAvatarViewController>& type) {
    type.Base<Component>()
        .Field("touchEventMaks", &EntityAvatarViewController::touchEventMaks)
        .Field("keepDistance", &EntityAvatarViewController::keepDistance)
        .Field("unit", &EntityAvatarViewController::view);
}

void EntityAvatarViewController::OnCreate() {
    if (!view) view = Find<EntityAvatarView>();
    auto& contacts = GetObject().FindOrAdd<Contacts>();
    contacts.OnTouch.Add<&EntityAvatarViewController::HandleContact>(this);
    contacts.OnLeave.Add(this, [this](Ref<Shape> area) {
        // Leaving some other, overlapping shape must not make the current one count again.
        if (area == activatedCollider) activatedCollider = nullptr;
    });
}

// The grace period in HandleContact starts anew each time the component is enabled.
void EntityAvatarViewController::OnEnable() { spawnTime = Time::Now(); }

void EntityAvatarViewController::Init(EntityBase& entity, const EntityData&) {
    SetEnabled(dynamic_cast<EntityAvatar*>(&entity) != nullptr);
    if (IsEnabled()) Map::OnClick.Add<&EntityAvatarViewController::Clicked>(this);
}

void EntityAvatarViewController::Clicked(Ref<SceneObject> target, bool clicksAllowed) {
    if (!clicksAllowed || !IsActiveAndEnabled() || !view->Owner()) return;
    // The cancel has to come first, because TryInteractWith refuses while the avatar is busy.
    view->Owner()->CancelInteractAll();
    if (!target) return GoToward(GameCamera::PointMouse());

    // Without a destination on the ground, HandleContact no longer holds back triggers that the
    // avatar touches on its way.
    targetPoint.reset();
    // The target is tested again because the interaction may have destroyed it, and its position
    // is read next.
    if (GameCamera::CheckClickAllowed(target, false) && TryInteractWith(*target) && target)
        OnTargetPosition.Raise(target->Position(), target);
}

void EntityAvatarViewController::GoToward(Vec3 point) {
    constexpr float AnyDistance = 999;
    const std::optional<Vec3> onMesh = Navigation::Nearest(point, AnyDistance);
    if (!onMesh) return;
    const std::optional<Vec3> stop = keepDistance > 0 ? FindStop(point, *onMesh) : onMesh;
    targetPoint = stop.value_or(point);
    if (stop) {
        view->Unit()->Move(*stop);
        // A new walk lets the trigger in which the avatar stands count again.
        activatedCollider = nullptr;
    } else {
        // No stop means that the avatar is near enough already or that no suitable path was found.
        // It then stays and only turns to the point.
        view->Stop();
        view->Appearance()->TurnToward(point);
    }
    OnTargetPosition.Raise(point, nullptr);
}

std::optional<Vec3> EntityAvatarViewController::FindStop(Vec3 point, Vec3 destination) const {
    const Vec3 position = GetObject().Position();
    NavPath path;
    if (Distance(position, point) <= keepDistance || !Navigation::FindPath(position, destination, path))
        return std::nullopt;
    // The segments are searched from the end of the path, so the stop nearest to the destination
    // is found first. With three corners, the pairs are 2 and 1, then 1 and 0.
    for (size_t i = path.corners.size(); i > 1; --i) {
        if (const std::optional<Vec3> stop = CircleLine(point, keepDistance, path.corners[i - 1], path.corners[i - 2]))
            return stop;
    }
    return std::nullopt;
}

std::optional<Vec3> EntityAvatarViewController::CircleLine(Vec3 center, float radius, Vec3 from, Vec3 to) {
    const Vec3 along = to - from, offset = from - center;
    // These are the coefficients of a quadratic equation for t in from + along * t. For a sphere
    // of radius 1 around 0 and a line from x = 4 to x = 0, a is 16, b is -32 and c is 15. The
    // solutions are 0.75 and 1.25; the first is nearer to 0.5, so the result is x = 4 - 4 * 0.75 =
    // 1.
    const float a = along.SquaredLength(), b = 2 * Dot(offset, along), c = offset.SquaredLength() - radius * radius;
    const float discriminant = b * b - 4 * a * c;
    // Two equal points give no direction and would cause a division by zero below. A negative
    // discriminant means that the line misses the sphere.
    if (a == 0 || discriminant < 0) return std::nullopt;
    const float first = (-b - std::sqrt(discriminant)) / (2 * a), second = (std::sqrt(discriminant) - b) / (2 * a);
    return from + along * (std::abs(first - 0.5f) < std::abs(second - 0.5f) ? first : second);
}

bool EntityAvatarViewController::TryInteractWith(SceneObject& object) {
    const Ref<EntityAvatar> avatar = EntityAvatar::Instance();
    return avatar && !avatar->IsBusy() && avatar->InteractWith(TargetBehind(object)).State();
}

void EntityAvatarViewController::HandleContact(Shape& area) {
    constexpr double GraceSeconds = 0.25;
    SceneObject& object = area.GetObject();
    if (!IsActiveAndEnabled() || !area.IsTrigger() || activatedCollider == &area) return;
    if (!LayersManager::IsInLayerMask(&object, touchEventMaks)) return;
    // On the way to a place, a trigger counts only if it contains the destination and the avatar
    // has come to rest.
    if (targetPoint && (!area.WorldBounds().Contains(*targetPoint) || view->Unit()->IsMoving())) return;

    // An ignored trigger is still stored as activated, so an avatar that appears inside one has to
    // leave it before it can set it off. A refused interaction stores nothing, so the next touch
    // tries again.
    const bool isIgnored = Time::Now() - spawnTime < GraceSeconds || GameCamera::IsRestricted(Restrictions::Clicks);
    if (!isIgnored && !TryInteractWith(object)) return;
    activatedCollider = &area;
    OnTargetPosition.Raise(object.Position(), &object);
}

}  // namespace Tolvar::SDK
