/*
 * Summarises an entity's upgrade state: level, stars, and the description and price of the next
 * pack. Init decides whether the panel applies to the entity at all, then whether it is still
 * locked, and then hands over to ShowLevel and ShowNextPack. It also remembers the entity and the
 * owner window, which OpenUpgradeWindow uses when the help button is pressed. The star and stat
 * items defined here are also used by the rows of the upgrade window.
 */
#include "itemgui/upgrades/UpgradeInfoPanel.h"

#include <algorithm>

#include "core/data/NumberShortener.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/upgrades/ComponentUpgrades.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/lists/GUIList.h"
#include "itemgui/upgrades/UIUpgradeInterface.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void UpgradeInfoPanelItem::Describe(TypeBuilder<UpgradeInfoPanelItem>& type) {
    type.Name("UpgradeInfoPanelItem")
        .Base<GUIItem>()
        .Field("modes", &UpgradeInfoPanelItem::modes)
        .Field("fillImage", &UpgradeInfoPanelItem::fillImage)
        .Field("fullProgressIndicator", &UpgradeInfoPanelItem::fullProgressIndicator);
}

// An earned star is Done whatever its fill. Otherwise the fill decides: 0 gives Empty, and
// anything above gives InProgress, where the full-progress indicator appears once the fill reaches
// 1.
void UpgradeInfoPanelItem::Init(float fill, bool isEarned) {
    GUIItem::Init();
    const Modes mode = isEarned ? Modes::Done : fill > 0 ? Modes::InProgress : Modes::Empty;
    if (modes) modes->SetMode(mode);
    if (fillImage) fillImage->SetFillAmount(fill);
    if (fullProgressIndicator) fullProgressIndicator->SetActive(mode == Modes::InProgress && fill >= 1);
}

void UIDescriptionStat::Describe(TypeBuilder<UIDescriptionStat>& type) {
    type.Name("UIDescriptionStat")
        .Base<GUIItem>()
        .Property("OldValue", &UIDescriptionStat::OldValue)
        .Property("NewValue", &UIDescriptionStat::NewValue);
}

void UIDescriptionStat::ApplyData(const UpgradeData::Description::Stats& stats) {
    OldValue.SetValue(stats.OldValue);
    NewValue.SetValue(stats.NewValue);
}

// The panel -----------------------------------------------------------------------------------------------------------

void UpgradeInfoPanel::Describe(TypeBuilder<UpgradeInfoPanel>& type) {
    type.Name("UpgradeInfoPanel")
        .Base<Component>()
        .Field("upgradeWindow", &UpgradeInfoPanel::upgradeWindow)
        .Field("conditions", &UpgradeInfoPanel::conditions)
        .Field("categories", &UpgradeInfoPanel::categories)
        .Field("titleText", &UpgradeInfoPanel::titleText)
        .Field("levelText", &UpgradeInfoPanel::levelText)
        .Field("LevelUpgrade", &UpgradeInfoPanel::LevelUpgrade)
        .Field("NextLevelUpgrade", &UpgradeInfoPanel::NextLevelUpgrade)
        .Field("upgradeDescription", &UpgradeInfoPanel::upgradeDescription)
        .Field("icon", &UpgradeInfoPanel::icon)
        .Field("priceList", &UpgradeInfoPanel::priceList)
        .Field("starList", &UpgradeInfoPanel::starList)
        .Field("helpButton", &UpgradeInfoPanel::helpButton)
        .Field("helpButtonModes", &UpgradeInfoPanel::helpButtonModes)
        .Field("modeSwitcher", &UpgradeInfoPanel::modeSwitcher);
}

void UpgradeInfoPanel::OnDestroy() {
    // The condition is held through a shared pointer and may outlive the panel, so its
    // subscription has to end here.
    if (conditions) conditions->Unsubscribe();
}

bool UpgradeInfoPanel::IsFor(const EntityBase& entity) const {
    // An empty list accepts every category. Otherwise the entity's category is compared with the
    // hashes of the listed names.
    return categories.empty() ||
           std::ranges::find(categories, entity.EntityData().Category(), &StringHashed::Hash) != categories.end();
}

