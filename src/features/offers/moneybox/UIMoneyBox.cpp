/*
 * Shows the money box in a window with its savings, stages, timer and rewards, and passes
 * purchases and withdrawals on to MoneyBox. OnCreate subscribes to the events that make the window
 * open itself, while OnOpen subscribes to those that redraw or close it. Redraw reads everything
 * anew from MoneyBox's static methods, so the window keeps no copy of the state. These methods
 * need a running variant, which TryOpen checks before opening. A second, smaller window shows only
 * a text about the box.
 */
#include "offers/moneybox/UIMoneyBox.h"

#include <algorithm>
#include <ranges>

#include "core/runtime/Clocks.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/text/NumberText.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/IconPrefab.h"
#include "gui/sliders/UIMultistageSlider.h"
#include "gui/sliders/UITimeSlider.h"
#include "gui/toasts/SoaringText.h"
#include "gui/videos/UIVideoButton.h"
#include "gui/windows/GUIController.h"
#include "offers/moneybox/MoneyBox.h"
#include "offers/special/OfferType.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

namespace {

// The bundle is checked first: it is null without a box or a variant, and IsUnlocked would
// dereference a missing box.
bool CanShowMoneyBox() { return MoneyBox::GoodBundle() && MoneyBox::IsUnlocked(); }

/// Returns the text of `tag` with the savings, the minimum and the capacity filled in.
std::string DescribeMoneyBox(const std::string& tag) {
    return Language::Get(tag,
                         {NumberText(MoneyBox::CurrentCount()).ToString(), NumberText(MoneyBox::MinCount()).ToString(),
                          NumberText(MoneyBox::MaxCount()).ToString()});
}

}  // namespace

// UIMoneyBox ----------------------------------------------------------------------------------------------------------

void UIMoneyBox::Describe(TypeBuilder<UIMoneyBox>& type) {
    type.Base<WindowBase>()
        .Field("moneyBoxItem", &UIMoneyBox::moneyBoxItem)
        .Field("currencyIcon", &UIMoneyBox::currencyIcon)
        .Field("unreachedTag", &UIMoneyBox::unreachedTag)
        .Field("priceText", &UIMoneyBox::priceText)
        .Field("descriptionText", &UIMoneyBox::descriptionText)
        .Field("descriptionTag", &UIMoneyBox::descriptionTag)
        .Field("closeButton", &UIMoneyBox::closeButton)
        .Field("purchaseButton", &UIMoneyBox::purchaseButton)
        .Field("withdrawButton", &UIMoneyBox::withdrawButton)
        .Field("countSlider", &UIMoneyBox::countSlider)
        .Field("timeSlider", &UIMoneyBox::timeSlider)
        .Field("rewardList", &UIMoneyBox::rewardList)
        .Field("hintAllowed", &UIMoneyBox::hintAllowed)
        .Field("hintTitle", &UIMoneyBox::hintTitle)
        .Field("hintDescription", &UIMoneyBox::hintDescription)
        .Field("switcher", &UIMoneyBox::switcher);
}

void UIMoneyBox::OnCreate() {
    if (closeButton) closeButton->OnClick.Add(this, [this] { Close(); });
    purchaseButton->OnClick.Add<&UIMoneyBox::Buy>(this);
    // These stay subscribed while the window is closed, so that it can announce a new, unlocked,
    // purchasable or full box.
    for (auto* event : {&MoneyBox::OnRestarted, &MoneyBox::OnUnlocked, &MoneyBox::OnFilled, &MoneyBox::OnReached}) {
        event->Add<&UIMoneyBox::QueueOpening>(this);
    }
}

void UIMoneyBox::QueueOpening() {
    if (!IsOpened()) OpenWindowQueued();
}

// Checked here because the box may have changed since the opening was queued. A window without
// `moneyBoxItem` serves any currency; one with it opens only for a variant that saves that
// currency.
bool UIMoneyBox::TryOpen() { return CanShowMoneyBox() && (!moneyBoxItem || moneyBoxItem == MoneyBox::ItemData()); }

void UIMoneyBox::OnOpen() {
    // Starts the bar at zero, so the Set in Redraw moves it up to the savings.
    countSlider->SetInstant(0, MoneyBox::MaxCount());
    SetUpStages();
    Redraw();
    subscriptions.Add<&UIMoneyBox::Redraw>(MoneyBox::OnRefill, this);
    subscriptions.Add<&UIMoneyBox::Redraw>(MoneyBox::OnWithdrawn, this);
    subscriptions.Add<&UIMoneyBox::Redraw>(MoneyBox::OnFilled, this);
    subscriptions.Add<&UIMoneyBox::OnTick>(Clocks::OnTick, this);
    // Needed for more than looks: after a break there is no variant, and the next tick or redraw
    // would dereference it.
    subscriptions.Add(MoneyBox::OnDeinitialized, this, [this] { Close(); });
}

