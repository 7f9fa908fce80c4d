/*
 * Decides anew on every late update which slots of the column are shown, in child order.
 */
#include "offers/special/UIOfferColumn.h"

#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void UIOfferColumn::Describe(TypeBuilder<UIOfferColumn>& type) {
    type.Base<Component>().Field("maxShown", &UIOfferColumn::maxShown);
}

void UIOfferColumn::OnLateUpdate() {
    int shown = 0;
    for (const auto& slot : GetObject().Children()) {
        // With `maxShown` 2 and active buttons in slots 0, 2 and 3, only slots 0 and 2 show.
        const bool isShown = shown < maxShown && !slot->Children().empty() && slot->Children().front()->IsActive();
        slot->SetActive(isShown);
        if (isShown) ++shown;
    }
}

}  // namespace Tolvar::SDK
