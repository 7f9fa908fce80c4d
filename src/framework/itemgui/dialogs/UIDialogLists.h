#pragma once

#include "hud/dialogs/UIDialogPart.h"

namespace Tolvar::SDK {

class GUIList;

/// Items in a dialog: to look at, or to buy what is lacking of them.
class UIDialogItems final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogItems>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;

private:
    Ref<Label> message;
    Ref<GUIList> items;        // of ItemPrefab
    Ref<GUIList> itemsForBuy;  // of BuyItemPrefab
};

/// Buildings and other entities in a dialog.
class UIDialogEntities final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogEntities>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;

private:
    Ref<Label> message;
    Ref<GUIList> items;  // of ItemPrefab
};

}  // namespace Tolvar::SDK
