/*
 * Works out which goods bundle an offer sells, how large its discount is and whether the player
 * qualifies. Before Activate, MainGood picks the bundle by the player's current spending at each
 * call; afterwards it returns the stored one until Deactivate, so the bundle stays the same during
 * a run. The discount, the name, the eligibility check and the purchase all go through MainGood.
 */
#include "offers/special/OfferType.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Template.h"
#include "engine/drawing/Sprite.h"
#include "engine/log/Log.h"
#include "items/goods/GoodsController.h"
#include "items/goods/GoodsData.h"
#include "items/goods/Store.h"
#include "player/conditions/QuestProgress.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void OfferInfo::Describe(TypeBuilder<OfferInfo>& type) {
    type.Field("itemId", &OfferInfo::itemId).Field("OfferView", &OfferInfo::OfferView).Field("Icon", &OfferInfo::Icon);
}

void OfferType::Describe(TypeBuilder<OfferType>& type) {
    type.Field("BundleBySpendingTag", &OfferType::BundleBySpendingTag)
        .Field("BaseTag", &OfferType::BaseTag)
        .Field("offerData", &OfferType::offerData)
        .Field("SetFirstItemAsMain", &OfferType::SetFirstItemAsMain)
        .Field("OfferTime", &OfferType::OfferTime)
        .Field("MaxBuyCount", &OfferType::MaxBuyCount)
        .Field("Level", &OfferType::Level)
        .Field("QuestsRequired", &OfferType::QuestsRequired);
}

std::string OfferType::FirstTag() const {
    return BundleBySpendingTag.Values.empty() ? std::string() : BundleBySpendingTag.Values.front().Tag;
}

Ref<IGoodsBundle> OfferType::MainGood() const {
    if (ActiveBundle) return ActiveBundle;
    const Ref<PlayerValue> profile = PlayerValue::Current();
    // Without a profile there is no spending to choose by, so the first bundle is used.
    return GoodsController::GetByID(profile ? BundleBySpendingTag.GetByItem(*profile) : FirstTag());
}

Ref<IGoodsBundle> OfferType::BaseGood() const { return GoodsController::GetByID(BaseTag); }

int OfferType::SaleAmount() const {
    const Ref<IGoodsBundle> main = MainGood(), base = BaseGood();
    if (!main || !base || base->GetPrice() <= 0) return -1;
    // A price of 7.5 against a base of 10 gives 100 - 75 = 25. The check above also keeps zero
    // from becoming the divisor.
    return static_cast<int>(std::nearbyint(100 - main->GetPrice() / base->GetPrice() * 100));
}

int OfferType::GetSumBuyCount() const {
    const Ref<PlayerValue> profile = PlayerValue::Current();
    if (!profile) return 0;
    int sum = 0;
    // Adds up all the bundles, so that MaxBuyCount still holds when the player's spending moves
    // the offer to another one.
    for (const auto& choice : BundleBySpendingTag.Values) sum += profile->GetBuyCount(choice.Tag);
    return sum;
}

std::string OfferType::OfferName() const {
    const Ref<IGoodsBundle> main = MainGood();
    return main ? main->GetID() : FirstTag();
}

bool OfferType::HasTag(std::string_view tag) const {
    // Activate passes an empty tag by default, which must count as no tag and not match a choice.
    return !tag.empty() &&
           std::ranges::any_of(BundleBySpendingTag.Values, [&](const auto& choice) { return choice.Tag == tag; });
}

bool OfferType::IsMatching() const {
    const Player& player = *Player::Current();
    const auto isComplete = [&](int quest) { return QuestProgress::IsComplete(player, quest); };
    // With no quests required, all_of is true. A limit of 2 admits the player after 0 or 1
    // purchases, and a limit of 0 admits nobody.
    return MainGood() && std::ranges::all_of(QuestsRequired, isComplete) && player.Level() >= Level &&
           (MaxBuyCount < 0 || GetSumBuyCount() < MaxBuyCount);
}

void OfferType::Activate(std::string_view tag) {
    // MainGood would return the old bundle if it were still set, so it is cleared before the new
    // choice.
    Deactivate();
    if (HasTag(tag)) {
        ActiveBundle = GoodsController::GetByID(tag);
    } else {
        const Ref<IGoodsBundle> fitting = MainGood();
        ActiveBundle = fitting ? fitting : GoodsController::GetByID(FirstTag());
    }
}

void OfferType::Buy(const Ref<OfferType>& offer) {
    const Ref<IGoodsBundle> bundle = offer ? offer->MainGood() : nullptr;
    if (!bundle) return Log::Error("offer is null");
    Store::Buy(*bundle);
}

ItemList GetBundleItems(const Ref<IGoodsBundle>& bundle) {
    // The cast gives null both for no bundle and for one of another class, so both yield an empty
    // list.
    const auto* goods = dynamic_cast<const GoodsData*>(bundle.Get());
    return goods != nullptr ? goods->GetItems() : ItemList();
}

}  // namespace Tolvar::SDK
