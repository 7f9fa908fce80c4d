/*
 * Shows an entity's upgrade packs as a list of rows and runs the purchase of the next pack. OnOpen
 * connects the buttons and the upgrade event, then Init fills the summary panel, the rows and the
 * button state. A button press goes to Upgrade, which either takes the pack directly or asks
 * first; Take carries out the transaction, through a payment if items are missing. When Take
 * succeeds it ends in Reload, which fills the window again from the entity's data instead of
 * patching single rows.
 */
#include "itemgui/upgrades/UIUpgradeInterface.h"

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "entities/base/EntityAction.h"
#include "entities/repair/RepairPrompts.h"
#include "entities/upgrades/ComponentUpgrades.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/IconPrefab.h"
#include "itemgui/upgrades/UpgradeInfoPanel.h"
#include "items/payment/Payment.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

// A row ---------------------------------------------------------------------------------------------------------------

void UIUpgradeInterfaceItem::Describe(TypeBuilder<UIUpgradeInterfaceItem>& type) {
    type.Name("UIUpgradeInterfaceItem")
        .Base<GUIItem>()
        .Field("levelStar", &UIUpgradeInterfaceItem::levelStar)
        .Field("helpText", &UIUpgradeInterfaceItem::helpText)
        .Field("entityIcon", &UIUpgradeInterfaceItem::entityIcon)
        .Field("subicons", &UIUpgradeInterfaceItem::subicons)
        .Field("stars", &UIUpgradeInterfaceItem::stars)
        .Field("stats", &UIUpgradeInterfaceItem::stats)
        .Field("SingleItem", &UIUpgradeInterfaceItem::SingleItem)
        .Field("scrollNonDrawing", &UIUpgradeInterfaceItem::scrollNonDrawing)
        .Field("mode", &UIUpgradeInterfaceItem::mode)
        .Field("helpButton", &UIUpgradeInterfaceItem::helpButton);
}

void UIUpgradeInterfaceItem::OnCreate() {
    if (helpButton) helpButton->OnClick.Add<&UIUpgradeInterfaceItem::ShowHelp>(this);
}

// `packIndex` is zero-based, while the level shown is one higher. It must name an existing pack,
// because its entry is dereferenced.
void UIUpgradeInterfaceItem::Init(const ComponentUpgradesData& upgrades, int packIndex) {
    GUIItem::Init();
    index = packIndex;
    if (levelStar) levelStar->SetText(std::to_string(index + 1));
    if (stars) {
        // Stars are kept when the count already matches, and are then updated in place by index.
        if (stars->Count() != upgrades.UpgradeCount()) stars->Clear();
        // Stars up to and including this pack are earned: for index 2 of 5, stars 0 to 2 are done
        // and 3 and 4 are empty. The row thus shows the level that the pack leads to, not the
        // player's progress.
        for (int i = 0; i < upgrades.UpgradeCount(); ++i) stars->GetItem<UpgradeInfoPanelItem>(i)->Init(0, i <= index);
    }
    const Shared<UpgradeData>& effect = upgrades.GetUpgrade(index)->Upgrade;
    // A pack without an effect gets an empty description, so a reused row doesn't keep the help
    // and stats of what it showed before.
    const UpgradeData::Description description = effect ? effect->GetDescription() : UpgradeData::Description();
    ShowIcons(description);
    help = description.Help;
    if (helpText) helpText->SetText(help);
    if (stats) {
        stats->Clear();
        for (const auto& change : description.StatsValue) stats->GetItem<UIDescriptionStat>()->Init(change);
    }
    const int next = upgrades.UpgradeLevel();
    // The level equals the index of the next pack. At level 2, packs 0 and 1 are Taken, 2 is Next
    // and 3 onwards are Later.
    if (mode) mode->SetMode(index == next ? Modes::Next : index > next ? Modes::Later : Modes::Taken);
}

// With exactly one sub-icon and a SingleItem, the two icons swap places: the sub-icon becomes the
// main one and the description's own icon moves to SingleItem. Otherwise the main icon is the
// description's own, and the sub-icons fill the list.
void UIUpgradeInterfaceItem::ShowIcons(const UpgradeData::Description& description) const {
    const bool isSingle = SingleItem && description.Subicons.size() == 1;
    const UpgradeData::IconWithText& main = isSingle ? description.Subicons.front() : description;
    entityIcon->Init(main.Icon, main.Text);
    if (SingleItem) SingleItem->GetObject().SetActive(isSingle);
    if (isSingle) SingleItem->Init(description.Icon, description.Text);
    if (scrollNonDrawing) scrollNonDrawing->SetTakesTouches(description.Subicons.size() > 1);
    if (!subicons) return;
    subicons->Clear();
    subicons->GetObject().SetActive(!isSingle);
    if (isSingle) return;
    for (const auto& [picture, text] : description.Subicons) subicons->GetItem<IconPrefab>()->Init(picture, text);
}

void UIUpgradeInterfaceItem::ShowHelp() {
    if (!help.empty())
        GUIController::ShowHint(&GetObject(), {.description = help, .flags = {HintFlags::CleanDescription}});
}

// The window ----------------------------------------------------------------------------------------------------------

