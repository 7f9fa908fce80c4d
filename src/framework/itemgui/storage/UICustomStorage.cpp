/*
 * Shows the contents and fill level of one storage at a time and starts its upgrade. The static
 * `target` names that storage: Show sets it before the window opens, and OnClose clears it.
 * ShowStorage fills the window, ending in OnTabClick, which draws the tabs and the cards of one
 * category. Changes of the inventory or of effects refresh parts of it while it is open. The
 * upgrade itself runs through static methods, so a request through the event of Storage needs no
 * open window.
 */
#include "itemgui/storage/UICustomStorage.h"

#include <algorithm>

#include "core/data/NumberShortener.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "engine/animation/Ease.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/math/Rounding.h"
#include "engine/time/Time.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/TabItem.h"
#include "gui/sliders/UIValueSlider.h"
#include "gui/toasts/SoaringText.h"
#include "gui/windows/GUIController.h"
#include "itemgui/storage/UISaleItem.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/inventory/ItemsHelpers.h"
#include "items/payment/Payment.h"
#include "player/effects/PlayerEffects.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

constinit Ref<Storage> UICustomStorage::target;

void StorageCategories::Describe(TypeBuilder<StorageCategories>& type) {
    type.Field("Name", &StorageCategories::Name)
        .Field("Icon", &StorageCategories::Icon)
        .Field("Filters", &StorageCategories::Filters);
}

// Goes by the ids in FilteredItems, not by the goods from GetItems, so a category can have a tab
// without any stock.
bool StorageCategories::IsFor(const Storage& storage) const {
    return std::ranges::any_of(storage.FilteredItems(), [this](int id) { return Takes(*Item::Get(id)); });
}

void UICustomStorage::Describe(TypeBuilder<UICustomStorage>& type) {
    type.Name("UICustomStorage")
        .Base<EntityWindowBase>()
        .Field("extendButton", &UICustomStorage::extendButton)
        .Field("items", &UICustomStorage::items)
        .Field("tabs", &UICustomStorage::tabs)
        .Field("storeName", &UICustomStorage::storeName)
        .Field("Categories", &UICustomStorage::categories)
        .Field("progressBars", &UICustomStorage::progressBars)
        .Field("_limitModeSwitcher", &UICustomStorage::limitModeSwitcher)
        .Field("storageSwitcher", &UICustomStorage::storageSwitcher)
        .Field("fillSwitcher", &UICustomStorage::fillSwitcher)
        .Field("bonusSize", &UICustomStorage::bonusSize)
        .Field("showZeroCount", &UICustomStorage::showZeroCount)
        .Operation("SwitchStorage", &UICustomStorage::SwitchStorage);
}

// Opening and closing -------------------------------------------------------------------------------------------------

void UICustomStorage::OnCreate() {
    extendButton->OnClick.Add<&UICustomStorage::ExtendTarget>(this);
    // The event is static and isn't tied to one window. Removing the handler first keeps a second
    // window of this class from registering it twice, which would start an upgrade request twice.
    Storage::OnUpgradeRequested.Remove<&UICustomStorage::Extend>();
    Storage::OnUpgradeRequested.Add<&UICustomStorage::Extend>();
}

// The storage is the one named like the building, from the inventory of the building's own player.
// Show does the opening, so only the result is reported here.
bool UICustomStorage::Open(const Ref<EntityBase>& building) {
    Show(ItemsHelpers::Items(building->Player())->GetStorage(building->Name()));
    return IsOpened();
}

// An open window is refilled in place, so OnOpen doesn't subscribe a second time. NoteFill comes
// before the change of `target`, and that before OpenWindow, because OnOpen reads it through
// ShowStorage.
Ref<UICustomStorage> UICustomStorage::Show(Storage& storage) {
    const Ref<UICustomStorage> opened = GUIManager::GetOpened<UICustomStorage>();
    if (opened) opened->NoteFill();
    target = &storage;
    if (!opened) return GUIManager::OpenWindow<UICustomStorage>();
    opened->ShowStorage();
    return opened;
}

Storage& UICustomStorage::TargetStorage() {
    if (!target) target = PlayerItems::Current()->Storages().front().Get();
    return *target;
}

void UICustomStorage::SwitchStorage(int number) {
    const std::vector<Shared<Storage>>& storages = PlayerItems::Current()->Storages();
    if (number >= 0 && number < std::ssize(storages)) Show(*storages[static_cast<size_t>(number)]);
}

