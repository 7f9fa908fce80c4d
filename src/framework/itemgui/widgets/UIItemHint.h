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

/// Tells about an item, a recipe or a building beside the card that was touched: what it is, what it takes, how long,
/// and where to get it. It answers all wishes for a hint, and closes with the window that it belongs to.
class UIItemHint final : public UIHint {
public:
    static void Describe(TypeBuilder<UIItemHint>& type);

    void Init(const Ref<SceneObject>& target, const HintData& data) override;
    /// In pixels of the interface: long texts get more.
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
    float maxTextLenght = 250;  // of what fits into that, in letters

    HintData data;
    Ref<WindowBase> owner;  // the first one that was open
};

}  // namespace Tolvar::SDK
