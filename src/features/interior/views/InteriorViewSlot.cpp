/*
 * Implements the objects that draw single parts of a room: a canvas image, an image with effects,
 * and a sprite in the scene. Init attaches a slot hidden, SetPart or AnimatePart fills and shows
 * it, and DisablePart empties it for reuse. The slot with effects builds on the plain image and
 * remembers the part's resting position, from which its slides are worked out and to which it
 * returns. PlayEffect starts one effect, and PlayEffectLine runs several in a row.
 */
#include "interior/views/InteriorViewSlot.h"

#include <cmath>
#include <numbers>

#include "engine/animation/Tweens.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Rect.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/SpriteView.h"
#include "interior/rooms/InteriorViewController.h"
#include "presentation/animators/TweenAnchoredPosition.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

void AttachSlot(SceneObject& object, SceneObject& root, const RoomSlot& slot) {
    object.SetName(slot.part);
    object.SetParent(&root, SceneObject::Keep::LocalPlace);
    object.SetLocalPosition({});
    object.SetActive(false);
}

void SwapSlotMaterial(const ColorTween& tween, SpriteMode mode) {
    if (const Ref<Graphic> graphic = tween.Find<Graphic>())
        graphic->SetMaterial(Materials::Swap(graphic->GetMaterial(), mode));
}

// Callers set the stages or end points first, so that Reset starts from the new values.
void RestartSlotTween(Tween& tween, Tween::Style style, float seconds) {
    tween.SetStyle(style);
    tween.SetDuration(seconds);
    tween.Reset();
    tween.PlayForward();
}

}  // namespace

void InteriorViewSlot::Describe(TypeBuilder<InteriorViewSlot>& type) { type.Base<Component>(); }

void InteriorViewSlot::Init(SceneObject& root, const RoomSlot& slot) {
    image = Find<Image>();
    rectTransform = Find<Rect>();
    AttachSlot(GetObject(), root, slot);
    GetObject().SetLocalScale({1, 1, 1});
    // With both anchors on the same corner, positions are measured from there whatever the size of
    // the root, and the slot's size is just the size it is given.
    rectTransform->SetAnchors({0, 0}, {0, 0});
}

bool InteriorViewSlot::SetPart(const Ref<Sprite>& sprite, const ItemPart& part, ItemDisplayMode) {
    if (sprite) {
        rectTransform->SetAnchoredPosition({part.position.x, part.position.y});
        rectTransform->SetSize(part.size);
        image->SetSprite(sprite);
    }
    // Without a sprite, the old picture and place remain in the hidden object until the next
    // SetPart or DisablePart.
    GetObject().SetActive(static_cast<bool>(sprite));
    return static_cast<bool>(sprite);
}

void InteriorViewSlot::DisablePart() {
    StopAll();
    image->SetSprite(nullptr);
    GetObject().SetActive(false);
}

void InteriorViewSlotTweened::Describe(TypeBuilder<InteriorViewSlotTweened>& type) {
    type.Base<InteriorViewSlot>()
        .Field("defaultColor", &InteriorViewSlotTweened::defaultColor)
        .Field("defaultMode", &InteriorViewSlotTweened::defaultMode)
        .Field("position", &InteriorViewSlotTweened::position)
        .Field("scale", &InteriorViewSlotTweened::scale)
        .Field("color", &InteriorViewSlotTweened::color);
}

void InteriorViewSlotTweened::Init(SceneObject& root, const RoomSlot& slot) {
    InteriorViewSlot::Init(root, slot);
    // Comes after the base Init, which finds the rectangle that StopEffect moves.
    StopEffect();
}

bool InteriorViewSlotTweened::SetPart(const Ref<Sprite>& sprite, const ItemPart& part, ItemDisplayMode mode) {
    // Must come before the base call, because it puts the rectangle back to the previous part's
    // position. Run afterwards, it would undo the new one. The new resting position is saved only
    // once the base has set it.
    StopEffect();
    if (!InteriorViewSlot::SetPart(sprite, part, mode)) return false;
    savedPosition = rectTransform->AnchoredPosition();
    // A preview is played without a routine, so its colours swing back and forth until StopEffect
    // or another effect resets them.
    if (mode == ItemDisplayMode::buildPreview) PlayEffect(RoomDatabase::effects().buildPreview);
    if (mode == ItemDisplayMode::cleanPreview) PlayEffect(RoomDatabase::effects().cleanPreview);
    return true;
}

bool InteriorViewSlotTweened::AnimatePart(const Ref<Sprite>& sprite, const ItemPart& part,
                                          const SlotEffects::AppearEffect* effect) {
    if (!SetPart(sprite, part, ItemDisplayMode::normal)) return false;
    if (effect != nullptr) Start(PlayEffectLine(*effect));
    return true;
}

