#include "itemgui/widgets/UIItemHint.h"

#include <algorithm>
#include <cmath>

#include "core/extensions/NativeTools.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/LayoutItem.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/text/Utf8.h"
#include "gui/lists/GUIList.h"
#include "gui/windows/GUIController.h"
#include "itemgui/widgets/ItemPrefab.h"

namespace Tolvar::SDK {

void UIItemHint::Describe(TypeBuilder<UIItemHint>& type) {
    type.Name("UIItemHint")
        .Base<UIHint>()
        .Field("sourceImage", &UIItemHint::sourceImage)
        .Field("titleText", &UIItemHint::titleText)
        .Field("descriptionText", &UIItemHint::descriptionText)
        .Field("descriptionLayout", &UIItemHint::descriptionLayout)
        .Field("componentsItems", &UIItemHint::componentsItems)
        .Field("freeText", &UIItemHint::freeText)
        .Field("timePanel", &UIItemHint::timePanel)
        .Field("timeText", &UIItemHint::timeText)
        .Field("timeDescription", &UIItemHint::timeDescription)
        .Field("ShowButton", &UIItemHint::showButton)
        .Field("purchaseButton", &UIItemHint::purchaseButton)
        .Field("purchaseList", &UIItemHint::purchaseList)
        .Field("defaultWidth", &UIItemHint::defaultWidth)
        .Field("maxTextLenght", &UIItemHint::maxTextLenght);
}

void UIItemHint::OnCreate() {
    GUIController::CallHint.Add<&UIItemHint::Init>(this);
    GUIController::CallCloseHint.Add<&UIItemHint::HandleCloseCall>(this);
    showButton->OnClick.Add<&UIItemHint::HandleShow>(this);
    if (purchaseButton) purchaseButton->OnClick.Add<&UIItemHint::HandlePurchase>(this);
}

void UIItemHint::OnDestroy() { data = {}; }

void UIItemHint::Init(const Ref<SceneObject>& target, const HintData& newData) {
    if (!TryOpenHint(target, target)) return;
    data = newData;
    UIHint::Init(target, data);
    ShowTexts();
    ShowItems();
    ShowTime();
    const auto main = std::ranges::find_if(
        Opened(), [](const Ref<WindowBase>& window) { return !window->Has(WindowSettings::Secondary); });
    owner = main != Opened().end() ? *main : nullptr;
    subscriptions.Add<&UIItemHint::NoteClosed>(OnClosed, this);
    OnInit(target);
}

void UIItemHint::NoteClosed(WindowBase& window) {
    if (owner == &window) Close();
}

void UIItemHint::OnClose() {
    data = {};
    UIHint::OnClose();
}

// Display -------------------------------------------------------------------------------------------------------------

bool UIItemHint::Has(HintFlags flag) const { return std::ranges::find(data.flags, flag) != data.flags.end(); }

void UIItemHint::ShowTexts() {
    titleText->GetObject().SetActive(data.title.IsAssigned());
    titleText->SetText(ExLocalization::CapitalLocalize(data.title.Tag()));
    const StringLocale& description = data.description;
    const std::string text = Has(HintFlags::CleanDescription) ? description.Tag() : description.Text();
    descriptionText->GetObject().SetActive(description.IsAssigned());
    descriptionText->SetText(text);
    descriptionLayout->SetPreferred({TextWidth(text), -1});
    if (freeText) freeText->GetObject().SetActive(Has(HintFlags::Bonus));
    sourceImage->GetObject().SetActive(static_cast<bool>(data.icon));
    sourceImage->SetSprite(data.icon);
}

float UIItemHint::TextWidth(std::string_view text) const {
    if (Has(HintFlags::WideX2)) return defaultWidth * 2;
    if (Has(HintFlags::WideX3)) return defaultWidth * 3;
    const auto length = static_cast<float>(Utf8::Length16(text));
    return length < maxTextLenght ? defaultWidth : defaultWidth * std::sqrt(length * 1.5f / maxTextLenght);
}

void UIItemHint::ShowItems() const {
    componentsItems->Clear();
    componentsItems->GetObject().SetActive(!data.items.empty());
    for (const Shared<Item>& item : data.items) {
        componentsItems->GetItem<ItemPrefab>()->Init(item, ItemPrefab::Counts::OfNeeded);
    }
    showButton->GetObject().SetActive(!data.buttons.empty());
    if (!purchaseButton) return;
    purchaseButton->GetObject().SetActive(!data.purchasePrice.empty());
    purchaseList->Clear();
    for (const Shared<Item>& item : data.purchasePrice) {
        purchaseList->GetItem<IconPrefab>()->Init(Shared<ILabeledIcon>(item));
    }
}

void UIItemHint::ShowTime() {
    const bool isStopped = Has(HintFlags::TimerStopped);
    const bool isShown = data.timer && (isStopped || data.timer() > Clocks::time);
    timePanel->SetActive(isShown || !data.timerDescription.empty());
    if (timeDescription) {
        timeDescription->GetObject().SetActive(!data.timerDescription.empty());
        timeDescription->SetText(data.timerDescription);
    }
    timeText->GetObject().SetActive(isShown);
    subscriptions.Remove<&UIItemHint::RefreshTime>(Clocks::OnTick, this);
    if (!isShown) return;
    if (!isStopped) subscriptions.Add<&UIItemHint::RefreshTime>(Clocks::OnTick, this);
    RefreshTime();
}

void UIItemHint::RefreshTime() {
    const int64_t time = data.timer();
    const int64_t left = Has(HintFlags::TimerStopped) ? time : std::max<int64_t>(time - Clocks::time, 0);
    timeText->SetText(Language::SecToTime(static_cast<double>(left)));
}

// Buttons -------------------------------------------------------------------------------------------------------------

void UIItemHint::HandleShow() {
    if (data.buttons.empty()) return;
    const ButtonData button = data.buttons.front();
    Close();
    if (!button.link.empty()) {
        NativeTools::OpenURL(button.link);
    } else if (button.action) {
        button.action();
    }
}

void UIItemHint::HandlePurchase() {
    const Action<> purchase = data.purchaseAction;
    Close();
    if (purchase) purchase();
}

}  // namespace Tolvar::SDK
