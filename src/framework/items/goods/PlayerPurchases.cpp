/*
 * Turns payments reported by the store into granted bundles, in steps that can resume after a
 * restart. Accept queues a receipt in the static `early` list, which needs no player. Process
 * moves it to the player's saved `receipts`, then to `unfinished` while the payment is registered,
 * and GrantUnfinished grants the contents and saves. Process runs once the current player has
 * loaded, either from Accept or when loading finishes.
 */
#include "items/goods/PlayerPurchases.h"

#include "core/data/JSONHelper.h"
#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "items/goods/GoodsController.h"
#include "items/goods/PlayerValue.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

std::vector<PlayerPurchases::Receipt> PlayerPurchases::early;

void PlayerPurchases::Describe(TypeBuilder<PlayerPurchases>& type) {
    type.Name("Tolvar.SDK.Goods.PlayerPurchases").Base<PlayerStored<PlayerPurchases>>();
}

void PlayerPurchases::OnCreate() { Player::OnLoadFinished.Add<&PlayerPurchases::HandleLoadFinished>(this); }

void PlayerPurchases::Accept(Receipt receipt) {
    early.push_back(std::move(receipt));
    // Without a player the receipt stays in `early` until HandleLoadFinished runs for a current
    // one.
    if (!Current()) return;
    if (Current()->GetPlayer()->IsLoading()) {
        Delay::Coroutine(ProcessAfterLoad());
    } else {
        Current()->Process();
    }
}

Routine<> PlayerPurchases::ProcessAfterLoad() {
    while (Current() && Current()->GetPlayer()->IsLoading()) co_await Frame();
    // The current player may have changed or gone during the wait, so it is looked up again. If
    // HandleLoadFinished has already emptied `early`, there is nothing left to move.
    if (Current()) Current()->Process();
}

void PlayerPurchases::HandleLoadFinished(Player& loaded) {
    if (GetPlayer() == &loaded && loaded.IsCurrent()) Process();
}

void PlayerPurchases::Process() {
    // Returning before `early` is touched keeps the receipts queued for a later call.
    if (!GetPlayer()->Loaded()) return;
    receipts.insert(receipts.end(), early.begin(), early.end());
    early.clear();
    // Away from home nothing is granted. The receipts are written to the profile at once and
    // handled by a later Process.
    if (!Player::IsAtHome()) {
        GetPlayer()->SaveComponent(*this);
        return GetPlayer()->CurrentProfileLoader()->FinishSaving();
    }
    // Tags restored from a save go first. They are granted without passing through
    // PurchaseValidated, which is for receipts.
    GrantUnfinished();
    while (!receipts.empty()) {
        // This must be a copy, because erasing the element would leave a reference dangling.
        const Receipt receipt = receipts.front();
        receipts.erase(receipts.begin());
        // The tag is recorded before the listeners run, so a save made during registration holds
        // the purchase as still to be granted and not as a new payment.
        unfinished.push_back(receipt.shopTag);
        Guard(this, [&] {
            PlayerValue::Current()->PurchaseValidated(receipt.shopTag, receipt.price, receipt.currency, true);
            PlayerValue::Current()->TryRegisterFirstPurchaseInDays();
        });
        GrantUnfinished();
    }
}

void PlayerPurchases::GrantUnfinished() {
    if (unfinished.empty()) return;
    // The list is emptied first, so that a save made by a listener can't lead to a second grant.
    for (const std::string& shopTag : std::exchange(unfinished, {})) {
        const Ref<IGoodsBundle> bundle = GoodsController::GetByID(shopTag);
        if (!bundle) continue;
        Guard(this, [&] {
            bundle->Purchase();
            GoodsController::CallBuyEvent(*bundle);
        });
    }
    // Saving after the grants stores the emptied list, so the same tags aren't granted again at
    // the next load.
    GetPlayer()->Save(true);
    GetPlayer()->CurrentProfileLoader()->FinishSaving();
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> PlayerPurchases::Receipt::Serialize() const {
    return MakeShared<JsonObject>(
        JsonObject{{"tag", shopTag}, {"price", Value(price).To<std::string>()}, {"iso", currency}});
}

void PlayerPurchases::Receipt::Deserialize(const Shared<JsonObject>& saved) {
    shopTag = JSONHelper::Get<std::string>(saved, "tag");
    price = JSONHelper::Get<float>(saved, "price");
    currency = JSONHelper::Get<std::string>(saved, "iso");
}

Shared<JsonObject> PlayerPurchases::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    // "open" holds the tags still to be granted, and "paid" the receipts not yet registered. The
    // second is left out when empty.
    saved->Set("open", JSONHelper::ToJsonArray(unfinished));
    if (!receipts.empty()) saved->Set("paid", JSONHelper::Serialize(receipts));
    return saved;
}

void PlayerPurchases::BeforeDeserialize(const Shared<JsonObject>&) {
    // Clears what belongs to the profile but leaves `early`, whose receipts haven't been assigned
    // to a player yet.
    receipts.clear();
    unfinished.clear();
}

void PlayerPurchases::Deserialize(const Shared<JsonObject>& saved) {
    receipts = JSONHelper::Deserialize<Receipt>(saved, "paid");
    unfinished = JSONHelper::FromJsonArray<std::string>(JSONHelper::FindList(saved, "open"));
}

}  // namespace Tolvar::SDK
