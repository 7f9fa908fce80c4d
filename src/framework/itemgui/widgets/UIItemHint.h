#pragma once

#include "hud/hints/UIHint.h"

namespace Engine {
class Button;
class Image;
class Label;
class LayoutItem;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;

/// A hint next to a touched card that describes an item, recipe or building: its ingredients, its production time and
/// where to get it. It handles all hint requests and closes together with its owner window.
class UIItemHint final : public UIHint {
public:
    static void Describe(TypeBuilder<UIItemHint>& type);

    void Init(const Ref<SceneObject>& target, const HintData& data) override;
    /// Returns the width for `text` in UI pixels; long texts get a wider hint.
    float TextWidth(std::string_view text) const;

    void OnCreate() override;
    void OnDestroy() override;

protected:
    void OnClose() override;

private:
    void ShowTexts();
    void ShowItems() const;
    void ShowTime();
    void RefreshTime();
    void NoteClosed(WindowBase& window);
    void HandleCloseCall() { Close(); }
    void HandleShow();
    void HandlePurchase();
    bool Has(HintFlags flag) const;

    Ref<Image> sourceImage;
    Ref<Label> titleText, descriptionText, freeText, timeText, timeDescription;
    Ref<LayoutItem> descriptionLayout;
    Ref<GUIList> componentsItems, purchaseList;
    Ref<SceneObject> timePanel;
    Ref<Button> showButton, purchaseButton;
    float defaultWidth = 245;
    float maxTextLenght = 250;  // The number of characters that fit in `defaultWidth`.

    HintData data;
    Ref<WindowBase> owner;  // The first window that was open when the hint appeared.
};

}  // namespace Tolvar::SDK
