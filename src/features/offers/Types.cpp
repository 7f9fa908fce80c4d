/*
 * Registers the component and data types of the offers feature with the type system, after those
 * of the progression feature that it builds on.
 */
#include "offers/Types.h"

#include "offers/bank/BankWidgets.h"
#include "offers/bank/UIBank.h"
#include "offers/moneybox/MoneyBox.h"
#include "offers/moneybox/TutorialActionMoneyBoxAddCurrency.h"
#include "offers/moneybox/UIMoneyBox.h"
#include "offers/moneybox/UIMoneyBoxButton.h"
#include "offers/special/EnergyOffers.h"
#include "offers/special/SpecialOffers.h"
#include "offers/special/UIEnergyOffer.h"
#include "offers/special/UIOfferColumn.h"
#include "offers/special/UISpecialOffer.h"
#include "offers/videos/OfferWall.h"
#include "offers/videos/VideoOffer.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterOffersTypes() {
    // This runs first, so a caller of this function gets the progression types as well and they
    // are in place before the types below.
    RegisterProgressionTypes();

    // The list is alphabetical, ignoring case. BankLink, BankPage and UIBank::BundleBadge have a
    // Describe too but aren't listed; UIBank holds them by value in its fields.
    Type::Register<BankItem>();
    Type::Register<EnergyOffers>();
    Type::Register<MoneyBox>();
    Type::Register<MoneyBoxIndicator>();
    Type::Register<MoneyBoxSettings>();
    Type::Register<OfferItem>();
    Type::Register<OffersPanel>();
    Type::Register<OfferType>();
    Type::Register<OfferWallViewController>();
    Type::Register<SpecialOffers>();
    Type::Register<TutorialActionMoneyBoxAddCurrency>();
    Type::Register<UIBank>();
    Type::Register<UIEnergyOFfer>();
    Type::Register<UIEnergyOfferButton>();
    Type::Register<UIMoneyBox>();
    Type::Register<UIMoneyBoxButton>();
    Type::Register<UIMoneyBoxInfo>();
    Type::Register<UIOfferColumn>();
    Type::Register<UIQuestBox>();
    Type::Register<UISpecialOfferButton>();
    Type::Register<UISuperOfferInterface>();
    Type::Register<VideoOfferViewController>();
    Type::Register<VideoOfferViewWithHint>();
}

}  // namespace Tolvar::SDK