void UICustomStorage::OnOpen() {
    subscriptions.Add<&UICustomStorage::HandleItems>(PlayerItems::Current()->ItemsUpdatedEvent, this);
    subscriptions.Add<&UICustomStorage::HandleEffects>(PlayerEffects::OnEffectStart, this);
    subscriptions.Add<&UICustomStorage::HandleEffects>(PlayerEffects::OnEffectFinish, this);
    ShowStorage();
}

void UICustomStorage::OnClose() {
    animRoutine.Stop();
    items->Clear();
    // Called while `target` still names the storage; once that is null, TargetStorage would pick
    // the first one.
    NoteFill();
    target = nullptr;
}

void UICustomStorage::ShowStorage() {
    const Storage& storage = TargetStorage();
    storeName->SetText(ExLocalization::CapitalLocalize(storage.StorageName()));
    extendButton->GetObject().SetActive(storage.ActiveSize().CanUpgrade());
    if (storageSwitcher) storageSwitcher->SetMode(storage.StorageName());
    ShowLimit(storage);
    ShowFill(storage);
    // If no category fits, the index equals the number of categories. IsListed accepts no item
    // then, and the window stays without cards.
    const auto first = std::ranges::find_if(categories, [&](const auto& category) { return category.IsFor(storage); });
    OnTabClick(static_cast<int>(first - categories.begin()));
}

// Fill level ----------------------------------------------------------------------------------------------------------

void UICustomStorage::ShowLimit(const Storage& storage) const {
    using enum StorageLimitMode;
    if (limitModeSwitcher) {
        limitModeSwitcher->SetMode(storage.Unlimited() ? Unlimited : storage.BonusIsActive() ? Bigger : Normal);
    }
    if (!bonusSize) return;
    const double more = storage.GetBonusSize().Value() - storage.Size();
    bonusSize->SetText(more > 0 && !storage.Unlimited() ? "+" + ToStringShortened(more) : "");
}

// `lastFill` is keyed by `target`, so `storage` must be that same one. A storage met for the first
// time is entered with its present amount and doesn't animate; one entered at 40 that now holds 55
// runs from 40 to 55. An unlimited storage shows a steady half-full bar, 5 of 10.
void UICustomStorage::ShowFill(const Storage& storage) {
    const double now = storage.CurrentAmount(), seen = lastFill.try_emplace(target, now).first->second;
    const bool isUnlimited = storage.Unlimited();
    for (const Ref<UIValueSlider>& bar : progressBars) {
        bar->SetInstant(isUnlimited ? 5 : seen, isUnlimited ? 10 : storage.Size());
    }
    animRoutine.Stop();
    if (!isUnlimited && seen != now) animRoutine = Start(ShowFillAnimation(seen, now));
}

Routine<> UICustomStorage::ShowFillAnimation(double from, double to) {
    // A change of 4 takes 0.8 seconds, and from 10 on the time stays at 2.
    const double duration = std::min(0.2 * std::abs(to - from), 2.0);
    for (double passed = 0; passed < duration; passed += Time::Delta()) {
        const float share = Eased(Ease::easeInOutCirc, static_cast<float>(passed / duration));
        for (const Ref<UIValueSlider>& bar : progressBars) bar->SetInstant(RoundEven(from + (to - from) * share));
        co_await Frame();
    }
    // The loop stops short of the full share and rounds its values, so the exact amount is set
    // here.
    for (const Ref<UIValueSlider>& bar : progressBars) bar->SetInstant(to);
}

// Contents ------------------------------------------------------------------------------------------------------------

void UICustomStorage::OnTabClick(int index) {
    currentCategory = index;
    FillTabs();
    items->Clear();
    FillItems();
}

void UICustomStorage::FillTabs() {
    tabs->GetObject().SetActive(true);
    tabs->Clear();
    for (int i = 0; i < std::ssize(categories); ++i) {
        const StorageCategories& category = categories[static_cast<size_t>(i)];
        if (!category.IsFor(TargetStorage())) continue;
        // Passes the index in `categories`, not the position of the tab, so leaving out categories
        // doesn't shift it: if only 0 and 2 fit, the second tab stands for 2.
        tabs->GetItem<TabItem>()->Init(category.Icon, category.Name, i == currentCategory, i,
                                       Bind<&UICustomStorage::OnTabClick>(this));
    }
    tabs->GetObject().SetActive(tabs->Count() > 1);
}

