#pragma once

#include "characters/people/EntityNPC.h"

namespace Tolvar::SDK {

class UIValueSlider;

/// Counts the requests of tourists that the player completes, and opens a lootbox for every few of them.
class EntityDeskZoo final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityDeskZoo>& type);

    uint8_t TasksToBonus = 5;
    uint8_t TasksCurrent = 0;  // completed requests that have not earned a lootbox yet

    /// Opens one lootbox if enough requests have been counted.
    void TryGetBonus();

    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void Init() override;
    void Deinit() override;
    void UpdateBonus(const EntityNPC::QuestEnd& end);

    int zooLootbox = 0;
};

/// Shows the progress of the EntityDeskZoo in a tourist's window, and hides itself for all other entities.
class ZooIndicator final : public Component {
public:
    static void Describe(TypeBuilder<ZooIndicator>& type);

    void SetValues();

    void OnCreate() override;

private:
    void OnOpenTarget(const Ref<EntityBase>& target);

    Ref<UIValueSlider> slider;
};

}  // namespace Tolvar::SDK
