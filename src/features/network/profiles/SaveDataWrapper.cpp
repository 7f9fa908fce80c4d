/*
 * Takes a snapshot of the current player's level and configured item counts at each load and save,
 * and answers a request for the summary from that snapshot. Whatever the player has gained since
 * then is not in the answer.
 */
#include "network/profiles/SaveDataWrapper.h"

#include "engine/text/NumberText.h"
#include "items/inventory/PlayerItems.h"
#include "network/profiles/ProfileController.h"
#include "network/server/NetworkConfig.h"

namespace Tolvar::SDK::Network {

void SaveDataWrapper::Init() {
    if (std::exchange(subscribed, true)) return;
    Player::OnAfterLoaded.Add<&SaveDataWrapper::TakeSummary>();
    Player::OnSaving.Add<&SaveDataWrapper::TakeSummary>();
    ProfileController::SaveData.Add<&SaveDataWrapper::ProfileSaveData>();
}

void SaveDataWrapper::Reset() {
    subscribed = false;
    dict.clear();
    level.clear();
}

void SaveDataWrapper::TakeSummary(Player& player) {
    if (!player.IsCurrent() || !NetworkConfig::Instance()) return;
    level = std::to_string(player.Level());
    dict.clear();
    const Ref<PlayerItems> items = PlayerItems::Current();
    for (const std::string& name : NetworkConfig::SaveDataItems()) {
        // Without an inventory, each configured item still gets an entry, with the count 0.
        dict[name] = NumberText(items ? items->ItemCount(name) : 0.0).ToString();
    }
}

SaveSummary SaveDataWrapper::ProfileSaveData(const Ref<Player>& player) {
    if (!player) return {};
    SaveSummary summary = dict;
    // The level goes into the copy, so the stored item counts stay free of it.
    if (NetworkConfig::SaveDataUseLevel()) summary["level"] = level;
    return summary;
}

}  // namespace Tolvar::SDK::Network