void UIMoneyBox::SetUpStages() {
    // A plain slider has no stages, so it gets neither marks nor hints.
    auto* bar = dynamic_cast<UIMultistageSlider*>(countSlider.Get());
    if (bar == nullptr) return;
    std::vector<double> marks;
    // The marks follow the reversed reward list without sorting. Rewards at 500 and 100, in that
    // order, with a minimum of 50 give the marks 50, 100, 500. A minimum that equals a stage isn't
    // marked twice.
    for (const MoneyBoxReward& stage : std::views::reverse(MoneyBox::Rewards())) marks.push_back(stage.stageCount);
    if (const double minimum = MoneyBox::MinCount(); minimum > 0 && std::ranges::count(marks, minimum) == 0) {
        marks.insert(marks.begin(), minimum);
    }
    bar->SetStages(std::move(marks));
    if (hintAllowed) subscriptions.Add<&UIMoneyBox::ShowStageHint>(bar->OnDelimiterClicked, this);
}

void UIMoneyBox::ShowStageHint(SceneObject& mark, double stageCount) {
    for (const MoneyBoxReward& stage : std::views::reverse(MoneyBox::Rewards())) {
        // Comparing doubles exactly works because the marks were copied from these same values.
        // The mark of the minimum may have no reward, and then no hint appears.
        if (stage.stageCount != stageCount) continue;
        return GUIController::ShowHint(&mark, {.title = hintTitle,
                                               .description = hintDescription,
                                               .items = ItemLight::AsItems(stage.items),
                                               .flags = {HintFlags::Alternate}});
    }
}

void UIMoneyBox::Redraw() {
    using enum WindowMode;
    // Filled is tested before Reached, because a full box normally satisfies both.
    if (switcher) switcher->SetMode(MoneyBox::IsFilled() ? Filled : MoneyBox::IsReached() ? Reached : Unreached);
    priceText->SetText(MoneyBox::GoodBundle()->GetPriceText());
    descriptionText->SetText(DescribeMoneyBox(descriptionTag));
    currencyIcon->Init(MakeShared<Item>(MoneyBox::ItemId(), MoneyBox::CurrentCount()));
    countSlider->Set(MoneyBox::CurrentCount(), MoneyBox::MaxCount());
    // Only a full box has a deadline to count down; before that, EndTime isn't set.
    if (MoneyBox::IsFilled()) timeSlider->SetInstant(MoneyBox::EndTime().SecondsLeft(), MoneyBox::RestartTime());
    if (withdrawButton) {
        withdrawButton->GetObject().SetActive(MoneyBox::IsWithdrawalAllowed());
        // Withdraw checks the state again when it runs, since the box may have filled up or broken
        // after this redraw.
        withdrawButton->Init(Action<>([] { MoneyBox::Withdraw(); }), MoneyBox::WithdrawalTag());
    }
    if (rewardList) ShowRewards();
}

void UIMoneyBox::ShowRewards() {
    // The savings are left out because the currency icon already shows them. The bundle's own
    // items are merged into those of the reached stages.
    ItemList rewards = MoneyBox::GetReward(MoneyBox::Savings::Excluded);
    AddItemsToListWithoutDuplicates(GetBundleItems(MoneyBox::GoodBundle()), rewards);
    rewardList->Clear();
    for (const Shared<Item>& reward : rewards) rewardList->GetItem<IconPrefab>()->SetDataContext(reward);
}

void UIMoneyBox::OnTick() {
    if (MoneyBox::IsFilled()) timeSlider->Set(MoneyBox::EndTime().SecondsLeft(), MoneyBox::RestartTime());
}

void UIMoneyBox::Buy() {
    constexpr float ToastSeconds = 2.5f;
    // This has to precede IsReached, which needs a variant: the window also closes when the box
    // breaks, and by then the variant is gone.
    if (!IsOpened()) return;  // The button can still be tapped while the window fades out.
    // Below the minimum the window stays open and a toast names the amount required.
    if (!MoneyBox::IsReached()) {
        return SoaringText::Show(Language::Get(unreachedTag, {NumberText(MoneyBox::MinCount()).ToString()}),
                                 ToastSeconds);
    }
    // Purchase only starts the payment. MoneyBox pays out later, when the bundle arrives, so the
    // window needn't wait for it.
    MoneyBox::Purchase();
    Close();
}

// UIMoneyBoxInfo ------------------------------------------------------------------------------------------------------

void UIMoneyBoxInfo::Describe(TypeBuilder<UIMoneyBoxInfo>& type) {
    type.Base<WindowBase>()
        .Field("closeButton", &UIMoneyBoxInfo::closeButton)
        .Field("infoText", &UIMoneyBoxInfo::infoText)
        .Field("infoTag", &UIMoneyBoxInfo::infoTag);
}

void UIMoneyBoxInfo::OnCreate() {
    if (closeButton) closeButton->OnClick.Add(this, [this] { Close(); });
}

// Guarantees the variant from which DescribeMoneyBox reads the minimum and the capacity.
bool UIMoneyBoxInfo::TryOpen() { return CanShowMoneyBox(); }

// The text is filled in once per opening and doesn't follow later changes of the savings.
void UIMoneyBoxInfo::OnOpen() { infoText->SetText(DescribeMoneyBox(infoTag)); }

}  // namespace Tolvar::SDK