void UIUpgradeInterface::Describe(TypeBuilder<UIUpgradeInterface>& type) {
    type.Name("UIUpgradeInterface")
        .Base<EntityWindowBase>()
        .Field("panel", &UIUpgradeInterface::panel)
        .Field("upgradeList", &UIUpgradeInterface::upgradeList)
        .Field("upgradeButton", &UIUpgradeInterface::upgradeButton)
        .Field("upgradeFreeButton", &UIUpgradeInterface::upgradeFreeButton)
        .Field("upgradeButtonModes", &UIUpgradeInterface::upgradeButtonModes)
        .Field("upgradeButtonSpeedupPrice", &UIUpgradeInterface::upgradeButtonSpeedupPrice)
        .Field("customRepairWindow", &UIUpgradeInterface::customRepairWindow)
        .Field("repairWindow", &UIUpgradeInterface::repairWindow);
}

bool UIUpgradeInterface::TryOpen(const Ref<EntityBase>& entity) { return entity && ComponentUpgradesData::Of(*entity); }

void UIUpgradeInterface::OnOpen() {
    EntityWindowBase::OnOpen();
    for (const Ref<Button>& button : {upgradeButton, upgradeFreeButton}) {
        if (button) subscriptions.Add<&UIUpgradeInterface::Upgrade>(button->OnClick, this);
    }
    // A pack that is paid with a video is taken much later.
    subscriptions.Add<&UIUpgradeInterface::OnUpgraded>(ComponentUpgradesData::OnUpgradeRecieved, this);
    // Relies on TryOpen, which accepts an entity only if it has upgrade data.
    if (CurrentEntity()) Init(*CurrentEntity()->GetData<ComponentUpgradesData>());
}

void UIUpgradeInterface::OnUpgraded(ComponentUpgradesData& upgrades) {
    // The event isn't tied to one entity, so upgrades of entities other than the shown one are
    // ignored here.
    if (upgrades.Entity() == CurrentEntity()) Init(upgrades);
}

void UIUpgradeInterface::Init(const ComponentUpgradesData& upgrades) {
    if (panel) {
        panel->Init(upgrades.Entity());
    } else {
        Log::Error("Panel is null");
    }
    if (upgradeList->Count() != upgrades.UpgradeCount()) upgradeList->Clear();
    for (int i = 0; i < upgrades.UpgradeCount(); ++i)
        upgradeList->GetItem<UIUpgradeInterfaceItem>(i)->Init(upgrades, i);
    const Shared<Item> hardPrice = upgrades.GetUpgradeHardPrice(upgrades.NextUpgradeIndex());
    // The absence of a price for the next pack is what selects AllTaken; the price label then
    // keeps its old text.
    if (upgradeButtonModes) upgradeButtonModes->SetMode(hardPrice ? HasNext : AllTaken);
    if (upgradeButtonSpeedupPrice && hardPrice) upgradeButtonSpeedupPrice->SetText(hardPrice->Label());
}

void UIUpgradeInterface::Upgrade() {
    const Ref<ComponentUpgradesData> upgrades = CurrentEntity() ? ComponentUpgradesData::Of(*CurrentEntity()) : nullptr;
    if (!upgrades || upgrades->NextUpgrade() == nullptr) return;
    EntityBase& entity = *CurrentEntity();
    // The index is fixed before the player is asked, so confirming takes the pack whose price was
    // shown, even if another pack has become the next one by then.
    const int packIndex = upgrades->NextUpgradeIndex();
    const ItemList price = upgrades->GetRequiredItems(*upgrades->NextUpgrade());
    if (price.empty() || upgrades->NextUpgrade()->ForAd) return Take(entity, packIndex);
    // If the custom window doesn't open, the ordinary dialog below is shown instead.
    if (customRepairWindow && RepairPrompts::OpenWindow(repairWindow, entity, upgrades)) return;
    const Action<> take = EntityAction(entity, [this, packIndex](EntityBase& upgraded) { Take(upgraded, packIndex); });
    GUIController::ShowDialog(
        Language::Get(entity.EntityData().Title()),
        {GUIController::AddItemsListBuy(Language::Get("upgrade"), price, {}), GUIController::AddButtonConfirm(take)},
        EntityAction(entity, [this](EntityBase& upgraded) { Reload(upgraded); }));
}

// First tries to take the pack at its normal cost. Success refreshes the window, NeedItems starts
// a payment, and other results end here without touching the window.
void UIUpgradeInterface::Take(EntityBase& entity, int packIndex) {
    using Result = ComponentUpgradesData::CanTakeUpgradeResult;
    const auto upgrades = entity.GetData<ComponentUpgradesData>();
    const ComponentUpgradesData::UpgradePack* const pack = upgrades->GetUpgrade(packIndex);
    const Result result = upgrades->TakeUpgrade(pack);
    if (result == Result::Success) Reload(entity);
    if (result != Result::NeedItems) return;
    const auto paid = [this, upgrades, pack](EntityBase& upgraded) {
        // The payment has already covered the price, so the pack is taken as Free; taking it at
        // normal cost would ask for the items again.
        upgrades->TakeUpgrade(pack, ComponentUpgradesData::Cost::Free);
        Reload(upgraded);
    };
    Payment::Pay(upgrades->GetRequiredItems(*pack), EntityAction(entity, paid),
                 EntityAction(entity, [this](EntityBase& upgraded) { Reload(upgraded); }), paymentTag,
                 Payment::Options());
}

void UIUpgradeInterface::Reload(EntityBase& entity) {
    // A dialog or payment can finish after the window has closed or moved on to another entity.
    // The first case is caught here, the second in OnUpgraded.
    if (IsOpened()) OnUpgraded(*entity.GetData<ComponentUpgradesData>());
}

}  // namespace Tolvar::SDK
