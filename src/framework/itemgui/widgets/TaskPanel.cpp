/*
 * Shows the production queue of one entity: the current job with its timer, the waiting jobs, the
 * finished products and a slot for sale. Open connects the buttons and activates the panel, Init
 * binds a queue and draws it, and Close releases the queue and hides the panel. The bound queue
 * and the two purchase callbacks are kept, so Refresh can repeat Init with them after a speed-up,
 * a slot purchase or a change in the products. A price change redraws only the timer and the
 * price.
 */
#include "itemgui/widgets/TaskPanel.h"

#include <algorithm>
#include <cmath>

#include "core/data/NumberShortener.h"
#include "core/facades/AdsTolvar.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "engine/text/NumberText.h"
#include "entities/base/EntityData.h"
#include "entities/production/ComponentJobQueue.h"
#include "gui/lists/GUIList.h"
#include "gui/toasts/SoaringText.h"
#include "gui/windows/WindowBase.h"
#include "itemgui/production/UIFactory.h"
#include "itemgui/upgrades/UpgradeInfoPanel.h"
#include "itemgui/widgets/TaskItem.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

void TaskPanel::Describe(TypeBuilder<TaskPanel>& type) {
    type.Name("TaskPanel")
        .Base<Component>()
        .Field("titleText", &TaskPanel::titleText)
        .Field("currentJobPanel", &TaskPanel::currentJobPanel)
        .Field("currentJobImage", &TaskPanel::currentJobImage)
        .Field("currentJobCountText", &TaskPanel::currentJobCountText)
        .Field("timerText", &TaskPanel::timerText)
        .Field("emptyText", &TaskPanel::emptyText)
        .Field("slotItemsList", &TaskPanel::slotItemsList)
        .Field("upgradePanel", &TaskPanel::upgradePanel)
        .Field("titleTextNoUpgrades", &TaskPanel::titleTextNoUpgrades)
        .Field("showDrop", &TaskPanel::showDrop)
        .Field("speedUpButton", &TaskPanel::speedUpButton)
        .Field("speedUpPriceIcon", &TaskPanel::speedUpPriceIcon)
        .Field("speedUpPrice", &TaskPanel::speedUpPrice)
        .Field("adsSpeedUpButton", &TaskPanel::adsSpeedUpButton)
        .Field("adsSpeedButtonPanel", &TaskPanel::adsSpeedButtonPanel)
        .Field("adsTag", &TaskPanel::adsTag)
        .Field("adsCloseWindow", &TaskPanel::adsCloseWindow);
}

void TaskPanel::Open() {
    // ShowTimer skips prices close to the last one. No price from 0 up lies within 0.1 of -1, so
    // the first one is written even if it is 0.
    lastPrice = -1;
    // The panel can be opened repeatedly. Without clearing, a click could run SpeedUp more than
    // once.
    speedUpButton->OnClick.Clear();
    speedUpButton->OnClick.Add<&TaskPanel::SpeedUp>(this);
    if (adsSpeedUpButton) {
        adsSpeedUpButton->OnClick.Clear();
        adsSpeedUpButton->OnClick.Add<&TaskPanel::SpeedUpByVideo>(this);
    }
    GetObject().SetActive(true);
    // Removed in any case, then added only if products are shown, so reopening leaves at most one
    // subscription.
    ComponentJobQueueData::OnGlobalDropUpdate.Remove<&TaskPanel::Refresh>(this);
    if (showDrop) ComponentJobQueueData::OnGlobalDropUpdate.Add<&TaskPanel::Refresh>(this);
}

void TaskPanel::Close() {
    // With no queue bound, a late Refresh does nothing.
    Forget();
    if (upgradePanel) upgradePanel->GetObject().SetActive(false);
    ComponentJobQueueData::OnGlobalDropUpdate.Remove<&TaskPanel::Refresh>(this);
    GetObject().SetActive(false);
}

