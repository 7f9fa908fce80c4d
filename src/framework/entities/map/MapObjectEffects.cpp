/*
 * Plays a map object's scale bounces and the lift and landing of a drag. Bounces are scale tweens
 * built around `baseScale`. A drag keeps one tweener in `lifting`: before it starts, the looks of
 * the parts and the place of the first child are saved, its steps fade and raise them, and its
 * return to the lower end restores them and drops the tweener. A non-null `lifting` therefore
 * means that saved looks are waiting to be put back.
 */
#include "core/extensions/ExVectors.h"
#include "engine/drawing/MeshView.h"
#include "engine/drawing/SortGroup.h"
#include "engine/drawing/SpriteView.h"
#include "entities/map/ComponentMapObject.h"
#include "presentation/tweeners/FloatLinearTweener.h"
#include "presentation/tweeners/TweenScale.h"

/// The animations of MapObject: appearing, reacting to taps and being lifted.
namespace Tolvar::SDK {

namespace {

// A part that is neither sprite nor mesh yields a default colour, which SetColor ignores for the
// same kinds.
Color ColorOf(Sortable& part) {
    if (auto* sprite = Type::Cast<SpriteView>(&part)) return sprite->GetColor();
    if (auto* mesh = Type::Cast<MeshView>(&part)) return mesh->GetColor();
    return {};
}

void SetColor(Sortable& part, Color color) {
    if (auto* sprite = Type::Cast<SpriteView>(&part)) {
        sprite->SetColor(color);
    } else if (auto* mesh = Type::Cast<MeshView>(&part)) {
        mesh->SetColor(color);
    }
}

/// Whether `part` is sorted on its own, rather than inside a sort group of `object`.
bool StandsForItself(const Sortable& part, const SceneObject& object) {
    const SortGroup* const group = part.Group();
    return group == nullptr || !(&group->GetObject() == &object || group->GetObject().IsBelow(object));
}

}  // namespace

// Bounce and squash ---------------------------------------------------------------------------------------------------

void MapObject::PlayAppearance() { PlayStages(is2DRoot ? Vec3{0.2f, 0.2f, 1} : Vec3{1, 1, 1}); }
void MapObject::Pump() { PlayStages({1, 1, 1}); }

void MapObject::PlayStages(Vec3 firstStage) {
    const auto stage = [&](float across, float up) {
        // Weakens a stage towards no scaling: with an `animationKoef` of 0.5, stage(1.1, 0.8)
        // gives 1.05 across and 0.9 up. A flat picture keeps z at 1.
        return Lerp(Vec3{1, 1, 1}, Vec3{across, up, is2DRoot ? 1 : across}, animationKoef);
    };
    TweenScaleMulti::Begin(*scalingRoot, 0.3f, baseScale,
                           {firstStage, stage(1.1f, 0.8f), stage(0.95f, 1.1f), {1, 1, 1}});
}

void MapObject::StartSquash(const Ref<SceneObject>& part) {
    TweenScaleSquash::Begin(part ? *part : *scalingRoot, 2, baseScale,
                            {{1, 1, 1}, {1.05f, 0.95f, 1.05f}, {0.95f, 1.05f, 0.95f}, {1, 1, 1}});
}

void MapObject::StopSquash(const Ref<SceneObject>& part) { TweenScaleSquash::Stop(part ? *part : *scalingRoot); }

// The object may have been disabled in the middle of a bounce.
void MapObject::ResetScale() {
    // The sign keeps a mirrored object mirrored: a base of (1, 1, 1) and a current scale of (-1.1,
    // 0.8, 1) give (-1, 1, 1).
    if (scalingRoot) scalingRoot->SetLocalScale(baseScale * ExVectors::Sign(scalingRoot->LocalScale()));
}

// Dragging ------------------------------------------------------------------------------------------------------------

void MapObject::OnDragStart() {
    Pump();
    if (GetObject().Children().empty()) return;
    // If the object is still being lowered, the existing tween is reversed.
    if (!lifting) {
        // Saving again while the object is being lowered would record the raised position and
        // faded colours as the originals.
        lifted = GetObject().Children().front();
        liftedFrom = lifted->LocalPosition();
        TakeLooks();
        lifting = &GetObject().Add<FloatLinearTweener>();
        lifting->Set(1, 1, 0.6f, 2.5f, 2.5f, Bind<&MapObject::ShowLifted>(this), Bind<&MapObject::NoteLifted>(this));
    }
    lifting->PlayForward();
}

void MapObject::SelectSkipToEnd() {
    if (lifting) lifting->value = lifting->to;
}

void MapObject::OnDragEnd() {
    if (lifting) lifting->PlayReverse();
}

// Draws the parts above everything else on the map, keeping their relative order.
void MapObject::TakeLooks() {
    for (const Ref<Sortable>& part : GetObject().FindAllBelow<Sortable>(Search::All)) {
        const SortingLayer layer = part->GetSortingLayer();
        // Saved before the check below, because ShowLifted fades the skipped parts too.
        looks.push_back({part, layer, part->SortingOrder(), ColorOf(*part)});
        if (layer > SortingLayer::Objects || !StandsForItself(*part, GetObject())) continue;
        const int layersBelow = static_cast<int>(layer) - static_cast<int>(SortingLayer::Ground);
        part->SetSortingLayer(SortingLayer::Objects);
        // Keeps the former layers apart: order 7 becomes 107 on Ground and 207 one layer up. This
        // holds while the orders within a layer span less than 100.
        part->SetSortingOrder((layersBelow + 1) * 100 + part->SortingOrder());
    }
}

void MapObject::ShowLifted(float value) {
    constexpr Vec3 Height{0, 0.5f, 0};
    // At value 1 the parts have their saved alpha and position. At 0.6 the strength is 0.36, so
    // alpha falls to 36% and the raise is 0.5 * 0.64 = 0.32.
    const float strength = value * value;
    for (const Look& look : looks) {
        if (look.part) SetColor(*look.part, look.color.WithAlpha(look.color.a * strength));
    }
    if (lifted && data && data->RaiseWhenDrag) lifted->SetLocalPosition(liftedFrom + Height * (1 - strength));
}

void MapObject::NoteLifted(bool isUp) {
    if (isUp) return;
    PutDown();
    Pump();
}

void MapObject::PutDown() {
    if (!lifting) return;
    // TakeLooks appends, so the list has to be emptied before the next drag.
    for (const Look& look : std::exchange(looks, {})) {
        if (!look.part) continue;
        look.part->SetSortingLayer(look.layer);
        look.part->SetSortingOrder(look.order);
        SetColor(*look.part, look.color);
    }
    if (lifted) lifted->SetLocalPosition(liftedFrom);
    lifting->Destroy();
    lifting = nullptr;
}

}  // namespace Tolvar::SDK
