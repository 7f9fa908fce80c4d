/*
 * Shows an icon with a label, taken from a sprite, a labelled icon or a bound value. These sources
 * all end in the Init overload that takes a sprite, where image and text are optional. With
 * useAnimDelay, OnEnable starts Appear, which holds back both the animation and the sound.
 * SetActive switches between the image's own material and a greyscale one.
 */
#include "gui/lists/IconPrefab.h"

#include "core/extensions/Materials.h"
#include "core/runtime/Messages.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "gui/lists/GUIItemAnimDelay.h"

namespace Tolvar::SDK {

void IconPrefab::Describe(TypeBuilder<IconPrefab>& type) {
    type.Name("IconPrefab")
        .Base<GUIItem>()
        .Field("Image", &IconPrefab::image)
        .Field("Text", &IconPrefab::text)
        .Field("TextPanel", &IconPrefab::textPanel)
        .Field("UseAnimDelay", &IconPrefab::useAnimDelay)
        .Field("ItemAnim", &IconPrefab::itemAnim);
}

void IconPrefab::OnEnable() {
    if (useAnimDelay) Start(Appear());
}

Routine<> IconPrefab::Appear() {
    SetAnimSpeed(0);
    co_await Frame();  // wait for the list to set the item's index
    co_await Seconds(GUIItemAnimDelay::GetDelayForIndex(index));
    SetAnimSpeed(1);
    PlaySoundOnAppear();
}

void IconPrefab::SetAnimSpeed(float speed) {
    if (itemAnim) itemAnim->SetSpeed(speed);
}

// Contents ------------------------------------------------------------------------------------------------------------

void IconPrefab::BeginInit() {
    // Setting the flag early makes GUIItem::Init skip the sound, which Appear plays after the
    // delay.
    if (useAnimDelay) isInitialized = true;
    GUIItem::Init();
}

void IconPrefab::Init(Ref<Sprite> icon, const std::string& label, std::optional<Color> textColor) {
    BeginInit();
    SetImage(icon);
    if (!text) return;
    (textPanel ? *textPanel : text->GetObject()).SetActive(!label.empty());
    text->SetText(label);
    if (textColor) ExtendedChangeColor(*textColor, *text);
}

void IconPrefab::Init(const Shared<ILabeledIcon>& icon, std::optional<Color> textColor) {
    if (icon) {
        Init(icon->Icon(), icon->Label(), textColor);
    } else {
        Init(Ref<Sprite>(), "?");
    }
    // A reused item may still be grey from its previous use; this restores its own material.
    SetActive(true);
}

void IconPrefab::SetImage(Ref<Sprite> sprite) {
    if (image) image->SetSprite(sprite);
}

void IconPrefab::SetActive(bool isActive) {
    // Without this check, a second SetActive(false) would store the greyscale material as the
    // image's own, and the original would be lost.
    if (active == isActive) return;
    active = isActive;
    if (!image) return;
    if (!isActive) ownMaterial = image->GetMaterial();
    image->SetMaterial(isActive ? ownMaterial : Materials::Get(MaterialType::Grayscale));
}

float IconPrefab::TextSize() const { return text->FontSize(); }
void IconPrefab::SetTextSize(float size) { text->SetFontSize(size); }

void IconPrefab::SetDataContext(const Value& data) {
    dataContext = data;
    ApplyDataContext(data);
}

// Labelled icons are tried first, so an object that is also a sprite keeps its label. A plain
// sprite gets an empty label, which hides the text. Other values leave the display unchanged,
// though SetDataContext has already stored them.
void IconPrefab::ApplyDataContext(const Value& data) {
    if (auto* icon = dynamic_cast<ILabeledIcon*>(data.Target())) {
        Init(Shared<ILabeledIcon>(icon));
    } else if (auto* sprite = dynamic_cast<Sprite*>(data.Target())) {
        Init(Ref<Sprite>(sprite), "");
    }
}

}  // namespace Tolvar::SDK