void TaskPanel::Forget() {
    if (jobData) jobData->OnProduceUpdate.Remove<&TaskPanel::HandleUpdate>(this);
    jobData = {};
}

void TaskPanel::OnEnable() {
    GamePricing::PriceCalculationModified.Add<&TaskPanel::HandlePrices>(this);
    AdsTolvar::OnVideoReady.Add<&TaskPanel::OfferVideo>(this);
}

void TaskPanel::OnDisable() {
    GamePricing::PriceCalculationModified.Remove<&TaskPanel::HandlePrices>(this);
    AdsTolvar::OnVideoReady.Remove<&TaskPanel::OfferVideo>(this);
}

void TaskPanel::OnDestroy() {
    // Releases whatever the callbacks have captured.
    canBuy = {};
    onPurchase = {};
}

// Display -------------------------------------------------------------------------------------------------------------

void TaskPanel::Init(const Ref<ComponentJobQueueData>& queue, Action<bool()> canBuySlot, Action<> onSlotPurchase) {
    const Ref<ComponentJobQueueData> shown = queue;  // Copied, because `queue` may refer to `jobData`.
    // Unsubscribes from the old queue first. This also keeps a single subscription when the same
    // queue is bound again.
    Forget();
    canBuy = std::move(canBuySlot);
    onPurchase = std::move(onSlotPurchase);
    if (!shown) {
        Log::Error("New JobData is null");
        Close();
        return;
    }
    jobData = shown;
    jobData->OnProduceUpdate.Add<&TaskPanel::HandleUpdate>(this);
    if (titleText) titleText->SetText(Language::Get(jobData->Data()->Title()));
    const Ref<EntityJob> current = jobData->GetCurrentJob();
    ShowCurrentJob(current);
    if (!jobData) return;  // A lesson that watches the speed-up button has closed the panel.
    ShowSlots(current);
    ShowTimer();
    ShowUpgrades();
}

void TaskPanel::ShowUpgrades() const {
    if (upgradePanel) upgradePanel->Init(jobData->Entity(), GUIManager::GetWindow<UIFactory>());
    if (!titleTextNoUpgrades) return;
    titleTextNoUpgrades->SetText(Language::Get(jobData->Data()->Title()));
    // Checked after the upgrade panel's Init. This title stands in only while that panel is absent
    // or inactive.
    titleTextNoUpgrades->GetObject().SetActive(!upgradePanel || !upgradePanel->GetObject().IsActive());
}

void TaskPanel::Refresh() {
    // The callbacks are passed by value, so Init moves from copies and not from the members it
    // assigns to.
    if (jobData) Init(jobData, canBuy, onPurchase);
}

void TaskPanel::ShowCurrentJob(const Ref<EntityJob>& job) const {
    const auto isWorking = static_cast<bool>(job);
    if (currentJobPanel) currentJobPanel->SetActive(isWorking);
    OfferVideo();
    speedUpButton->GetObject().SetActive(isWorking);
    currentJobImage->SetEnabled(isWorking);
    emptyText->SetEnabled(!isWorking);
    // A count of 3 shows "x3", while a single job shows no count. The first test also protects
    // against a null job.
    currentJobCountText->SetEnabled(isWorking && job->Count > 1);
    // Returns only after the switches above, so that an idle panel hides the parts of the previous
    // job.
    if (!isWorking) return;
    currentJobImage->SetSprite(job->ToItem()->Icon());
    currentJobCountText->SetText("x" + NumberText(job->Count).ToString());
}

void TaskPanel::OfferVideo() const {
    // The video event can arrive while no queue is bound, so this checks `jobData` itself.
    const bool isWorking = jobData && jobData->GotJob();
    if (adsSpeedButtonPanel) adsSpeedButtonPanel->SetActive(isWorking && AdsTolvar::RewardVideoReady(adsTag));
}

