/*
 * Extends the toast with item icons and an animated panel. Hiding takes two steps: Deinit only
 * switches the animation off, and Deactivate later clears the icons and runs the base Deinit,
 * which raises hideMessage.
 */
#include "gui/toasts/SoaringTextItems.h"

#include "engine/animation/StateAnimator.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/IconPrefab.h"

namespace Tolvar::SDK {

void SoaringTextItems::Describe(TypeBuilder<SoaringTextItems>& type) {
    type.Name("SoaringTextItems")
        .Base<SoaringText>()
        .Field("items", &SoaringTextItems::items)
        .Field("Animator", &SoaringTextItems::animator)
        .Field("animationBoolName", &SoaringTextItems::animationBoolName)
        .Operation("Deactivate", &SoaringTextItems::Deactivate);
}

void SoaringTextItems::Show(const ItemList& shownItems, const std::string& text, float seconds) {
    const Ref<SoaringTextItems> toast = Cast<SoaringTextItems>(instance);
    if (!toast) return SoaringText::Show(text, seconds);
    // Must precede the loop, because Init clears the list.
    toast->Init(text, seconds, nullptr);
    for (const Shared<Item>& item : shownItems) toast->items->GetItem<IconPrefab>()->Init(item);
}

void SoaringTextItems::Init(const std::string& newText, float seconds, const Ref<Rect>& element) {
    items->Clear();
    // The qualified call runs the base version; an unqualified one would call this override again.
    SoaringText::Init(newText, seconds, element);
    animator->SetBool(animationBoolName, true);
}

void SoaringTextItems::Deinit() { animator->SetBool(animationBoolName, false); }

void SoaringTextItems::Deactivate() {
    items->Clear();
    SoaringText::Deinit();
}

}  // namespace Tolvar::SDK
