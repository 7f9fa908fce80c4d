#pragma once

#include "construction/sites/IConstructionSite.h"
#include "core/localisation/StringLocale.h"
#include "entities/upgrades/UpgradeData.h"
#include "entities/windows/EntityWindowBase.h"
#include "gui/binding/BDItem.h"
#include "gui/binding/BDList.h"

namespace Tolvar::SDK {

class GUIList;

/// The view model of the construction window's header.
class UIConstructionInfoPanel final : public Component {
public:
    static void Describe(TypeBuilder<UIConstructionInfoPanel>& type);

    enum class Modes { Repair, Upgrade };

    BDEnum<Modes> Mode;
    BDList<UpgradeData::Description::Stats> UpgradeStatValues;
    BDSprite Icon;
    /// These texts are already localised.
    BDString Description, NextUpgradeTitle, CurrentUpgradeTitle;

    void Init(const IConstructionSite& site);

private:
    // Each takes a level number.
    StringLocale currentUpgradeLocale = "level_num", nextUpgradeLocale = "level_num";
};

/// The window in which the player delivers items to a construction site. Open it for an entity, or with a site as its
/// data. It closes when the build starts.
class UIConstruction final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UIConstruction>& type);

    enum class BuyButtonModes { Deposit, BuyItems, BuyCoins };
    enum class SwitchSitesModes { SwitchNotAllowed, SwitchAllowed };

    /// The gems that the main button charges for what the player lacks.
    BDItem GemPrice;
    /// The items of the price, each with the count that the player has.
    BDList<Shared<Item>> ResourceItems;
    BDEnum<BuyButtonModes> BuyButtonMode;
    BDEnum<SwitchSitesModes> SwitchSitesMode;
    BDAction SelectNextSite, SelectPreviousSite, Construct;
    BDList<Ref<IConstructionSite>> AvailableSites;

    const Ref<IConstructionSite>& Site() const { return site; }
    /// Returns the index of the site in `AvailableSites`, or -1.
    int CurrentSiteID() const;

    using EntityWindowBase::Open;
    bool Open(const Ref<EntityBase>& entity) override;
    void Open(const Value& data) override;
    void Open(const Ref<EntityBase>& entity, const Value&) override { Open(entity); }
    void ChangeConstructionSite(const Ref<IConstructionSite>& newSite);
    /// Returns the outstanding amounts of the items of which the player has too few.
    ItemList GetNotEnoughItems() const;
    /// Offers the missing items for gems, then delivers everything.
    void BuyNotEnoughResources();

protected:
    using EntityWindowBase::TryOpen;
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

private:
    bool OpenSite(const Ref<IConstructionSite>& newSite);
    void Init();
    void SetBuyButtonMode();
    void SetSitesSelectors();
    void ShowNextSite();
    void ShowPreviousSite();
    void OnConstructionStarted();

    Ref<UIConstructionInfoPanel> panel;
    StringLocale lowPlayerLevelLocale = "level_needed", maxUpgradeLevelLocale = "upgrade_max";
    Ref<GUIList> points;  // optional page dots
    std::string paymentTag = "construct";
    bool classifyByType = false;  // Prefixes the payment tag with that of the entity's folder.

    Ref<IConstructionSite> site;
    std::string entityPaymentTag;
    Subscriptions siteSubscriptions;
};

}  // namespace Tolvar::SDK