// Rebuilds the list in the order waiting jobs, products, empty slots, slot for sale. With 3 slots,
// a job in the current panel, one waiting job and no products, 2 places remain in the list, of
// which 1 is used and 1 is drawn empty.
void TaskPanel::ShowSlots(const Ref<EntityJob>& current) {
    slotItemsList->Clear();
    int used = 0;
    const auto next = [&] { return slotItemsList->GetItem<TaskItem>(used++); };
    for (const Shared<EntityJob>& job : jobData->GetJobs()) {
        // The current job is displayed by ShowCurrentJob and isn't repeated here.
        if (current != job.Get()) next()->Init(TaskItem::TaskState::Queue, job->ToItem()->Icon());
    }
    if (showDrop) {
        // Tapping any finished product collects the oldest one.
        const auto claim = [queue = jobData] { queue->ClaimDrop(); };
        for (const Shared<EntityDrop>& product : jobData->GetDrop()) {
            next()->Init(TaskItem::TaskState::Drop, product->ToItem()->Icon(), Action<>(this, claim));
        }
    }
    // The current job's panel counts as one of the slots.
    const int places = jobData->GetQueueSlots() - (current || !currentJobPanel ? 1 : 0);
    while (used < places) next()->Init(TaskItem::TaskState::Empty);
    // Asks for the price of the slot after the last one: with 3 slots, that of the 4th.
    const int price = jobData->SlotPrice(jobData->GetQueueSlots() + 1);
    // A given `canBuy` decides alone, even at a price of 0. Without it, a price below 1 means that
    // no slot is offered.
    if (canBuy ? canBuy() : price >= 1) next()->InitLocked(price, Bind<&TaskPanel::BuySlot>(this));
}

// Time and money ------------------------------------------------------------------------------------------------------

double TaskPanel::SpeedUpPrice() const { return GamePricing::SpeedUpPrice(jobData->Timer(), jobData->Entry()); }

void TaskPanel::HandlePrices() {
    // ShowTimer needs a bound queue, and without a job there is no time to price.
    if (jobData && jobData->GotJob()) ShowTimer();
}

void TaskPanel::ShowTimer() {
    constexpr double SmallestChange = 0.1;
    // Without a job the time is 0, which hides the timer.
    const int seconds = jobData->GotJob() ? jobData->Timer() : 0;
    timerText->SetEnabled(seconds > 0);
    timerText->SetText(Language::SecToTime(seconds));
    const double price = SpeedUpPrice();
    // `lastPrice` is the price on display, not the last one computed, so small steps add up. After
    // 12.0, a price of 11.95 is skipped, but 11.85 is 0.15 away and gets shown.
    if (std::abs(price - lastPrice) <= SmallestChange) return;
    lastPrice = price;
    speedUpPriceIcon->GetObject().SetActive(price > 0);
    speedUpPrice->SetText(price > 0 ? ToStringShortened(price) : Language::Get("free"));
}

void TaskPanel::SpeedUp() {
    if (jobData->SpeedUp()) Refresh();
}

void TaskPanel::SpeedUpByVideo() {
    // Captures the queue for which the video was started, because the panel may show another one
    // or none when the video ends.
    const auto finish = [this, queue = jobData](bool isWatched) {
        if (isWatched && queue) queue->DoCurrentJob();
        if (!isWatched) SoaringText::Show(Language::Get("ads_skipped"), 2.5f);
        // Applies to a skipped video as well as to a watched one.
        if (const auto window = GetObject().FindAbove<WindowBase>(Search::All); window && adsCloseWindow)
            window->Close();
    };
    AdsTolvar::ShowRewardVideo(Action<bool>(this, finish), adsTag);
}

void TaskPanel::BuySlot() {
    // A given callback replaces the whole purchase, and the panel isn't redrawn here afterwards.
    // Otherwise the queue sells the slot itself, and if that fails, the bank opens for gems.
    if (onPurchase) {
        onPurchase();
    } else if (jobData->SlotPurchase()) {
        Refresh();
    } else {
        Payment::ShowBank(Item::GemID(), 0, nullptr, jobData->Data()->Settings().PaymentTag);
    }
}

}  // namespace Tolvar::SDK
