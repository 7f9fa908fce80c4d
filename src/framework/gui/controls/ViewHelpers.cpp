/*
 * Small components that views attach to their objects, sharing no state with each other. Several
 * do their work when they are enabled: they compare the platform, start a clip or a tween, restore
 * a mode or begin a rotation of objects. Others run on every frame, to change colours or follow
 * the pointer, and one rewrites the vertices of a mesh.
 */
#include "gui/controls/ViewHelpers.h"

#include "core/config/CurrentBundle.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Tween.h"
#include "engine/canvas/Image.h"
#include "engine/chance/Random.h"
#include "engine/input/Input.h"
#include "engine/time/Time.h"
#include "gui/windows/GUIManager.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void ShowOnPlatform::Describe(TypeBuilder<ShowOnPlatform>& type) {
    type.Base<Component>().Field("platformType", &ShowOnPlatform::platformType);
}

void ShowOnPlatform::OnEnable() { GetObject().SetActive(CurrentBundle::platform() == platformType); }

void AnimateWhenShow::OnEnable() { Find<ClipPlayer>()->Play(); }

void PlayTweenOnEnable::Describe(TypeBuilder<PlayTweenOnEnable>& type) {
    type.Base<Component>().Field("tweener", &PlayTweenOnEnable::tweener);
}

void PlayTweenOnEnable::OnEnable() {
    if (Player::Current() && Player::Current()->IsLoaded()) Refresh();
}

void PlayTweenOnEnable::Refresh() {
    if (!tweener) tweener = Find<Tween>();
    // Rewinding comes first, so that a tween that has already reached its end runs again from the
    // start.
    tweener->SetFactor(0);
    tweener->PlayForward();
}

void ModeSwitcherReseter::Describe(TypeBuilder<ModeSwitcherReseter>& type) {
    type.Base<Component>()
        .Field("modeSwitcher", &ModeSwitcherReseter::modeSwitcher)
        .Field("stateIndex", &ModeSwitcherReseter::stateIndex);
}

void ModeSwitcherReseter::OnEnable() {
    if (!modeSwitcher) modeSwitcher = GetObject().FindBelow<ModeSwitcher>(Search::All);
    // The flag is cleared even if there is no switcher. Only OnDisable sets it, so the first
    // enabling leaves the mode alone.
    if (!std::exchange(requireRestore, false) || !modeSwitcher) return;
    modeSwitcher->ResetMode();
    modeSwitcher->SetMode(stateIndex);
}

void ChangeMode::Describe(TypeBuilder<ChangeMode>& type) {
    type.Base<Component>()
        .Field("outControl", &ChangeMode::outControl)
        .Field("delay", &ChangeMode::delay)
        .Field("list", &ChangeMode::list)
        .Operation("NextMode", &ChangeMode::NextMode);
}

// Cycle calls NextMode before its first wait, so the second object appears at once: three objects
// show in the order 1, 2, 0, 1. With outControl set, all stay hidden until NextMode is called.
void ChangeMode::OnEnable() {
    for (const Ref<SceneObject>& object : list) object->SetActive(false);
    currentMode = 0;
    if (!outControl) Start(Cycle());
}

Routine<> ChangeMode::Cycle() {
    while (!list.empty()) {
        NextMode();
        co_await Seconds(delay);
    }
}

void ChangeMode::NextMode() {
    if (list.empty()) return;
    list[currentMode]->SetActive(false);
    currentMode = (currentMode + 1) % list.size();
    list[currentMode]->SetActive(true);
}

void ColorChanger::Describe(TypeBuilder<ColorChanger>& type) {
    type.Base<Component>()
        .Field("Colors", &ColorChanger::colors)
        .Field("timer", &ColorChanger::timer)
        .Field("image", &ColorChanger::image)
        .Field("animation", &ColorChanger::animation);
}

void ColorChanger::OnUpdate() {
    untilColor -= Time::Delta();
    // The countdown starts at 0, so the first frame with a positive delta already moves on to
    // colour 1.
    if (untilColor < 0 && !colors.empty() && image) {
        untilColor = timer;
        colorIndex = (colorIndex + 1) % colors.size();
        image->SetColor(colors[colorIndex]);
    }
    untilAnimation -= Time::Delta();
    if (untilAnimation < 0 && animation) {
        untilAnimation = Random::Shared().Whole(5, 30);
        animation->Play();
    }
}

void Rounded::Describe(TypeBuilder<Rounded>& type) {
    type.Base<MeshEffect>()
        .Field("divider", &Rounded::divider)
        .Field("aspectX", &Rounded::aspectX)
        .Field("aspectY", &Rounded::aspectY);
}

// Turns each vertex by an angle proportional to its x, which is 0 at the origin and `divider` at
// the right edge. With the defaults and a right edge of 100, (100, 0) goes to about (92, -39) and
// (-100, 0) to about (-92, -39), which makes an arch.
void Rounded::EditMesh(GraphicMesh& mesh) {
    const float right = mesh.Extent().Right();
    // The right edge divides the angle, so a mesh whose edge lies at 0 is left as it is.
    if (right == 0) return;
    for (Gpu::Vertex& vertex : mesh.vertices) {
        const float x = vertex.position.x, y = vertex.position.y;
        const float sine = std::sin(divider * x / right), cosine = std::cos(divider * x / right), along = x - y * sine;
        vertex.position = {aspectX * (along * cosine - y * sine), aspectY * (y * cosine + along * sine), 0};
    }
}

void CustomCursor::Describe(TypeBuilder<CustomCursor>& type) {
    type.Base<Component>().Field("Modes", &CustomCursor::modes);
}

void CustomCursor::OnUpdate() {
    if (modes) modes->SetMode(Input::IsHeld() ? 1 : 0);
    GetObject().SetPosition(GUIManager::PositionConvert(nullptr, CoordSpace::UISpace));
}

void ItemListProvider::Describe(TypeBuilder<ItemListProvider>& type) {
    type.Base<Component>().Field("Items", &ItemListProvider::items);
}

}  // namespace Tolvar::SDK
