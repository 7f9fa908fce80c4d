#pragma once

#include "hud/dialogs/UIDialogPart.h"

namespace Tolvar::SDK {

class GUIList;

/// A dialog part that lists items, either for display or with buttons to buy the missing amounts.
class UIDialogItems final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogItems>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;

private:
    Ref<Label> message;
    Ref<GUIList> items;        // A list of `ItemPrefab`.
    Ref<GUIList> itemsForBuy;  // A list of `BuyItemPrefab`.
};

/// A dialog part that lists entities.
class UIDialogEntities final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogEntities>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;

private:
    Ref<Label> message;
    Ref<GUIList> items;  // A list of `ItemPrefab`.
};

}  // namespace Tolvar::SDK
