#pragma once

#include "core/config/PlatformType.h"
#include "engine/canvas/MeshEffect.h"
#include "items/stacks/ItemLight.h"

namespace Engine {
class ClipPlayer;
class Image;
class Tween;
}  // namespace Engine

namespace Tolvar::SDK {

class ModeSwitcher;

/// Deactivates its object on all platforms but one.
class ShowOnPlatform final : public Component {
public:
    static void Describe(TypeBuilder<ShowOnPlatform>& type);
    void OnEnable() override;

private:
    PlatformType platformType{};
};

/// Plays the default clip of its object whenever it is enabled.
class AnimateWhenShow final : public Component {
public:
    static void Describe(TypeBuilder<AnimateWhenShow>& type) { type.Base<Component>(); }
    void OnEnable() override;
};

/// Restarts a tween whenever it is enabled after the profile has loaded.
class PlayTweenOnEnable final : public Component {
public:
    static void Describe(TypeBuilder<PlayTweenOnEnable>& type);
    void Refresh();
    void OnEnable() override;

private:
    Ref<Tween> tweener;  // by default the one on the same object
};

/// Returns a mode switcher to `stateIndex` whenever the view comes back after being hidden.
class ModeSwitcherReseter final : public Component {
public:
    static void Describe(TypeBuilder<ModeSwitcherReseter>& type);
    void OnEnable() override;
    void OnDisable() override { requireRestore = true; }

private:
    Ref<ModeSwitcher> modeSwitcher;  // by default the first one on or below this object
    int stateIndex = 0;
    bool requireRestore = false;
};

/// Shows the objects of a list in turn, beginning with the second.
class ChangeMode final : public Component {
public:
    static void Describe(TypeBuilder<ChangeMode>& type);
    void NextMode();
    void OnEnable() override;

private:
    Routine<> Cycle();

    bool outControl = false;  // if set, only calls of NextMode advance
    float delay = 0;
    std::vector<Ref<SceneObject>> list;
    size_t currentMode = 0;
};

/// Cycles an image through colours, and plays an animation at random intervals.
class ColorChanger final : public Component {
public:
    static void Describe(TypeBuilder<ColorChanger>& type);
    void OnUpdate() override;

private:
    std::vector<Color> colors;
    int timer = 0;  // seconds per colour
    Ref<Image> image;
    Ref<ClipPlayer> animation;

    size_t colorIndex = 0;
    double untilColor = 0, untilAnimation = 0;
};

/// Bends a graphic into an arc, for example a title on a ribbon.
class Rounded final : public MeshEffect {
public:
    static void Describe(TypeBuilder<Rounded>& type);
    void EditMesh(GraphicMesh& mesh) override;

private:
    float divider = -0.4f;  // the angle at the right end, in radians
    float aspectX = 1, aspectY = 1;
};

/// Follows the pointer, in mode 1 while it is pressed and otherwise in mode 0.
class CustomCursor final : public Component {
public:
    static void Describe(TypeBuilder<CustomCursor>& type);
    void OnUpdate() override;

private:
    Ref<ModeSwitcher> modes;
};

/// Holds a list of items that a designer has filled in.
class ItemListProvider final : public Component {
public:
    static void Describe(TypeBuilder<ItemListProvider>& type);
    ItemList Items() const { return ItemLight::AsItems(items); }

private:
    std::vector<ItemLight> items;
};

}  // namespace Tolvar::SDK