// Can be called repeatedly, for another entity or to refresh the same one. Without an entity, a
// matching category or upgrade data, the panel hides itself and leaves the rest as it was.
void UpgradeInfoPanel::Init(const Ref<EntityBase>& entity, const Ref<EntityWindowBase>& ownerWindow) {
    const Ref<ComponentUpgradesData> upgrades = entity && IsFor(*entity) ? ComponentUpgradesData::Of(*entity) : nullptr;
    GetObject().SetActive(static_cast<bool>(upgrades));
    if (!upgrades) return;
    shown = entity;
    returnWindow = ownerWindow;
    // Removed first and added back at the end, so that repeated calls don't register the handler
    // twice and a locked panel has no active handler.
    if (helpButton) helpButton->OnClick.Remove<&UpgradeInfoPanel::OpenUpgradeWindow>(this);
    if (conditions) {
        // Ends the subscription from an earlier call before the condition is set up again for the
        // active player.
        conditions->Unsubscribe();
        conditions->Init(Player::Active());
    }
    if (conditions && !conditions->IsUnlocked()) {
        // A locked panel shows level 1 regardless of the packs taken, and returns before the
        // stars, the price and the button handler are set.
        if (levelText) levelText->SetText(Language::Get("level_num", {"1"}));
        return SetMode(Modes::off);
    }
    // With 5 packs, levels 0 to 3 give hasUpgrade and level 4 gives maxUpgrade, although
    // ShowNextPack can still show the fifth pack.
    SetMode(upgrades->UpgradeLevel() + 1 < upgrades->UpgradeCount() ? Modes::hasUpgrade : Modes::maxUpgrade);
    ShowLevel(*entity, *upgrades);
    ShowNextPack(*upgrades);
    if (helpButton) helpButton->OnClick.Add<&UpgradeInfoPanel::OpenUpgradeWindow>(this);
}

void UpgradeInfoPanel::SetMode(Modes newMode) {
    mode = newMode;
    if (modeSwitcher) modeSwitcher->SetMode(mode);
}

void UpgradeInfoPanel::ShowLevel(const EntityBase& entity, const ComponentUpgradesData& upgrades) const {
    const int taken = upgrades.UpgradeLevel();
    if (titleText) titleText->SetText(Language::Get(entity.EntityData().Title()));
    if (icon) icon->SetSprite(entity.EntityData().Icon());
    if (levelText) levelText->SetText(Language::Get("level_num", {std::to_string(taken + 1)}));
    // Displayed levels start at 1: with 2 packs taken, the current level is 3 and the next is 4.
    if (LevelUpgrade) LevelUpgrade->SetText(std::to_string(taken + 1));
    if (NextLevelUpgrade) NextLevelUpgrade->SetText(std::to_string(taken + 2));
    if (!starList) return;
    if (starList->Count() != upgrades.UpgradeCount()) starList->Clear();
    for (int i = 0; i < upgrades.UpgradeCount(); ++i) {
        // With 2 of 5 packs taken, stars 0 and 1 are Done, star 2 is full but unearned and so
        // InProgress, and stars 3 and 4 are Empty.
        starList->GetItem<UpgradeInfoPanelItem>(i)->Init(i <= taken ? 1 : 0, i < taken);
    }
}

void UpgradeInfoPanel::ShowNextPack(const ComponentUpgradesData& upgrades) const {
    const ComponentUpgradesData::UpgradePack* const next = upgrades.NextUpgrade();
    if (helpButtonModes) helpButtonModes->SetMode(next != nullptr ? 1 : 0);
    if (upgradeDescription) upgradeDescription->SetText(next != nullptr ? next->Upgrade->GetDescription().Help : "");
    if (!priceList) return;
    // Cleared before the check for a next pack, so that the price of the last pack disappears once
    // it is taken.
    priceList->Clear();
    if (next == nullptr) return;
    for (const Shared<Item>& item : upgrades.GetRequiredItems(*next)) {
        priceList->GetItem<ItemPrefab>()->Init(item, ItemPrefab::Counts::OfNeeded);
    }
}

void UpgradeInfoPanel::OpenUpgradeWindow() {
    // Local copies keep both references for the steps after Open, even if the panel is initialised
    // again meanwhile; an Init without an owner window resets returnWindow.
    const Ref<EntityBase> entity = shown;
    const Ref<EntityWindowBase> back = returnWindow;
    const Type& type = upgradeWindow != nullptr ? *upgradeWindow : Type::Of<UIUpgradeInterface>();
    // The cast gives null if the configured type isn't an entity window, and the press then does
    // nothing.
    auto* window = dynamic_cast<EntityWindowBase*>(GUIManager::GetWindow(type).Get());
    // The owner window is queued only after the upgrade window has really opened.
    if (entity && window != nullptr && window->Open(entity) && back)
        back->Enqueue(entity, Delay::Defaults(), DelayPriority::High);
}

}  // namespace Tolvar::SDK
