/*
 * Drives the window that takes deliveries for one site at a time. The ways to open it meet in
 * OpenSite, which stores the site before the base class opens, because TryOpen vets it and OnOpen
 * shows it. While the window is open, ChangeConstructionSite switches to another site, and Init
 * redraws the header, rows, main button and page dots from the site and the inventory. A change of
 * the inventory leads to a delayed Init, while the start of the build closes the window.
 */
#include "construction/sites/UIConstruction.h"

#include <algorithm>

#include "construction/sites/CCConstructionSite.h"
#include "core/extensions/ExList.h"
#include "engine/drawing/Sprite.h"
#include "engine/log/Log.h"
#include "entities/upgrades/ComponentUpgrades.h"
#include "gui/controls/SpriteToggle.h"
#include "gui/lists/GUIList.h"
#include "gui/toasts/SoaringText.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"
#include "world/camera/GameCamera.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

void UIConstructionInfoPanel::Describe(TypeBuilder<UIConstructionInfoPanel>& type) {
    type.Name("UIConstructionInfoPanel")
        .Base<Component>()
        .Field("currentUpgradeLocale", &UIConstructionInfoPanel::currentUpgradeLocale)
        .Field("nextUpgradeLocale", &UIConstructionInfoPanel::nextUpgradeLocale)
        .Property("Mode", &UIConstructionInfoPanel::Mode)
        .Property("UpgradeStatValues", &UIConstructionInfoPanel::UpgradeStatValues)
        .Property("Icon", &UIConstructionInfoPanel::Icon)
        .Property("Description", &UIConstructionInfoPanel::Description)
        .Property("NextUpgradeTitle", &UIConstructionInfoPanel::NextUpgradeTitle)
        .Property("CurrentUpgradeTitle", &UIConstructionInfoPanel::CurrentUpgradeTitle);
}

void UIConstructionInfoPanel::Init(const IConstructionSite& site) {
    // Upgrades count from 0 but are shown from 1. A repaired site at upgrade level 0 reads as
    // level 1 with level 2 next, while an unrepaired one shows no current level and has level 1
    // next.
    const int level = site.Repaired() ? site.UpgradeLevel() + 1 : 0;
    Mode.SetValue(site.Repaired() ? Modes::Upgrade : Modes::Repair);
    CurrentUpgradeTitle.SetValue(Language::Get(site.Title()) +
                                 (site.Repaired() ? " " + currentUpgradeLocale.Get({std::to_string(level)}) : ""));
    NextUpgradeTitle.SetValue(nextUpgradeLocale.Get({std::to_string(level + 1)}));
    Icon.SetValue(site.Icon());
    Description.SetValue(site.Description());
    // Without a next upgrade the list is replaced by an empty one, so that no values of a
    // previously shown site stay behind.
    const auto* next = site.Repaired() && site.UpgradesData() ? site.UpgradesData()->NextUpgrade() : nullptr;
    UpgradeStatValues.Replace(
        (next != nullptr ? next->Upgrade->GetDescription() : UpgradeData::Description()).StatsValue);
}

// Opening and closing -------------------------------------------------------------------------------------------------

void UIConstruction::Describe(TypeBuilder<UIConstruction>& type) {
    type.Name("UIConstruction")
        .Base<EntityWindowBase>()
        .Field("panel", &UIConstruction::panel)
        .Field("lowPlayerLevelLocale", &UIConstruction::lowPlayerLevelLocale)
        .Field("maxUpgradeLevelLocale", &UIConstruction::maxUpgradeLevelLocale)
        .Field("points", &UIConstruction::points)
        .Field("paymentTag", &UIConstruction::paymentTag)
        .Field("classifyByType", &UIConstruction::classifyByType)
        .Property("GemPrice", &UIConstruction::GemPrice)
        .Property("ResourceItems", &UIConstruction::ResourceItems)
        .Property("BuyButtonMode", &UIConstruction::BuyButtonMode)
        .Property("SwitchSitesMode", &UIConstruction::SwitchSitesMode)
        .Property("SelectNextSite", &UIConstruction::SelectNextSite)
        .Property("SelectPreviousSite", &UIConstruction::SelectPreviousSite)
        .Property("Construct", &UIConstruction::Construct)
        .Property("AvailableSites", &UIConstruction::AvailableSites);
}

