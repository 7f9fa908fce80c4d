#pragma once

#include "hud/dialogs/UIDialogPreset.h"
#include "items/payment/Payment.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

/// An alternative to NeedResourcePreset whose video can grant more than one item. A scene has only one of the two.
class NeedResourcesPresetEx : public UIDialogPreset {
public:
    static void Describe(TypeBuilder<NeedResourcesPresetEx>& type);

    void OnCreate() override;

protected:
    /// Returns the first missing item that has a custom amount or isn't a currency, or null.
    virtual Shared<Item> GetAdItem(const ItemList& missing) const;

private:
    void NeedResources(const Payment::Shortage& shortage);
    static void AfterVideo(const Payment::Shortage& shortage, const Item& granted);

    std::vector<ItemLight> customAdAmount;
};

}  // namespace Tolvar::SDK
