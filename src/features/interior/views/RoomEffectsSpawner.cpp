/*
 * Turns room events into particles, sounds and reward windows. For particles, Initialize follows
 * one room, whose unlock and pick events hand a list of effects to SpawnEffect; that schedules one
 * PlayEffect call for each changed item and effect. The sound and reward components work apart
 * from this: they listen to events that belong to a class and not to one room, so they react
 * whichever room the spawner follows.
 */
#include "interior/views/RoomEffectsSpawner.h"

#include <cmath>

#include "core/runtime/Delay.h"
#include "engine/particles/Particles.h"
#include "engine/pools/Pool.h"
#include "gui/windows/GUIManager.h"
#include "interior/rooms/InteriorController.h"
#include "interior/rooms/InteriorViewController.h"
#include "interior/rooms/Room.h"
#include "interior/views/InteriorView.h"
#include "itemgui/flights/ItemDropInterface.h"
#include "presentation/effects/EffectsImplementation.h"
#include "presentation/sound/Sound.h"

namespace Tolvar::SDK {

void RoomEffectsSpawner::Describe(TypeBuilder<RoomEffectsSpawner>& type) {
    type.Base<Component>()
        .Field("unlockEffect", &RoomEffectsSpawner::unlockEffect)
        .Field("finalPlacementEffect", &RoomEffectsSpawner::finalPlacementEffect)
        .Field("effectOnRewardCollected", &RoomEffectsSpawner::effectOnRewardCollected)
        .Field("effectTime", &RoomEffectsSpawner::effectTime)
        .Field("roomView", &RoomEffectsSpawner::roomView);
}

// Old subscriptions go first, so a second call, even with the same room, can't make one unlock
// play its effects twice. The room is kept because SpawnEffect reads the data from it when an
// event arrives.
void RoomEffectsSpawner::Initialize(IRoom& room) {
    DeInitialize();
    currentRoom = Shared<IRoom>(&room);
    subscriptions.Add(room.OnVariantUnlocked, this,
                      [this](const IRoom::Unlock& unlock) { SpawnEffect(unlock.item, unlock.variant, unlockEffect); });
    subscriptions.Add(room.OnVariantPicked, this, [this](const std::string& item, const std::string& variant) {
        SpawnEffect(item, variant, finalPlacementEffect);
    });
    subscriptions.Add<&RoomEffectsSpawner::PlayFinishEffectOnCollectReward>(room.OnRoomCollectReward, this);
}

void RoomEffectsSpawner::SpawnEffect(const std::string& item, const std::string& variant,
                                     const std::vector<std::string>& effects) {
    const Ref<RoomData> data = currentRoom->Data();
    const RoomStage* stage = FindRoomRecord(data->stages, item);
    const RoomItemGroup* group = data->GetGroup(item);
    if (stage == nullptr || group == nullptr) return;
    // The delay grows with the distance of the camera node from the middle, (0.5, 0.5): a node at
    // (0.8, 0.9) gives hypot(0.3, 0.4) = 0.5, one in the middle gives 0.
    const double delay = std::hypot(group->cameraNode.x - 0.5, group->cameraNode.y - 0.5);
    // A stage of level 2 covers levels 0 and 1, so the effects also play on what the earlier level
    // changed. The second bound covers a group with fewer levels than the stage asks for.
    for (int level = 0; level < stage->level && level < std::ssize(group->levels); ++level) {
        for (const RoomItemGroup::ItemUpgrade& upgrade : group->levels[level].itemStates) {
            using enum RoomItemGroup::ItemState;
            // A change of any other kind leaves the look empty, which PlayEffect takes as the
            // default variant.
            std::string look;
            if (upgrade.change == Repaired) look = data->GetMinorUpgrade(upgrade.item);
            if (upgrade.change == Upgraded) look = variant;
            if (upgrade.change == ForcedVariant) look = upgrade.forcedVariant;
            for (const std::string& effect : effects) {
                // This runs after the method has returned, when Initialize may have switched to
                // another room, so it holds its own copies of the names and its own Ref to the
                // data.
                const auto play = [this, data, changed = upgrade.item, look, effect] {
                    PlayEffect(*data, changed, look, effect);
                };
                Delay::CallIn(Action<>(this, play), delay);
            }
        }
    }
}

void RoomEffectsSpawner::PlayEffect(const RoomData& data, const std::string& item, const std::string& variant,
                                    const std::string& effect) const {
    const ItemVariant* look = data.GetItemVariant(item, variant.empty() ? data.defaultVariant : variant);
    const Ref<Pool> pool = Pool::Find("particles");
    if (look == nullptr || !pool) return;
    for (const ItemPart& part : look->parts) {
        const Ref<IInteriorViewSlot> slot = roomView->FindSlot(part.slot);
        // A part without a slot in the view loses only its own effect. A failed Take ends the loop
        // instead, since the remaining parts would ask the pool for the same effect.
        if (!slot) continue;
        const Ref<SceneObject> object = pool->Take(effect, {.position = slot->Transform().Position()});
        if (!object) return;
        for (const Ref<Particles>& particles : object->FindAllBelow<Particles>(Search::All)) particles->Play();
        pool->Return(*object, 2);
    }
}

void RoomEffectsSpawner::PlayFinishEffectOnCollectReward() {
    // An empty name, which is the default, turns this effect off.
    if (!effectOnRewardCollected.empty())
        EffectsImplementation::SpawnEffect(roomView->GetObject().Position(), effectOnRewardCollected);
}

void SoundInteriorController::Describe(TypeBuilder<SoundInteriorController>& type) { type.Base<Component>(); }

void SoundInteriorController::OnEnable() {
    InteriorViewController::OnStageComplete.Add<&SoundInteriorController::PlayStageSound>(this);
}
// Mirrors OnEnable. The event outlasts this component's enabled state, so without the removal
// stages would still sound while it is disabled.
void SoundInteriorController::OnDisable() {
    InteriorViewController::OnStageComplete.Remove<&SoundInteriorController::PlayStageSound>(this);
}

void SoundInteriorController::PlayStageSound(IRoom&, const RoomStage& stage) {
    if (!stage.soundOnStageCompleteTag.empty()) Sound::Play(stage.soundOnStageCompleteTag);
}

void RoomRewardDrop::Describe(TypeBuilder<RoomRewardDrop>& type) { type.Base<Component>(); }

// Two events lead to two presentations: the one of Room sends its items to a popup, the one of
// InteriorController opens the drop window through ShowLootbox.
void RoomRewardDrop::OnCreate() {
    Room::OnCollectReward.Add<&RoomRewardDrop::OnCollectReward>(this);
    InteriorController::OnRoomCollectReward.Add(
        this, [this](const InteriorController::Reward& reward) { ShowLootbox(reward.items); });
}

void RoomRewardDrop::OnCollectReward(const ItemList& items) {
    PlayerItems::EffectDelayExecute(items, &GetObject(), DisplayType::Popup);
}

void RoomRewardDrop::ShowLootbox(const ItemList& items) {
    if (items.empty()) return;
    // Only the first item is presented. Its record is read now because `items` is a reference that
    // may be gone when the delay ends; the window is looked up only then, and without one nothing
    // is shown.
    const auto show = [record = items.front()->Data()] {
        if (const Ref<ItemDropInterface> window = GUIManager::GetWindow<ItemDropInterface>()) window->Show(record);
    };
    Delay::CallIn(Action<>(this, show), 1);
}

}  // namespace Tolvar::SDK