bool UIConstruction::Open(const Ref<EntityBase>& entity) {
    if (!entity || IsOpened()) return false;
    SetCurrentEntity(entity, true);
    entityPaymentTag = entity->EntityData().Settings().PaymentTag;
    return OpenSite(CCConstructionSite::Of(*entity));
}

void UIConstruction::Open(const Value& data) {
    if (IsOpened()) return;
    SetCurrentEntity(nullptr, true);
    // Data that holds no site gives null here, which TryOpen refuses without a message.
    OpenSite(dynamic_cast<IConstructionSite*>(data.Target()));
}

bool UIConstruction::OpenSite(const Ref<IConstructionSite>& newSite) {
    site = newSite;
    if (WindowBase::Open()) return true;
    // A refused window must not keep the site, as Site() hands it to the rows.
    site = nullptr;
    return false;
}

// Refuses silently if there is no site or a build is running. The other two refusals tell the
// player why, and the level comes first, so one attempt shows at most one message.
bool UIConstruction::TryOpen() {
    constexpr float MessageSeconds = 2.5f;
    if (!site || site->UnderConstruction()) return false;
    if (Player::Current()->Level() < site->NeededPlayerLevel()) {
        SoaringText::Show(lowPlayerLevelLocale.Get({std::to_string(site->NeededPlayerLevel())}), MessageSeconds);
        return false;
    }
    if (!site->CanBuildMore()) SoaringText::Show(maxUpgradeLevelLocale.Text(), MessageSeconds);
    return site->CanBuildMore();
}

void UIConstruction::OnOpen() {
    // A delivery changes the inventory before it reaches the site, so the window waits before it looks at both.
    constexpr double RefreshSeconds = 0.1;
    EntityWindowBase::OnOpen();
    // The delayed call is keyed to this window, which lets OnClose cancel a refresh that is still
    // waiting.
    subscriptions.Add(PlayerItems::OnGlobalItemsUpdate, this,
                      [this] { Delay::CallIn(Bind<&UIConstruction::Init>(this), RefreshSeconds, this); });
    SelectNextSite.SetValue(Bind<&UIConstruction::ShowNextSite>(this));
    SelectPreviousSite.SetValue(Bind<&UIConstruction::ShowPreviousSite>(this));
    Construct.SetValue(Bind<&UIConstruction::BuyNotEnoughResources>(this));
    ChangeConstructionSite(site);
}

void UIConstruction::OnClose() {
    siteSubscriptions.Clear();
    Delay::CancelCallIn(this);
}

// Also serves the first display, when OnOpen passes the site that is already stored. The old
// subscription goes before the new one is added, otherwise a build starting on the previous site
// would still close the window. Init replaces AvailableSites, from which newSite may come, so
// anything added after that call should use the site member instead.
void UIConstruction::ChangeConstructionSite(const Ref<IConstructionSite>& newSite) {
    site = newSite;
    siteSubscriptions.Clear();
    if (!site) return;
    siteSubscriptions.Add<&UIConstruction::OnConstructionStarted>(site->OnConstructionStarted, this);
    if (GameCamera::Instance() && site->ViewGameObject())
        GameCamera::Instance()->Show(site->ViewGameObject()->Position());
    SelectionHighlight::Mark(site->ViewGameObject());
    Init();
}

void UIConstruction::OnConstructionStarted() {
    Delay::RemoveQueue(this);
    // Closing is queued instead of done here because OnClose clears siteSubscriptions, and this
    // handler is running through one of them. The captured reference is tested in case the window
    // has gone by then.
    Delay::Call(Action<>(this, [self = Ref(this)] {
        if (self) self->Close();
    }));
}

// Display -------------------------------------------------------------------------------------------------------------

void UIConstruction::Init() {
    if (!site) return;
    ItemList resources;
    for (const Shared<Item>& item : site->Price())
        resources.push_back(PlayerItems::Current()->GetItemForced(item->ID()));
    ResourceItems.Replace(std::move(resources));
    if (panel) {
        panel->Init(*site);
    } else {
        Log::Error("Panel is null");
    }
    SetBuyButtonMode();
    SetSitesSelectors();
}