// Takes the effect by value, so the routine has its own copy across frames. Each step gets its
// full duration before the next one replaces it: with steps of 0.3 and 0.5 seconds, the second
// starts after about 0.3 seconds.
Routine<> InteriorViewSlotTweened::PlayEffectLine(SlotEffects::AppearEffect effect) {
    for (const SlotEffects::Settings& settings : effect.effectOrder) {
        PlayEffect(settings);
        co_await Seconds(settings.duration);
    }
}

void InteriorViewSlotTweened::PlayEffect(const SlotEffects::Settings& settings) {
    // Calls RestTweeners and not StopEffect, whose StopAll would also end the PlayEffectLine
    // routine that is calling this method.
    RestTweeners();
    if (settings.useColors) {
        for (const Ref<ColorTween>& tween : color) {
            tween->SetStages({settings.startColor, settings.endColor});
            SwapSlotMaterial(*tween, settings.mode);
            tween->SetDelay(settings.cycleDelay);
            RestartSlotTween(*tween, Tween::Style::PingPong, settings.duration);
        }
    }
    if (settings.useSize) {
        for (const Ref<ScaleTween>& tween : scale) {
            tween->SetStages({{1, 1, 1}, {settings.size.x, settings.size.y, 1}});
            RestartSlotTween(*tween, Tween::Style::Once, settings.duration);
        }
    }
    if (settings.useSlide) {
        for (const Ref<TweenAnchoredPosition>& tween : position) {
            // The slide ends at the resting position: with a part at (100, 50) and a slide of (0,
            // 30), it runs from (100, 80) to (100, 50).
            tween->from = savedPosition + settings.slide;
            tween->to = savedPosition;
            RestartSlotTween(*tween, Tween::Style::Once, settings.duration);
        }
    }
}

void InteriorViewSlotTweened::StopEffect() {
    RestTweeners();
    StopAll();
}

// The tweeners may be gone while the object is being destroyed.
void InteriorViewSlotTweened::RestTweeners() {
    for (const Ref<ColorTween>& tween : color) {
        if (!tween) continue;
        // Disabled before the value is written, so that the tween doesn't overwrite it on a later
        // frame.
        tween->SetEnabled(false);
        tween->SetValue(defaultColor);
        SwapSlotMaterial(*tween, defaultMode);
    }
    for (const Ref<ScaleTween>& tween : scale) {
        if (!tween) continue;
        tween->SetEnabled(false);
        tween->SetValue({1, 1, 1});
    }
    for (const Ref<TweenAnchoredPosition>& tween : position) {
        if (tween) tween->SetEnabled(false);
    }
    // Position tweeners are only switched off above, so this line is what undoes a slide that was
    // cut short.
    if (rectTransform) rectTransform->SetAnchoredPosition(savedPosition);
}

void SpiteViewSlot::Describe(TypeBuilder<SpiteViewSlot>& type) {
    type.Name("View.SpriteView.SpiteViewSlot")
        .Base<Component>()
        .Field("sprite", &SpiteViewSlot::sprite)
        .Field("scale", &SpiteViewSlot::scale);
}

void SpiteViewSlot::Init(SceneObject& root, const RoomSlot& slot) { AttachSlot(GetObject(), root, slot); }

Vec3 SpiteViewSlot::Tilted(Vec3 position, float spriteHeight, float tiltDegrees) {
    const float sine = std::sin(tiltDegrees * std::numbers::pi_v<float> / 180);
    // The depth below is divided by the sine, which would blow up for a camera that looks almost
    // level.
    if (std::abs(sine) < 1e-4f) return position;
    // The part's z becomes its height, and the depth is chosen so that height, half the sprite and
    // depth times sine add up to the old y. Position (2, 5, 1), sprite height 2 and a tilt of 30
    // degrees give (2, 1, 6), and 1 + 1 + 6 * 0.5 = 5.
    return {position.x, position.z, (position.y - position.z - spriteHeight / 2) / sine};
}

bool SpiteViewSlot::SetPart(const Ref<Sprite>& picture, const ItemPart& part, ItemDisplayMode) {
    GetObject().SetActive(static_cast<bool>(picture));
    if (!picture) return false;
    const Ref<IRoomScreen>& screen = InteriorViewController::Screen;
    const Shared<IRoom> room = screen ? screen->CurrentRoom() : nullptr;
    Vec3 place = part.position;
    if (room && room->Data()->Is3DRoom && GameCamera::Instance()) {
        // Clamped because rounding can push the axis slightly past 1, for which asin gives NaN. A
        // forward y of -0.5 means a tilt of 30 degrees.
        const float downwards = Clamp(-GameCamera::Instance()->GetObject().ForwardAxis().y, -1, 1);
        place = Tilted(place, picture->Size().y, std::asin(downwards) * 180 / std::numbers::pi_v<float>);
    }
    GetObject().SetLocalPosition(place);
    sprite->SetSprite(picture);
    return true;
}

void SpiteViewSlot::DisablePart() {
    StopAll();
    sprite->SetSprite(nullptr);
    GetObject().SetActive(false);
}

}  // namespace Tolvar::SDK
