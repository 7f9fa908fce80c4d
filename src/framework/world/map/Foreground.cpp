#include "world/map/Foreground.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/drawing/SortGroup.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

constexpr int AboveOthers = 1000;

Ref<SortGroup> group;            // Draws all parts of the object as one unit.
std::optional<int> orderBefore;  // Set if the object had the group already.

// Returns whether the picture of another object covers the ground on which this one stands.
bool IsHidden(const SceneObject& object) {
    const Vec3 place = object.Position();
    const Node* const node = Map::IsInitialized() ? Map::Instance()->At(place) : nullptr;
    return node != nullptr && std::ranges::any_of(node->Objects(), [&](const Node::NodeElement& element) {
               return element.Object && !element.IsGroundLevel() && &element.Object->GetObject() != &object &&
                      element.CollisionChecker && element.CollisionChecker(place);
           });
}

void Release() {
    const Ref<SortGroup> released = std::exchange(group, nullptr);
    if (released) orderBefore ? released->SetSortingOrder(*orderBefore) : released->DestroyNow();
}

void ReleaseUnless(const Ref<SceneObject>& tapped) {
    if (group && (!tapped || (tapped != &group->GetObject() && !tapped->IsBelow(group->GetObject())))) Release();
}

}  // namespace

void Foreground::Init() {
    Map::OnClick.Add<&ReleaseUnless>();
    Map::OnModeChanged.Add<&Release>();  // A lifted object is drawn above the others anyway.
}

void Foreground::Reset() { group = nullptr; }

void Foreground::Bring(SceneObject& object) {
    if (Object() == &object) return;
    Release();
    if (!IsHidden(object)) return;
    group = object.Find<SortGroup>();
    orderBefore = group ? std::optional(group->SortingOrder()) : std::nullopt;
    if (!group) group = &object.Add<SortGroup>();
    group->SetSortingOrder(AboveOthers);
}

Ref<SceneObject> Foreground::Object() { return group ? Ref<SceneObject>(&group->GetObject()) : nullptr; }

}  // namespace Tolvar::SDK
