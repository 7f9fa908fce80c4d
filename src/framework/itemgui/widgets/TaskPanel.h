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

/// The queue of a producer in its window: what it is making, what waits behind that, what is ready, and one more place
/// for sale.
class TaskPanel final : public Component {
public:
    static void Describe(TypeBuilder<TaskPanel>& type);

    void Open();
    void Close();
    /// Shows a queue. Without the last two, the next place is for sale as its producer says.
    void Init(const Ref<ComponentJobQueueData>& queue, Action<bool()> canBuySlot = {}, Action<> onSlotPurchase = {});
    void Refresh();

    void SpeedUp();
    void BuySlot();

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void ShowCurrentJob(const Ref<EntityJob>& job) const;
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
    Ref<Button> speedUpButton, adsSpeedUpButton;
    bool showDrop = false;  // in the places, what is ready
    std::string adsTag;
    bool adsCloseWindow = true;

    Ref<ComponentJobQueueData> jobData;
    Action<bool()> canBuy;
    Action<> onPurchase;
    double lastPrice = -1;
};

}  // namespace Tolvar::SDK
