/*
 * Opens a popup beside a tapped object and fills it with texts, items, a timer and buttons. The
 * Init overloads turn their subject into a HintData and hand it to Show, which stores it in `data`
 * and then runs the display methods. Those methods, TextWidth and the button handlers all read
 * `data`, so it has to be set before any of them runs. Closing empties it again. The clock tick
 * and the closing of other windows reach the open hint through `subscriptions`.
 */
#include "itemgui/widgets/UIItemHint.h"

#include <algorithm>
#include <cmath>

#include "core/extensions/NativeTools.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "core/runtime/Deadline.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/LayoutItem.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/text/Utf8.h"
#include "entities/base/EntityData.h"
#include "entities/production/ItemCraftData.h"
#include "gui/lists/GUIList.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/widgets/EntityExplanation.h"
#include "itemgui/widgets/ExItems.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "world/camera/GameCamera.h"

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

// Connects the hint to the global requests and to its own buttons. `purchaseButton` may be
// unassigned, while `showButton` is used without a check and has to be present.
void UIItemHint::OnCreate() {
    GUIController::CallHint.Add(this,
                                [this](const Ref<SceneObject>& target, const HintData& hint) { Init(target, hint); });
    GUIController::CallCloseHint.Add<&UIItemHint::HandleCloseCall>(this);
    // The back key closes a hint over a window by itself, but not one that is alone on the screen.
    GUIManager::OnReturn.Add(this, [this](bool wasWindowOpen) {
        if (!wasWindowOpen) Close();
    });
    showButton->OnClick.Add<&UIItemHint::HandleShow>(this);
    if (purchaseButton) purchaseButton->OnClick.Add<&UIItemHint::HandlePurchase>(this);
}

void UIItemHint::OnDestroy() { data = {}; }

// The target is both the subject and the anchor here, so a repeated request is recognised by its
// scene object and not by the contents of the hint.
void UIItemHint::Init(const Ref<SceneObject>& target, const HintData& newData) { Show(target, target, newData); }

// A null item opens nothing. The description is flagged CleanDescription so that ShowTexts takes
// it as it stands and doesn't ask for `Text()`.
void UIItemHint::Init(const Ref<ItemData>& item, const Ref<SceneObject>& tapTarget) {
    if (!item) return;
    const ExItemDescription::Text info = ExItemDescription::GetDecription(*item, ItemDescription::Type::info);
    HintData hint{.targetItem = item,
                  .title = item->Name(),
                  .description = info.text,
                  .icon = info.icon,
                  .flags = {HintFlags::CleanDescription}};
    // Unique items get no button, nor does any item while the camera restricts the UI. An empty
    // button list makes ShowItems hide the show button.
    if (!item->Settings().IsUnique && !GameCamera::IsRestricted(Restrictions::UI)) {
        // The lambda keeps its own reference to the item, because HandleShow runs the action after
        // the hint has closed and `data` is empty.
        hint.buttons.push_back({.action = Action<>(item.Get(), [item] { ExItems::ShowProducerDefault(item); })});
    }
    Show(item, tapTarget, hint);
}

void UIItemHint::Init(const Ref<EntityData>& entity, const Ref<SceneObject>& tapTarget) {
    if (entity) Show(entity, tapTarget, Explain(*entity));
}

void UIItemHint::Init(const Ref<ItemCraftData>& recipe, const Ref<SceneObject>& tapTarget, bool isFree) {
    if (!recipe) return;
    // TimerStopped marks the timer value as a duration instead of a deadline. A recipe with a
    // `Time` of 90 keeps showing 90 seconds and doesn't count down.
    HintData hint{.flags = {HintFlags::TimerStopped}};
    if (recipe->Item.data) hint.title = recipe->Item.data->Name();
    // A recipe without a production time leaves the timer empty, which makes ShowTime hide the
    // time panel.
    if (recipe->Time > 0) hint.timer = {this, [seconds = int64_t{recipe->Time}] { return seconds; }};
    if (isFree) {
        hint.flags.push_back(HintFlags::Bonus);
    } else {
        hint.items = recipe->Price();
    }
    Show(recipe, tapTarget, hint);
}

