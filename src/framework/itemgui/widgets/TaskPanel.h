#pragma once

#include "core/Core.h"
#include "engine/events/Action.h"
#include "engine/scene/Component.h"

namespace Engine {
class Button;
class Image;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class ComponentJobQueueData;
class EntityDrop;
class EntityJob;
class GUIList;
class UpgradeInfoPanel;

/// Displays a producer's queue: the current job, the queued jobs, the finished products and the next slot for sale.
class TaskPanel final : public Component {
public:
    static void Describe(TypeBuilder<TaskPanel>& type);

    void Open();
    void Close();
    /// Displays `queue`. The optional callbacks replace the queue's own rules for buying the next slot.
    void Init(const Ref<ComponentJobQueueData>& queue, Action<bool()> canBuySlot = {}, Action<> onSlotPurchase = {});
    void Refresh();

    void SpeedUp();
    void BuySlot();

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void ShowUpgrades() const;
    void ShowCurrentJob(const Ref<EntityJob>& job) const;
    void OfferVideo() const;
    void ShowSlots(const Ref<EntityJob>& current);
    void HandleUpdate() { ShowTimer(); }
    void HandlePrices();
    void ShowTimer();
    double SpeedUpPrice() const;
    void SpeedUpByVideo();
    void Forget();

    Ref<Label> titleText, currentJobCountText, timerText, emptyText, speedUpPrice;
    Ref<SceneObject> currentJobPanel, adsSpeedButtonPanel;
    Ref<Image> currentJobImage, speedUpPriceIcon;
    Ref<GUIList> slotItemsList;
    Ref<UpgradeInfoPanel> upgradePanel;  // optional
    Ref<Label> titleTextNoUpgrades;      // An optional title that is shown only while the upgrade panel isn't.
    Ref<Button> speedUpButton, adsSpeedUpButton;
    bool showDrop = false;  // Show finished products in the slots.
    std::string adsTag;
    bool adsCloseWindow = true;

    Ref<ComponentJobQueueData> jobData;
    Action<bool()> canBuy;
    Action<> onPurchase;
    double lastPrice = -1;
};

}  // namespace Tolvar::SDK
