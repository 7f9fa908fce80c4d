/*
 * Shows one tab and reports clicks on it with the category given to Init(). A click doesn't select
 * the tab here: the look changes only through SetSelected(), which Init() and OnDisable() also
 * use. Most parts are optional and skipped when null, but enabling needs the button.
 */
#include "gui/lists/TabItem.h"

#include "core/extensions/Materials.h"
#include "core/runtime/AudioController.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void TabItem::Describe(TypeBuilder<TabItem>& type) {
    type.Name("TabItem")
        .Base<GUIItem>()
        .Field("icon", &TabItem::icon)
        .Field("tabName", &TabItem::tabName)
        .Field("tabImage", &TabItem::tabImage)
        .Field("CountOfNew", &TabItem::newText)
        .Field("myButton", &TabItem::myButton)
        .Field("anims", &TabItem::anims)
        .Field("animsNew", &TabItem::animsNew)
        .Field("switchMaterials", &TabItem::switchMaterials)
        .Field("switcher", &TabItem::switcher);
}

void TabItem::Init(Ref<Sprite> newIcon, const std::string& name, bool isSelected, int newCategory,
                   const Action<int>& newOnClick, int countOfNew) {
    GUIItem::Init();
    onClick = newOnClick;
    category = newCategory;
    SetCountOfNew(countOfNew);
    if (tabName) tabName->SetText(name);
    if (icon) icon->SetSprite(newIcon);
    SetSelected(isSelected);
}

void TabItem::SetCountOfNew(int count) {
    if (!newText) return;
    newText->SetText(std::to_string(count));
    // The text's parent is switched with it, so its frame disappears too when the count is 0 or
    // less.
    newText->GetObject().Parent()->SetActive(count > 0);
}

void TabItem::SetSelected(bool isSelected) {
    // An unchanged state returns early, so repeated calls don't restart the animation.
    if (isSelected == selected) return;
    selected = isSelected;
    if (anims) anims->Play(selected ? "Pressed" : "Normal");
    if (animsNew) animsNew->SetBool("IsSelected", selected);
    if (switcher) switcher->SetMode(selected ? 1 : 0);
    if (!switchMaterials) return;
    // Deselecting passes a null material; one that a part had before is not saved or brought back.
    const Ref<Material> material = selected ? Materials::Get(MaterialType::UIPostDraw) : nullptr;
    for (const Ref<Graphic>& part : {Ref<Graphic>(tabImage), Ref<Graphic>(icon), Ref<Graphic>(tabName)}) {
        if (part) part->SetMaterial(material);
    }
}

void TabItem::OnEnable() { myButton->OnClick.Add<&TabItem::HandleClick>(this); }

// Deselects the tab, so that a reopened window starts with no selection.
void TabItem::OnDisable() {
    // The button may already be gone at this point, unlike in OnEnable().
    if (myButton) myButton->OnClick.Remove<&TabItem::HandleClick>(this);
    SetSelected(false);
}

void TabItem::HandleClick() {
    AudioController::Play(AudioController::SoundUITap);
    // The sound plays even if no action was given.
    if (onClick) onClick(category);
}

}  // namespace Tolvar::SDK