void UIItemHint::Init(const std::string& title, const std::string& description, const Ref<Sprite>& icon,
                      const Ref<SceneObject>& tapTarget, Action<> showAction) {
    HintData hint{.description = description, .icon = icon, .flags = {HintFlags::CleanDescription}};
    if (showAction) hint.buttons.push_back({.action = std::move(showAction)});
    // The title is set after Show because ShowTexts would pass `data.title` through the
    // localisation. `data.title` stays unassigned, so ShowTexts hides the label and this call
    // brings it back. If Show returns false, no hint was opened and the label must be left alone.
    if (Show(description, tapTarget, hint)) ShowTitle(title);
}

void UIItemHint::Init(const std::string& title, const ItemList& items, const std::string& description,
                      const Ref<SceneObject>& tapTarget) {
    if (Show(title, tapTarget, {.description = description, .items = items, .flags = {HintFlags::CleanDescription}})) {
        ShowTitle(title);
        // Replaces the width that ShowTexts has just set with a narrower one for long texts. With
        // the default fields, 500 characters give 245 * sqrt(2), about 346, instead of 245 *
        // sqrt(3), about 424.
        descriptionLayout->SetPreferred({TextWidth(description, 1), -1});
    }
}

HintData UIItemHint::Explain(const EntityData& kind) {
    return {.title = kind.Title(),
            .description = EntityExplanation(kind).InWords(),
            .flags = {HintFlags::CleanDescription}};
}

// Call this after opening the hint, since ShowItems decides the button's visibility again on each
// Show.
void UIItemHint::HideShowButton() const { showButton->GetObject().SetActive(false); }

bool UIItemHint::Show(const Value& subject, const Ref<SceneObject>& target, const HintData& newData) {
    // Nothing below may run when the hint didn't open, so the callers also check the result before
    // they adjust labels.
    if (!TryOpenHint(subject, target)) return false;
    // Has to come before the base Init and the display methods, which work on this copy.
    data = newData;
    UIHint::Init(target, data);
    ShowTexts();
    ShowItems();
    ShowTime();
    // Picks the first open window that isn't secondary. Without one, `owner` is null and
    // NoteClosed never matches.
    const auto main = std::ranges::find_if(
        Opened(), [](const Ref<WindowBase>& window) { return !window->Has(WindowSettings::Secondary); });
    owner = main != Opened().end() ? *main : nullptr;
    subscriptions.Add<&UIItemHint::NoteClosed>(OnClosed, this);
    OnInit(target);
    return true;
}

// Hears about any closing window, but reacts to the owner alone.
void UIItemHint::NoteClosed(WindowBase& window) {
    if (owner == &window) Close();
}

void UIItemHint::OnClose() {
    // Drops the callbacks and references of the finished hint. Code that still needs part of
    // `data` after Close has to copy it first.
    data = {};
    UIHint::OnClose();
}

// Display -------------------------------------------------------------------------------------------------------------

bool UIItemHint::Has(HintFlags flag) const { return std::ranges::find(data.flags, flag) != data.flags.end(); }

// An empty title hides the whole label object.
void UIItemHint::ShowTitle(const std::string& title) const {
    titleText->GetObject().SetActive(!title.empty());
    titleText->SetText(title);
}

void UIItemHint::ShowTexts() {
    ShowTitle(data.title.IsAssigned() ? ExLocalization::CapitalLocalize(data.title.Tag()) : "");
    const StringLocale& description = data.description;
    // A clean description is used literally through its tag, any other goes through `Text()`.
    const std::string text = Has(HintFlags::CleanDescription) ? description.Tag() : description.Text();
    descriptionText->GetObject().SetActive(description.IsAssigned());
    descriptionText->SetText(text);
    descriptionLayout->SetPreferred({TextWidth(text), -1});
    if (freeText) freeText->GetObject().SetActive(Has(HintFlags::Bonus));
    sourceImage->GetObject().SetActive(static_cast<bool>(data.icon));
    sourceImage->SetSprite(data.icon);
}

