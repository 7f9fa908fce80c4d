#include "engine/animation/Tweens.h"

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Opacity.h"
#include "engine/canvas/Rect.h"
#include "engine/canvas/WorldLabel.h"
#include "engine/drawing/MeshView.h"
#include "engine/drawing/SpriteView.h"

namespace Engine {

namespace {

// Hands the first component that has a colour to the visitor.
template<class F>
void VisitColored(const SceneObject& object, F&& visit) {
    if (const Ref<Graphic> graphic = object.Find<Graphic>()) return visit(*graphic);
    if (const Ref<SpriteView> sprite = object.Find<SpriteView>()) return visit(*sprite);
    if (const Ref<MeshView> mesh = object.Find<MeshView>()) return visit(*mesh);
    if (const Ref<WorldLabel> label = object.Find<WorldLabel>()) return visit(*label);
}

Color ColorOf(const SceneObject& object) {
    Color color;
    VisitColored(object, [&](const auto& colored) { color = colored.GetColor(); });
    return color;
}

void SetColorOf(const SceneObject& object, Color color) {
    VisitColored(object, [&](auto& colored) { colored.SetColor(color); });
}

}  // namespace

void ScaleTween::Describe(TypeBuilder<ScaleTween>& type) {
    type.Name("ScaleTween").Base<Tween>().Field("stages", &ScaleTween::stages);
}
Vec3 ScaleTween::Value() const { return GetObject().LocalScale(); }
void ScaleTween::SetValue(Vec3 scale) { GetObject().SetLocalScale(scale); }

void PositionTween::Describe(TypeBuilder<PositionTween>& type) {
    type.Name("PositionTween").Base<Tween>().Field("stages", &PositionTween::stages);
}
Vec3 PositionTween::Value() const { return GetObject().LocalPosition(); }
void PositionTween::SetValue(Vec3 position) { GetObject().SetLocalPosition(position); }

void ColorTween::Describe(TypeBuilder<ColorTween>& type) {
    type.Name("ColorTween").Base<Tween>().Field("stages", &ColorTween::stages);
}
Color ColorTween::Value() const { return ColorOf(GetObject()); }
void ColorTween::SetValue(Color color) { SetColorOf(GetObject(), color); }

void AlphaTween::Describe(TypeBuilder<AlphaTween>& type) {
    type.Name("AlphaTween").Base<Tween>().Field("stages", &AlphaTween::stages);
}

float AlphaTween::Value() const {
    const Ref<Opacity> opacity = Find<Opacity>();
    return opacity ? opacity->Value() : ColorOf(GetObject()).a;
}

void AlphaTween::SetValue(float alpha) {
    if (const Ref<Opacity> opacity = Find<Opacity>()) return opacity->Set(alpha);
    SetColorOf(GetObject(), ColorOf(GetObject()).WithAlpha(alpha));
}

void AnchorTween::Describe(TypeBuilder<AnchorTween>& type) {
    type.Name("AnchorTween").Base<Tween>().Field("stages", &AnchorTween::stages);
}

Vec2 AnchorTween::Value() const {
    const Rect* rect = Rect::Of(&GetObject());
    return rect != nullptr ? rect->Pivot() : Vec2();
}

void AnchorTween::SetValue(Vec2 anchor) {
    Rect* rect = Rect::Of(&GetObject());
    if (rect == nullptr) return;
    rect->SetPivot(anchor);
    rect->SetAnchors(anchor, anchor);
}

}  // namespace Engine
