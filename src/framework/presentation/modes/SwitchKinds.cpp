/*
 * Carries out the single changes that modes are made of. Unless its data holds a default state, a
 * ModeSwitcher builds one from GetDefault, and it applies those entries before the mode's own.
 * Entries that switch objects or components serve as their own default and go by isDefault; those
 * for one sprite, colour or material return a copy with the present look. The others offer no
 * default, so their effect stays until something else changes it.
 */
#include "presentation/modes/SwitchKinds.h"

#include <ranges>

#include "core/localisation/UILocale.h"
#include "engine/animation/StateAnimator.h"
#include "engine/animation/Tween.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Writing.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/SpriteView.h"

namespace Tolvar::SDK {

namespace {

// Passes the object's visual component to the visitor: a V in the world, or else a G in the UI.
template<class V, class G, class F>
bool VisitView(const Ref<SceneObject>& object, F&& visit) {
    // The result tells GetDefault whether there was a look to record. If an object has both kinds
    // of component, only the first kind is visited. The visitor must accept either type, hence the
    // generic lambdas below.
    if (!object) return false;
    if (const Ref<V> view = object->Find<V>()) {
        visit(*view);
    } else if (const Ref<G> graphic = object->Find<G>()) {
        visit(*graphic);
    } else {
        return false;
    }
    return true;
}

}  // namespace

void SwitchObjects::Describe(TypeBuilder<SwitchObjects>& type) {
    type.Name("Tolvar.SDK.SwitchObjects").Field("Objects", &SwitchObjects::objects);
}

// The same entry serves both passes. With captured defaults, if one mode lists X and another Y,
// switching to the second hides X and Y with isDefault true, then shows Y with isDefault false.
void SwitchObjects::Apply(bool isDefault) {
    for (const Ref<SceneObject>& object : objects | std::views::reverse) {
        if (object) object->SetActive(!isDefault);
    }
}

void SwitchComponents::Describe(TypeBuilder<SwitchComponents>& type) {
    // Both names lead to the same member, so data with either spelling reaches it.
    type.Name("Tolvar.SDK.SwitchComponents")
        .Field("\u0421omponents", &SwitchComponents::components)  // a Cyrillic letter that looks like C
        .Field("Components", &SwitchComponents::components);
}

// In a full switch, a component that the new mode lists too is disabled by the default pass and
// then enabled again.
void SwitchComponents::Apply(bool isDefault) {
    for (const Ref<Component>& component : components) {
        if (component) component->SetEnabled(!isDefault);
    }
}

void SwitchLocale::Describe(TypeBuilder<SwitchLocale>& type) {
    type.Name("Tolvar.SDK.SwitchLocale").Field("Text", &SwitchLocale::text).Field("Tag", &SwitchLocale::tag);
}

// Fetches the text at each call, so setting the current mode again refreshes the label.
void SwitchLocale::Apply(bool) {
    if (text) text->SetText(tag.Text());
}

void SwitchUILocale::Describe(TypeBuilder<SwitchUILocale>& type) {
    type.Name("Tolvar.SDK.SwitchUILocale")
        .Field("Component", &SwitchUILocale::component)
        .Field("Tag", &SwitchUILocale::tag);
}

void SwitchUILocale::Apply(bool) {
    if (component) component->SetLocaleTag(tag);
}

void SwitchSprite::Describe(TypeBuilder<SwitchSprite>& type) {
    type.Name("Tolvar.SDK.SwitchSprite").Field("Image", &SwitchSprite::image).Field("Sprite", &SwitchSprite::sprite);
}

void SwitchSprite::Apply(bool) {
    VisitView<SpriteView, Image>(image, [&](auto& view) { view.SetSprite(sprite); });
}

// Copies the entry to keep its target, then replaces the sprite with the one shown now. Without a
// view there is nothing to restore, so it returns none.
Shared<ISwitchData> SwitchSprite::GetDefault() {
    const auto neutral = MakeShared<SwitchSprite>(*this);
    const auto note = [&](const auto& view) { neutral->sprite = view.GetSprite(); };
    return VisitView<SpriteView, Image>(image, note) ? neutral : nullptr;
}

void SwitchColor::Describe(TypeBuilder<SwitchColor>& type) {
    type.Name("Tolvar.SDK.SwitchColor").Field("Graphic", &SwitchColor::graphic).Field("Color", &SwitchColor::color);
}

void SwitchColor::Apply(bool) {
    VisitView<SpriteView, Graphic>(graphic, [&](auto& view) { view.SetColor(color); });
}

// If one mode turns a white graphic red and another turns it blue, both entries return a white
// copy. The two are equal, so the default state keeps one.
Shared<ISwitchData> SwitchColor::GetDefault() {
    const auto neutral = MakeShared<SwitchColor>(*this);
    const auto note = [&](const auto& view) { neutral->color = view.GetColor(); };
    return VisitView<SpriteView, Graphic>(graphic, note) ? neutral : nullptr;
}

void SwitchMaterial::Describe(TypeBuilder<SwitchMaterial>& type) {
    type.Name("Tolvar.SDK.SwitchMaterial")
        .Field("Graphic", &SwitchMaterial::graphic)
        .Field("Material", &SwitchMaterial::material);
}

// Looks for a Drawable rather than a SpriteView, so it also reaches other kinds of drawables.
void SwitchMaterial::Apply(bool) {
    VisitView<Drawable, Graphic>(graphic, [&](auto& view) { view.SetMaterial(material); });
}

Shared<ISwitchData> SwitchMaterial::GetDefault() {
    const auto neutral = MakeShared<SwitchMaterial>(*this);
    const auto note = [&](const auto& view) { neutral->material = view.GetMaterial(); };
    return VisitView<Drawable, Graphic>(graphic, note) ? neutral : nullptr;
}

void SwitchMaterials::Describe(TypeBuilder<SwitchMaterials>& type) {
    type.Name("Tolvar.SDK.SwitchMaterials")
        .Field("Parent", &SwitchMaterials::parent)
        .Field("Material", &SwitchMaterials::material);
}

void SwitchMaterials::Apply(bool) {
    if (!parent) return;
    // Unlike VisitView, this changes both kinds when both are found.
    for (const Ref<Drawable>& view : parent->FindAllBelow<Drawable>()) view->SetMaterial(material);
    for (const Ref<Graphic>& graphic : parent->FindAllBelow<Graphic>()) graphic->SetMaterial(material);
}

void SwitchTweener::Describe(TypeBuilder<SwitchTweener>& type) {
    type.Name("Tolvar.SDK.SwitchTweener")
        .Field("tweener", &SwitchTweener::tweener)
        .Field("forward", &SwitchTweener::forward)
        .Field("hardSwitch", &SwitchTweener::hardSwitch);
}

// AlwaysUpdate stays false here, so setting the current mode again doesn't restart the tween.
void SwitchTweener::Apply(bool) {
    if (!tweener) return;
    forward ? tweener->PlayForward() : tweener->PlayReverse();
    // Comes after the play call, which chooses the end to skip to.
    if (hardSwitch) tweener->SkipToEnd();
}

void ModeSwitcherAnimator::Controls::Describe(TypeBuilder<Controls>& type) {
    type.Field("name", &Controls::name).Field("value", &Controls::value);
}

void ModeSwitcherAnimator::Describe(TypeBuilder<ModeSwitcherAnimator>& type) {
    type.Name("Tolvar.SDK.ModeSwitcherAnimator")
        .Field("animator", &ModeSwitcherAnimator::animator)
        .Field("controller", &ModeSwitcherAnimator::controller)
        .Field("forceState", &ModeSwitcherAnimator::forceState)
        .Field("controls", &ModeSwitcherAnimator::controls)
        .Field("triggers", &ModeSwitcherAnimator::triggers);
}

void ModeSwitcherAnimator::Apply(bool isDefault) {
    // The default state is applied before each mode, so acting on it too would set its triggers on
    // every switch.
    if (isDefault || !animator) return;
    if (controller) animator->SetMachine(controller);  // first, so that the settings below apply to it
    if (!forceState.empty()) animator->Play(forceState, 0, 0.0f);
    for (const Controls& control : controls) animator->SetBool(control.name, control.value);
    for (const std::string& trigger : triggers) animator->SetTrigger(trigger);
}

void ModeSwitcherEvent::Describe(TypeBuilder<ModeSwitcherEvent>& type) {
    type.Name("Tolvar.SDK.ModeSwitcherEvent")
        .Field("OnMode", &ModeSwitcherEvent::onMode)
        .Field("IsSoft", &ModeSwitcherEvent::isSoft);
}

// Ignores isDefault, so an entry placed in the default state raises its event ahead of the mode's
// entries.
void ModeSwitcherEvent::Apply(bool) { onMode.Raise(); }

}  // namespace Tolvar::SDK
