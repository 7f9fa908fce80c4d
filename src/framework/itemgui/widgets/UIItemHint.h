#pragma once

#include "hud/hints/UIHint.h"

namespace Engine {
class Button;
class Image;
class Label;
class LayoutItem;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityData;
class GUIList;
class ItemCraftData;

/// A hint next to a touched card that describes an item, recipe or building: its ingredients, its production time and
/// where to get it. It handles all hint requests and closes together with its owner window.
class UIItemHint final : public UIHint {
public:
    static void Describe(TypeBuilder<UIItemHint>& type);

    void Init(const Ref<SceneObject>& target, const HintData& data) override;
    // These open the hint next to `tapTarget`. Asking for the same subject again closes it.
    void Init(const Item& item, const Ref<SceneObject>& tapTarget) { Init(item.Data(), tapTarget); }
    void Init(const Ref<ItemData>& item, const Ref<SceneObject>& tapTarget);
    void Init(const Ref<EntityData>& entity, const Ref<SceneObject>& tapTarget);
    /// A free recipe shows a note instead of its ingredients.
    void Init(const Ref<ItemCraftData>& recipe, const Ref<SceneObject>& tapTarget, bool isFree);
    // `title` and `description` are shown as given, without translation.
    void Init(const std::string& title, const std::string& description, const Ref<Sprite>& icon,
              const Ref<SceneObject>& tapTarget, Action<> showAction = {});
    void Init(const std::string& title, const ItemList& items, const std::string& description,
              const Ref<SceneObject>& tapTarget);
    void HideShowButton() const;
    /// Returns the request for a hint that explains `kind`.
    static HintData Explain(const EntityData& kind);

    /// Returns the width for `text` in UI pixels. From `maxTextLenght` characters on, the width grows by the factor
    /// sqrt(length * growth / maxTextLenght).
    float TextWidth(std::string_view text, float growth = 1.5f) const;

    void OnCreate() override;
    void OnDestroy() override;

protected:
    void OnClose() override;

private:
    /// Returns false if the hint was closed instead, or could not open.
    bool Show(const Value& subject, const Ref<SceneObject>& tapTarget, const HintData& newData);
    void ShowTitle(const std::string& title) const;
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
