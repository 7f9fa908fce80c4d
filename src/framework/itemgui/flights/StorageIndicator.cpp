/*
 * Binds an indicator to one storage of the current player and keeps its bar at the storage's real
 * amount, whatever value a flight passes in. Binding waits until the player has loaded, and later
 * updates refresh the bar only if they concern the bound storage. Flights make the indicator
 * visible, and a delayed routine then hides it unless it is set to stay for a full storage.
 */
#include "itemgui/flights/StorageIndicator.h"

#include "engine/canvas/Image.h"
#include "gui/sliders/UIValueSlider.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void StorageIndicator::Describe(TypeBuilder<StorageIndicator>& type) {
    type.Name("StorageIndicator")
        .Base<ResourceIndicator>()
        .Field("isEnableIfFull", &StorageIndicator::isEnableIfFull)
        .Field("StorageTag", &StorageIndicator::storageTag)
        .Field("modeSwitcher", &StorageIndicator::modeSwitcher)
        .Field("textModeSwitcher", &StorageIndicator::textModeSwitcher);
}

void StorageIndicator::OnCreate() {
    ResourceIndicator::OnCreate();
    Storage::OnStorageUpdate.Add<&StorageIndicator::HandleUpdate>(this);
    Player::OnAfterLoaded.Add<&StorageIndicator::HandleLoaded>(this);
    IconEnable(false);
    // The load event may already have passed, so a loaded player is bound directly.
    if (const Ref<Player>& player = Player::Current(); player && player->IsLoaded()) HandleLoaded(*player);
}

void StorageIndicator::Init(const std::string& storageName) {
    storageTag = storageName;
    if (const Ref<Player>& player = Player::Current(); player && player->IsLoaded()) HandleLoaded(*player);
}

void StorageIndicator::HandleLoaded(Player& player) {
    if (!player.IsCurrent()) return;
    storage = &PlayerItems::Current()->GetStorage(storageTag);
    icon->SetSprite(storage->StorageIcon());
    Refresh();
    IconEnable(IsToStay());
}

void StorageIndicator::HandleUpdate(Storage& updated) {
    if (storage == &updated) Refresh();
}

void StorageIndicator::Refresh() {
    const bool isUnlimited = storage->Unlimited();
    // An unlimited storage has no fill ratio, so its bar is drawn full, as 1 of 1.
    if (slider && isUnlimited) slider->SetInstant(1, 1);
    if (slider && !isUnlimited) slider->Set(storage->CurrentAmount(), storage->Size());
    if (modeSwitcher) modeSwitcher->SetMode(isUnlimited ? 1 : 0);
}

void StorageIndicator::SetValue(double) {
    if (storage) Refresh();
}

// Flights -------------------------------------------------------------------------------------------------------------

void StorageIndicator::AnimationStart(const OwnerKey& key, double, int steps) {
    // Replaces the flight's target with the storage's own amount. Before a storage is bound, the
    // flight is ignored.
    if (storage) ResourceIndicator::AnimationStart(key, storage->CurrentAmount(), steps);
}

void StorageIndicator::OnAnimationStart() {
    // A hide still pending from the previous flight would switch the icon off during this one.
    hiding.Stop();
    // Items may have been taken out while the indicator was hidden. Its bar must not shrink while others fly in.
    if (slider && slider->Value() > storage->CurrentAmount()) {
        slider->SetInstant(storage->CurrentAmount(), storage->Size());
    }
    IconEnable(true);
}

void StorageIndicator::OnAnimationEnd() {
    ResourceIndicator::OnAnimationEnd();
    // Restarting counts the delay from the end of the latest flight.
    Restart(hiding, HideLater());
}

Routine<> StorageIndicator::HideLater() {
    co_await Seconds(2.5);
    // Fullness is checked after the wait, so changes made meanwhile count.
    IconEnable(IsToStay());
}

bool StorageIndicator::IsToStay() const { return isEnableIfFull && storage && storage->IsFull(); }

void StorageIndicator::IconEnable(bool on) {
    ResourceIndicator::IconEnable(on);
    if (slider) slider->GetObject().SetActive(on);
    if (textModeSwitcher && isEnableIfFull) textModeSwitcher->SetMode(IsToStay() ? 1 : 0);
}

void StorageIndicator::Pulse() {
    IconEnable(true);
    ResourceIndicator::Pulse();
}

void StorageIndicator::FinalPulse() {
    IconEnable(true);
    ResourceIndicator::FinalPulse(0.8f);
}

}  // namespace Tolvar::SDK