void UICustomStorage::FillItems() {
    int count = 0;
    for (const Shared<Item>& item : TargetStorage().GetItems()) {
        if (!IsListed(*item)) continue;
        const Ref<ItemPrefab> card = items->GetItem<ItemPrefab>(count++);
        card->Init(item->Data(), item->Label());
        // The list may hand out a card that was used before; without the removal, a tap would then
        // call LoadOnTap twice.
        card->OnTapCustom.Remove<&UICustomStorage::LoadOnTap>(this);
        card->OnTapCustom.Add<&UICustomStorage::LoadOnTap>(this);
    }
    items->Clear(count);
    if (!fillSwitcher) return;
    const Storage& storage = TargetStorage();
    // Full concerns the whole storage, while Stocked and Empty depend on the cards of the current
    // tab.
    const bool isFull = !storage.Unlimited() && storage.CurrentAmount() >= storage.Size();
    fillSwitcher->SetMode(isFull ? FillMode::Full : count > 0 ? FillMode::Stocked : FillMode::Empty);
}

bool UICustomStorage::IsListed(const Item& item) const {
    if (currentCategory >= std::ssize(categories) || !item.Data()) return false;
    return (item.Count() > 0 || showZeroCount) && categories[static_cast<size_t>(currentCategory)].Takes(*item.Data());
}

// Refreshes the window when the inventory changes, for example after a sale.
void UICustomStorage::HandleItems() {
    FillItems();
    const Storage& storage = TargetStorage();
    if (storage.Unlimited()) return;
    // A running animation would overwrite the new amount with its old one.
    animRoutine.Stop();
    for (const Ref<UIValueSlider>& bar : progressBars) bar->Set(storage.CurrentAmount(), storage.Size());
}

// An effect can make the storage endless or larger.
void UICustomStorage::HandleEffects() {
    ShowLimit(TargetStorage());
    ShowFill(TargetStorage());
    FillItems();
}

void UICustomStorage::LoadOnTap(ItemPrefab& card) {
    const auto* const item = dynamic_cast<ItemData*>(card.Entry().Get());
    // An entry that is no item, or a sale window that doesn't open, leads to the hint instead.
    const Ref<UISaleItem> sale = item != nullptr ? GUIManager::OpenWindow<UISaleItem>() : nullptr;
    if (sale) {
        sale->Init(*item);
    } else {
        card.ShowHint();
    }
}

// Upgrades ------------------------------------------------------------------------------------------------------------

void UICustomStorage::ExtendTarget() {
    // Held here because Close clears `target`, after which TargetStorage would return the first
    // storage.
    const Shared<Storage> storage(&TargetStorage());
    Close();
    Extend(*storage);
}

void UICustomStorage::Extend(Storage& storage) {
    if (!storage.ActiveSize().CanUpgrade()) {
        SoaringText::Show(Language::Get("storage_largest"), 2.5f);
        return;
    }
    PlayerItems& owner = *storage.Owner();
    const Ref<EntityBase> building = PlayerEntities::Get(owner.GetPlayer())->GetEntity(storage.StorageName());
    ItemList lacking = storage.UpgradePrice();
    // Keeps the goods that the owner can't pay, with their full price. Of 5 planks, 5 nails and
    // 100 coins, an owner with 5 planks and 2 nails lacks 5 nails. Currency is left out even if it
    // is short, and comes up in ExtendStorage.
    std::erase_if(lacking, [&](const Shared<Item>& item) {
        return item->Data()->Settings().IsCurrency || owner.CanRemoveItem(*item);
    });
    GUIController::StorageUpgradeRequested(storage, lacking, building ? building->GetGameObject() : nullptr,
                                           Bind<&UICustomStorage::ExtendStorage>());
}

void UICustomStorage::ExtendStorage(Storage& storage, const Ref<SceneObject>& building) {
    if (storage.TryUpgrade(building.Get(), {})) return;
    // Runs ExtendStorage again, which can lead back here if something is still lacking. `building`
    // is copied because the callback may run after this call has returned, while the storage is
    // captured by reference and has to exist until then.
    const Action<> tryAgain(&storage, [&storage, building] { ExtendStorage(storage, building); });
    Payment::PurchaseShortage(storage.UpgradePrice(), tryAgain, {}, "extendStorage", building.Get());
}

}  // namespace Tolvar::SDK
