/*
 * An announced version and the player's progress towards it are tracked here. After the first load
 * at home, CheckVersion compares the remote version with the running one and shows the request.
 * The flag playerInformed then survives restarts as a version in the component's own profile
 * section. When the profile's version changes, OnVersionChanged uses up the flag and pays the
 * reward.
 */
#include "game/migrations/VCForceUpdate.h"

#include "core/data/JSONHelper.h"
#include "core/extensions/NativeTools.h"
#include "gui/windows/GUIController.h"
#include "items/goods/BundleDataBilling.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/PlayerData.h"
#include "services/plugins/RemoteConfigData.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* ForcedUpdateSection = "upForced";

// The text comes from outside, and anything that isn't a version counts as missing.
std::optional<GameVersion> ParseVersion(const std::string& text) {
    GameVersion version;
    if (text.empty() || FromValue(version, text) != nullptr) return {};
    return version;
}

}  // namespace

void VCForceUpdate::Describe(TypeBuilder<VCForceUpdate>& type) {
    type.Base<VCReactor>()
        .Field("RewardOnUpdate", &VCForceUpdate::rewardOnUpdate)
        .Field("titleOld", &VCForceUpdate::titleOld)
        .Field("textOld", &VCForceUpdate::textOld)
        .Field("buttonOld", &VCForceUpdate::buttonOld)
        .Field("titleNew", &VCForceUpdate::titleNew)
        .Field("textNew", &VCForceUpdate::textNew)
        .Field("buttonNew", &VCForceUpdate::buttonNew);
}

void VCForceUpdate::OnCreate() {
    PlayerData::SerializationSubscribe(ForcedUpdateSection, {this, [this](Player&) { return Serialize(); }},
                                       Bind<&VCForceUpdate::Deserialize>(this));
    RemoteConfigData::OnDataLoad.Add(this, [this] {
        // Remote data that arrives before the first load at home is not checked here, because
        // OnLoadFinished makes that check itself.
        if (ready) CheckVersion();
    });
    Player::OnLoadFinished.Add<&VCForceUpdate::OnLoadFinished>(this);
}

// The subscribed callbacks refer to this object, so they must not outlast it.
void VCForceUpdate::OnDestroy() { PlayerData::SerializationUnsubscribe(ForcedUpdateSection); }

void VCForceUpdate::OnLoadFinished() {
    // The exchange lets only the first load at home start a check. Later checks come from new
    // remote data.
    if (Player::IsAtHome() && !std::exchange(ready, true)) CheckVersion();
}

void VCForceUpdate::CheckVersion() {
    const std::optional<GameVersion> latest = ParseVersion(RemoteConfigData::GetRemoteString("current_version", ""));
    if (!latest) return;
    // The target follows the remote value even when the player has been asked already. After a
    // request for 1.2, an announced 1.3 opens no second dialog, but 1.3 is what gets saved.
    targetVersion = *latest;
    // Being offline leaves playerInformed unset, so a later check can still ask.
    if (targetVersion <= GameVersion::Current() || playerInformed || !Device::Current().NetworkReachable()) return;
    const Action<> openStore(this, [] { NativeTools::OpenURL(BundleDataBilling::StoreAppLink()); });
    GUIController::ShowDialog(titleOld.Text(), {GUIController::AddTextLabel(textOld.Text()),
                                                GUIController::AddButtonBlue(buttonOld.Text(), openStore)});
    playerInformed = true;
}

void VCForceUpdate::OnVersionChanged(Player& player) {
    if (!player.IsCurrent()) return;
    targetVersion = {};
    // The exchange comes first, so the flag is cleared even when no reward is configured.
    if (!std::exchange(playerInformed, false) || rewardOnUpdate.empty()) return;
    const ItemList reward = ItemLight::AsItems(rewardOnUpdate);
    PlayerItems::EffectDelayBegin();
    PlayerItems::Current()->AddItems(reward, &GetObject(), ProcessMethod::NoCheck, DisplayType::Drop);
    // The counters wait for these changes, so the button shows them too.
    const Action<> show(this, [held = PlayerItems::EffectDelayEnd()] { PlayerItems::EffectDelayExecute(held, -1); });
    GUIController::ShowDialog(
        titleNew.Text(),
        {GUIController::AddItemsList(textNew.Text(), reward), GUIController::AddButtonBlue(buttonNew.Text(), show)},
        show);
}

Value VCForceUpdate::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    // Only a version ahead of the running one is written. Once 1.3 runs, an announced 1.3 is left
    // out, and loading that save yields an uninformed player.
    if (playerInformed && targetVersion > GameVersion::Current()) saved->Set("ver", targetVersion.ToString());
    return saved;
}

void VCForceUpdate::Deserialize(Player& player, const Value& saved) {
    if (!player.IsCurrent()) return;
    // A missing or malformed "ver" gives no version, which resets both the flag and the target.
    const std::optional<GameVersion> announced =
        ParseVersion(JSONHelper::Get<std::string>(JSONHelper::GetRecord(saved), "ver"));
    playerInformed = announced.has_value();
    targetVersion = announced.value_or(GameVersion());
}

}  // namespace Tolvar::SDK
