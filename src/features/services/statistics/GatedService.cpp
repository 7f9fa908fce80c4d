/*
 * Holds an outside service back until the store's currency and the local player's profile are
 * known. Each Await method handles data that is already there at once, and otherwise subscribes to
 * the load event. The handlers unsubscribe before they call the derived class, so a later load
 * doesn't call it again.
 */
#include "services/statistics/GatedService.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/text/Utf8.h"
#include "items/goods/StoreCatalogue.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

bool IsCurrencyAdmitted(CurrencyListMode mode, const std::vector<std::string>& list, std::string_view code) {
    if (mode == CurrencyListMode::None) return true;
    const std::string wanted = Utf8::ToUpper(code);
    const bool isListed = std::ranges::any_of(list, [&](const auto& entry) { return Utf8::ToUpper(entry) == wanted; });
    // For a listed code BlackList compares true with false and refuses. An empty list makes
    // BlackList admit every code and WhiteList none.
    return isListed == (mode == CurrencyListMode::WhiteList);
}

void GatedService::Describe(TypeBuilder<GatedService>& type) { type.Name("Tolvar.SDK.GatedService").Base<Component>(); }

void GatedService::AwaitCurrency() {
    if (StoreCatalogue::IsLoaded()) return HandleCatalogue();
    subscriptions.Add<&GatedService::HandleCatalogue>(StoreCatalogue::OnLoaded, this);
}

void GatedService::HandleCatalogue() {
    subscriptions.Remove<&GatedService::HandleCatalogue>(StoreCatalogue::OnLoaded, this);
    DecideByCurrency(StoreCatalogue::CurrencyCode());
}

void GatedService::AwaitProfileId() {
    if (Player::Current() && Player::Current()->IsLoadedSuccessfully()) return HandlePlayer(*Player::Current());
    subscriptions.Add<&GatedService::HandlePlayer>(Player::OnAfterLoaded, this);
}

void GatedService::HandlePlayer(Player& player) {
    // The subscription stays in place when another player has loaded, and waits for the current
    // one.
    if (!player.IsCurrent()) return;
    subscriptions.Remove<&GatedService::HandlePlayer>(Player::OnAfterLoaded, this);
    // An exception from the service must not make the profile's load fail.
    if (player.ProfileId > 0) Guard(this, [&] { SetProfileId(std::to_string(player.ProfileId)); });
}

}  // namespace Tolvar::SDK
