#pragma once

#include "gui/toasts/SoaringText.h"
#include "items/stacks/Item.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

class GUIList;

/// A toast with a row of items below its text, such as those that are missing for a purchase.
class SoaringTextItems final : public SoaringText {
public:
    static void Describe(TypeBuilder<SoaringTextItems>& type);

    /// Shows only the text if the game's toast is not a SoaringTextItems.
    static void Show(const ItemList& shownItems, const std::string& text, float seconds);

    void Init(const std::string& newText, float seconds, const Ref<Rect>& element) override;
    /// Starts hiding the panel. Its animation calls Deactivate when it ends.
    void Deinit() override;
    void Deactivate();

private:
    Ref<GUIList> items;
    Ref<StateAnimator> animator;
    std::string animationBoolName = "on";
};

}  // namespace Tolvar::SDK
