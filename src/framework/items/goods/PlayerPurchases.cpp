#include "items/goods/PlayerPurchases.h"

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "items/goods/GoodsController.h"
#include "items/goods/PlayerValue.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

std::vector<PlayerPurchases::Receipt> PlayerPurchases::held;

void PlayerPurchases::Describe(TypeBuilder<PlayerPurchases>& type) {
    type.Name("Tolvar.SDK.Goods.PlayerPurchases").Base<PlayerStored<PlayerPurchases>>();
}

void PlayerPurchases::OnCreate() { Player::OnLoadFinished.Add<&PlayerPurchases::HandleLoadFinished>(this); }

void PlayerPurchases::Accept(Receipt receipt) {
    held.push_back(std::move(receipt));
    if (Current() && !Player::Current()->IsLoading()) Current()->Process();
}

void PlayerPurchases::HandleLoadFinished(Player& loaded) {
    if (GetPlayer() == &loaded && loaded.IsCurrent()) Process();
}

void PlayerPurchases::Process() {
    if (!GetPlayer()->Loaded() || Player::Active() != GetPlayer()) return;
    GrantUnfinished();
    while (!held.empty()) {
        const Receipt receipt = held.front();
        held.erase(held.begin());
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
    GetPlayer()->Save(true);
    GetPlayer()->CurrentProfileLoader()->FinishSaving();
}

Shared<JsonObject> PlayerPurchases::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("open", JSONHelper::ToJsonArray(unfinished));
    return saved;
}

void PlayerPurchases::Deserialize(const Shared<JsonObject>& saved) {
    unfinished = JSONHelper::FromJsonArray<std::string>(JSONHelper::Get<Shared<JsonArray>>(saved, "open"));
}

}  // namespace Tolvar::SDK
