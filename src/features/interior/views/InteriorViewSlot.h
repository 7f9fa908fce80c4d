#pragma once

#include "engine/scene/Component.h"
#include "interior/rooms/RoomRecords.h"
#include "interior/rooms/SlotEffects.h"

namespace Engine {
class ColorTween;
class Image;
class Rect;
class ScaleTween;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

class TweenAnchoredPosition;

/// An object that draws one part of a room.
class IInteriorViewSlot {
public:
    enum class ItemDisplayMode : uint8_t { normal, cleanPreview, buildPreview };

    virtual ~IInteriorViewSlot() = default;
    virtual SceneObject& Transform() const = 0;
    /// Names the object after the slot, attaches it to `root` and hides it.
    virtual void Init(SceneObject& root, const RoomSlot& slot) = 0;
    /// Shows the part. Without a sprite, hides the object and returns false.
    virtual bool SetPart(const Ref<Sprite>& sprite, const ItemPart& part, ItemDisplayMode mode) = 0;
    /// Like SetPart, but with an appear effect, which may be null.
    virtual bool AnimatePart(const Ref<Sprite>& sprite, const ItemPart& part, const SlotEffects::AppearEffect*) {
        return SetPart(sprite, part, ItemDisplayMode::normal);
    }
    virtual void DisablePart() = 0;
};

/// Draws a part as an image on a canvas, without effects.
class InteriorViewSlot : public Component, public IInteriorViewSlot {
public:
    static void Describe(TypeBuilder<InteriorViewSlot>& type);

    SceneObject& Transform() const override { return GetObject(); }
    void Init(SceneObject& root, const RoomSlot& slot) override;
    bool SetPart(const Ref<Sprite>& sprite, const ItemPart& part, ItemDisplayMode mode) override;
    void DisablePart() override;

protected:
    Ref<Image> image;
    Ref<Rect> rectTransform;
};

/// An image slot that tints, scales and slides parts while they appear or are previewed.
class InteriorViewSlotTweened final : public InteriorViewSlot {
public:
    static void Describe(TypeBuilder<InteriorViewSlotTweened>& type);

    void Init(SceneObject& root, const RoomSlot& slot) override;
    bool SetPart(const Ref<Sprite>& sprite, const ItemPart& part, ItemDisplayMode mode) override;
    bool AnimatePart(const Ref<Sprite>& sprite, const ItemPart& part, const SlotEffects::AppearEffect* effect) override;

    void PlayEffect(const SlotEffects::Settings& settings);
    Routine<> PlayEffectLine(SlotEffects::AppearEffect effect);
    void StopEffect();

    void OnDisable() override { StopEffect(); }

private:
    void RestTweeners();

    Color defaultColor;
    SpriteMode defaultMode = SpriteMode::Normal;
    std::vector<Ref<TweenAnchoredPosition>> position;
    std::vector<Ref<ScaleTween>> scale;
    std::vector<Ref<ColorTween>> color;

    Vec2 savedPosition;
};

/// Draws a part as a sprite in the scene, without effects.
class SpiteViewSlot : public Component, public IInteriorViewSlot {
public:
    static void Describe(TypeBuilder<SpiteViewSlot>& type);

    SceneObject& Transform() const override { return GetObject(); }
    void Init(SceneObject& root, const RoomSlot& slot) override;
    bool SetPart(const Ref<Sprite>& picture, const ItemPart& part, ItemDisplayMode mode) override;
    void DisablePart() override;

    /// Converts a part's position for a camera that is tilted by `tiltDegrees`. Without a tilt it stays as it is.
    static Vec3 Tilted(Vec3 position, float spriteHeight, float tiltDegrees);

private:
    Ref<SpriteView> sprite;
    float scale = 1;  // for authoring tools
};

}  // namespace Tolvar::SDK
