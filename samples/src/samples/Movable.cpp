/*
 * Makes a map object draggable after a charged tap and restricts it to free nodes with the normal
 * tag. The map is asked to start the drag, and the drag callbacks then raise the view or set it
 * down again. Only the view below the scale root is moved here, not the object itself.
 */
#include "samples/Movable.h"

#include "core/runtime/Effects.h"
#include "engine/animation/Tweens.h"
#include "engine/drawing/SpriteView.h"
#include "world/map/Map.h"

namespace Samples {

using Tolvar::SDK::Map;
using Tolvar::SDK::Node;

namespace {

struct OnFreeGrass final : Tolvar::SDK::INodeChecker {
    bool IsAvailable(const Tolvar::SDK::IMapObject& object, const Node& node) const override {
        return node.Tags() == Node::Tag::Normal && node.IsFree(&object);
    }
};

}  // namespace

void Movable::Describe(TypeBuilder<Movable>& type) { type.Name("Samples.Movable").Base<MapCollider>(); }

std::vector<const Tolvar::SDK::INodeChecker*> Movable::GetNodeCheckers() const {
    // Static, because the returned pointer must stay valid after the call.
    static const OnFreeGrass checker;
    return {&checker};
}

void Movable::OnTapCharged() {
    MapCollider::OnTapCharged();
    Map::Instance()->StartDrag(*this);
}

void Movable::OnDragStart() {
    PlayReflexion();
    MoveView({0, 0.4f, 0}, 1000);
}

void Movable::OnDragEnd() {
    PlayReflexion();
    MoveView({}, 0);
    Tolvar::SDK::Effects::Play(Position(), "DustSmall");
}

void Movable::MoveView(Vec3 place, int order) {
    auto& tween = ScaleRoot()->FindOrAdd<PositionTween>();
    // Starts from the current position, so a drop during the lift doesn't make the view jump.
    tween.SetStages({ScaleRoot()->LocalPosition(), place});
    tween.SetDuration(0.12f);
    tween.SetEase(Ease::easeOutQuad);
    tween.Reset();
    tween.PlayForward();
    // The dragged view sorts at 1000, and returns to 0 when dropped.
    ScaleRoot()->Find<SpriteView>()->SetSortingOrder(order);
}

}  // namespace Samples
