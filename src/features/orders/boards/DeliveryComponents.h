#pragma once

#include <vector>

#include "engine/events/Subscriptions.h"
#include "entities/components/CustomComponent.h"
#include "items/tasks/TaskData.h"
#include "items/tasks/TaskGroup.h"

namespace Tolvar::SDK {

class EntityDelivery;

/// Gives requests of a board sub-tasks. Each group is bound to one request of the delivery target with the group's key,
/// and that request counts as handed over when the group's sub-tasks are done.
class CCDeliveryTaskGroup final : public CustomComponent {
public:
    static void Describe(TypeBuilder<CCDeliveryTaskGroup>& type);

    const std::vector<Shared<TaskGroup>>& Groups() const { return groups; }

    void Init(EntityBase& entity) override;
    void DeInit() override;
    void OnRemove() override;
    Shared<JsonObject> Serialize() const override;
    /// The groups are restored in the next frame, because the board reads its requests after its components.
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void BindGroups();
    void UnbindGroups();
    void Restore();

    std::vector<Shared<TaskGroup>> groups;
    Shared<JsonObject> unrestored;
    Subscriptions subscriptions;
};

/// Pays a board's sends by the number of requests handed over, in one lootbox, and empties the board after each send.
/// It reacts to all boards of its owner's kind.
class CCDeliveryTaskRow final : public CustomComponent {
public:
    static void Describe(TypeBuilder<CCDeliveryTaskRow>& type);

    /// One step of the row.
    struct Reward {
        static void Describe(TypeBuilder<Reward>& type);

        int StepNumber = 1;  // the number of requests that reaches the step
        NamedArguments AdditionalArgs;
    };

    /// Returns the steps in ascending order.
    const std::vector<Reward>& RewardsSetting() const { return rewardsSetting; }
    /// Returns one task for each step, whose rewards the step pays.
    const std::vector<Shared<QuestInfo>>& GeneratedRewards() const { return generatedRewards; }

    /// Replaces delivered requests with new ones, without paying their own rewards.
    void ForceGenerate();

    void Init(EntityBase& entity) override;
    void DeInit() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    bool IsSameKind(const EntityDelivery& other) const;
    void GenerateRewards(EntityDelivery& generated);
    void FinishSend(EntityDelivery& sender);
    void PayRow(int handedOver) const;

    std::vector<Reward> rewardsSetting;
    Ref<TaskData> taskData;
    int rewardLootbox = -1;

    Ref<EntityDelivery> board;
    std::vector<Shared<QuestInfo>> generatedRewards;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
