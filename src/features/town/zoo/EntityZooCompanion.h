#pragma once

#include "characters/pets/EntityCompanion.h"
#include "items/stacks/ItemDynamic.h"

namespace Tolvar::SDK {

class MetricSettings;

/// The items that a zoo pet gives when its progress reaches a step.
struct PetPresent {
    static void Describe(TypeBuilder<PetPresent>& type);

    int progress = 0;
    std::vector<ItemDynamic> rewards;
};

/// A pet that is nursed until it can move to the zoo. Its progress grows by one step whenever all of its needs have
/// been filled, and it leaves at the step of its last present.
class EntityZooCompanion final : public EntityCompanion {
public:
    static void Describe(TypeBuilder<EntityZooCompanion>& type);

    /// Raised after one of a pet's needs was filled.
    static StaticEvent<EntityZooCompanion&> OnMetricChanged;

    int PresentProgressCurrent = 0;

    const std::vector<PetPresent>& PresentRewards() const { return presentRewards; }
    /// Returns the present of the current step, or null.
    const PetPresent* GetCurrentPresent() const;
    /// Returns the progress as a fraction of the last step.
    float GetPresentProgress() const;
    /// Queues the zoo's animal and destroys the pet.
    void AddToZoo();

    void Start() override;
    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void Init() override;
    void Deinit() override;

    int LastStep() const;
    void NoteFilled(MetricSettings& need);
    void TakeStep();
    void GivePresent(const PetPresent& present);
    void PlayState(const char* name) const;

    // Read from the data file.
    std::vector<PetPresent> presentRewards;
    Ref<SDK::EntityData> zooEntity;
    std::string presentAdTag = "dig_animal_reward";

    std::vector<Ref<MetricSettings>> completedMetrics;  // the needs filled since the last step
};

}  // namespace Tolvar::SDK