// The wide flags win over the text length. Otherwise the width stays at `defaultWidth` below the
// limit and then grows with the square root, so that a longer text gains both width and lines.
// With the default fields and growth, 249 characters give 245, while 250 give 245 * sqrt(1.5),
// about 300.
float UIItemHint::TextWidth(std::string_view text, float growth) const {
    if (Has(HintFlags::WideX2)) return defaultWidth * 2;
    if (Has(HintFlags::WideX3)) return defaultWidth * 3;
    const auto length = static_cast<float>(Utf8::Length16(text));
    return length < maxTextLenght ? defaultWidth : defaultWidth * std::sqrt(length * growth / maxTextLenght);
}

void UIItemHint::ShowItems() const {
    // The list is rebuilt on each call, so rows of the previous hint have to go first.
    componentsItems->Clear();
    componentsItems->GetObject().SetActive(!data.items.empty());
    // The contents of a present are shown without the number that the player has of them.
    using enum ItemPrefab::Counts;
    const ItemPrefab::Counts counts = Has(HintFlags::Alternate) ? Plain : OfNeeded;
    for (const Shared<Item>& item : data.items) {
        componentsItems->GetItem<ItemPrefab>()->Init(item, counts);
    }
    showButton->GetObject().SetActive(!data.buttons.empty());
    // Without a purchase button the price list isn't touched either, so `purchaseList` is needed
    // only together with the button.
    if (!purchaseButton) return;
    purchaseButton->GetObject().SetActive(!data.purchasePrice.empty());
    purchaseList->Clear();
    for (const Shared<Item>& item : data.purchasePrice) {
        purchaseList->GetItem<IconPrefab>()->Init(Shared<ILabeledIcon>(item));
    }
}

// A stopped timer is shown whatever its value. Any other timer is a deadline and is shown only
// while it is still running.
void UIItemHint::ShowTime() {
    const bool isStopped = Has(HintFlags::TimerStopped);
    const bool isShown = data.timer && (isStopped || Deadline(data.timer()).IsRunning());
    // A timer description alone is enough to keep the panel visible.
    timePanel->SetActive(isShown || !data.timerDescription.empty());
    if (timeDescription) {
        timeDescription->GetObject().SetActive(!data.timerDescription.empty());
        timeDescription->SetText(data.timerDescription);
    }
    timeText->GetObject().SetActive(isShown);
    // Removing first prevents a double subscription, and keeps an earlier countdown from calling a
    // timer that the new hint doesn't have.
    subscriptions.Remove<&UIItemHint::RefreshTime>(Clocks::OnTick, this);
    if (!isShown) return;
    if (!isStopped) subscriptions.Add<&UIItemHint::RefreshTime>(Clocks::OnTick, this);
    // Fills the label at once instead of leaving the old text until the first tick.
    RefreshTime();
}

// Needs a set `data.timer`, which ShowTime checks before it calls or subscribes this method.
void UIItemHint::RefreshTime() {
    const int64_t time = data.timer();
    const int64_t left = Has(HintFlags::TimerStopped) ? time : Deadline(time).SecondsLeft();
    timeText->SetText(Language::SecToTime(static_cast<double>(left)));
}

// Buttons -------------------------------------------------------------------------------------------------------------

void UIItemHint::HandleShow() {
    if (data.buttons.empty()) return;
    // Copied because Close empties `data`. Only the first button of the list is used.
    const ButtonData button = data.buttons.front();
    Close();
    // A link takes precedence, so an action given along with it doesn't run.
    if (!button.link.empty()) {
        NativeTools::OpenURL(button.link);
    } else if (button.action) {
        button.action();
    }
}

void UIItemHint::HandlePurchase() {
    // Copied for the same reason as in HandleShow: the action has to outlive `data`.
    const Action<> purchase = data.purchaseAction;
    Close();
    if (purchase) purchase();
}

}  // namespace Tolvar::SDK
