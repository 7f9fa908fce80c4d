#pragma once

#include "itemgui/widgets/MarkedItemPrefab.h"
#include "items/payment/PaymentTag.h"

namespace Tolvar::SDK {

/// A card for a required item, with a button that buys the missing amount for gems.
class BuyItemPrefab final : public MarkedItemPrefab {
public:
    static void Describe(TypeBuilder<BuyItemPrefab>& type);

    enum class ItemMode : uint8_t { TaskComplete, TaskNotComplete, Currency };

    using MarkedItemPrefab::Init;
    /// The purchase animation plays at `object`.
    void Init(const Shared<Item>& item, Action<> onBuy, const Ref<SceneObject>& object, const PaymentTag& tag = {});
    void Init(const Ref<DatabaseEntry>& entry, double needed, double owned) override;
    void BuyItem();

    void OnCreate() override;
    void OnDestroy() override { request = {}; }

private:
    struct Request {
        double count = 0;
        Action<> onBuy = {};
        Ref<SceneObject> object = {};
        PaymentTag tag = {};
    };

    Ref<Button> buyItemButton, buyItemAltButton;
    Ref<Label> price;

    Request request;
};

}  // namespace Tolvar::SDK