// Lists the whole outstanding amount of a kind, not just the shortage. With 30 outstanding and 10
// held the entry is 30; with 30 held there is none. Requires a site.
ItemList UIConstruction::GetNotEnoughItems() const {
    ItemList missing;
    for (const Shared<Item>& item : site->Price()) {
        const Item outstanding(item->ID(), site->Outstanding(item->ID()));
        if (!PlayerItems::Current()->CanRemoveItem(outstanding)) missing.push_back(outstanding.Clone());
    }
    return missing;
}

void UIConstruction::SetBuyButtonMode() {
    using enum BuyButtonModes;
    const ItemList missing = GetNotEnoughItems();
    const bool lacksCoins = std::ranges::any_of(missing, [](const auto& item) { return item->ID() == Item::CoinID(); });
    // A lack of coins outranks a lack of other items, so a mixed shortage shows BuyCoins and
    // leaves GemPrice as it was.
    BuyButtonMode.SetValue(missing.empty() ? Deposit : lacksCoins ? BuyCoins : BuyItems);
    if (BuyButtonMode.Value() != BuyItems) return;
    // The missing list holds full outstanding amounts, so what the player has is taken off before
    // pricing: 30 outstanding with 10 held is charged as 20.
    const ItemList bought = PlayerItems::Current()->NotEnought(missing);
    GemPrice.SetValue(MakeShared<Item>(Item::Gem(), GamePricing::ItemPrice(bought)));
}

// Other sites ---------------------------------------------------------------------------------------------------------

int UIConstruction::CurrentSiteID() const { return ExList::IndexOf(AvailableSites.Elements(), site); }

void UIConstruction::SetSitesSelectors() {
    // Read again at each refresh, since the set of usable sites can change while the window is
    // open. CurrentSiteID depends on this list, so it must be filled before the dots are drawn.
    AvailableSites.Replace(ConstructionSites::GetSortedList());
    const bool canSwitch = AvailableSites.Count() > 1;
    SwitchSitesMode.SetValue(canSwitch ? SwitchSitesModes::SwitchAllowed : SwitchSitesModes::SwitchNotAllowed);
    if (!points) return;
    points->Clear();
    // Draws one dot per site, with the current one active. If the current site isn't in the list,
    // its index is -1 and no dot is active.
    for (int i = 0; canSwitch && i < AvailableSites.Count(); ++i)
        points->GetItem<SpriteToggle>()->SetActive(i == CurrentSiteID());
}

void UIConstruction::ShowNextSite() {
    // Wraps from the last site to the first: with three sites, index 2 leads to 0. A current site
    // outside the list has index -1, which also leads to 0.
    if (AvailableSites.Count() > 0)
        ChangeConstructionSite(AvailableSites[(CurrentSiteID() + 1) % AvailableSites.Count()]);
}

void UIConstruction::ShowPreviousSite() {
    const int current = CurrentSiteID();
    // Both 0 and -1 are swapped for the count before 1 is taken off, so with three sites they lead
    // to index 2, while 2 leads to 1.
    if (AvailableSites.Count() > 0)
        ChangeConstructionSite(AvailableSites[(current > 0 ? current : AvailableSites.Count()) - 1]);
}

// The main button -----------------------------------------------------------------------------------------------------

void UIConstruction::BuyNotEnoughResources() {
    if (!site || !site->TakesDeliveries()) return;
    // The site is captured by itself, so switching to another one before the payment ends can't
    // redirect the delivery.
    const auto deliver = [target = site] {
        if (!target) return;
        // Loops over a copy because a deposit can start the build, and the list returned by
        // Price() belongs to the site. These are paid deposits: they take the items from the
        // inventory, and a kind the player doesn't fully have is left undelivered.
        for (const Shared<Item>& item : ItemList(target->Price())) target->DepositItem(item->ID());
    };
    const std::string tag = classifyByType ? entityPaymentTag + "_" + paymentTag : paymentTag;
    Payment::PurchaseShortage(GetNotEnoughItems(), Action<>(this, deliver), {}, tag, &GetObject());
}

}  // namespace Tolvar::SDK
