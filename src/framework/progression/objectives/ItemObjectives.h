#pragma once

#include "progression/quests/QuestLogicOf.h"

// Objectives about the player's inventory.

namespace Tolvar::SDK {

class EntityData;

/// Returns a text that says which building makes `item`, or else the item's own description.
std::string GetItemHint(const Ref<ItemData>& item);

/// Asks the player to gain, hold, hand over or spend an amount of an item.
class QuestLogicCollect final : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicCollect>& type);

    enum class Kind {
        Collect,  // counts what is gained after the quest began
        Store,    // counts what the player holds
        Bring,    // like Store, but the items are taken when the reward is paid
        Spend     // counts what is lost after the quest began
    };

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;
    std::string Autoname() const override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;
    void HandleItems(int id, double change);
    bool IsCounted() const { return QuestKind == Kind::Collect || QuestKind == Kind::Spend; }
    double Progress() const;

    Kind QuestKind = Kind::Collect;
    ItemLight item;
    Ref<EntityData> shownEntity;  // What "Show me" leads to, instead of the item's source.
    double progress = 0;
};

class ObjectiveMoney final : public Objective {
public:
    static void Describe(TypeBuilder<ObjectiveMoney>& type);

    /// Scales the goal.
    float Koef = 1;
    double Required = 0, Progress = 0;
    /// The number of producers, scaled by Koef.
    int ClickCount = 0;

    /// Sets the goal to what one collection from each producer of `currency` yields, rounded up to hundreds.
    void Generate(const Ref<ItemData>& currency);
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
};

/// Asks the player to earn an amount of a currency that depends on their buildings. It counts from its stage's start.
class QuestLogicCollectMoney final : public QuestLogicOf<ObjectiveMoney> {
public:
    static void Describe(TypeBuilder<QuestLogicCollectMoney>& type);

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;
    bool ShouldAbandon() override { return Obj() != nullptr && Obj()->ClickCount < 1; }
    ItemList GetBonusReward() override;
    int GetCost() const override;

private:
    void OnGenerate() override;
    void OnObjectiveStart() override;

    Ref<ItemData> ItemType;
    std::vector<ItemLight> RewardPerClick;
};

class QuestLogicGetDrop_Objective final : public Objective {
public:
    static void Describe(TypeBuilder<QuestLogicGetDrop_Objective>& type);

    /// The number of collections that the objective should take on average.
    float Koef = 30;

    /// Returns the item and the count to own. It defaults to one coin.
    Item& Target();
    void Generate(const Ref<ItemData>& item);
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    Shared<Item> target;
};

/// Asks the player to own an amount of an item that is picked by level. The items are taken when the act ends.
class QuestLogicGetDrop final : public QuestLogicOf<QuestLogicGetDrop_Objective> {
public:
    static void Describe(TypeBuilder<QuestLogicGetDrop>& type);

    struct ItemLevelInfo {
        static void Describe(TypeBuilder<ItemLevelInfo>& type);

        Ref<ItemData> Item;
        int MinLevel = 0;
    };

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override {}
    bool ShouldAbandon() override;
    ItemList GetBonusReward() override;

private:
    void OnGenerate() override;
    void OnObjectiveStart() override;
    void OnOwnerEnd() override;
    bool IsMet() const;

    std::vector<ItemLevelInfo> PossibleItems;
    std::vector<ItemLight> RewardPerItem;
};

/// Asks the player to find an item that drops by chance at any producer while the quest runs.
class QuestLogicGetRandomDrop final : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicGetRandomDrop>& type);

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;
    bool IsMet();

    ItemLight ItemToGet;
    float DropChance = 0.01f;
    bool isFound = false;
};

}  // namespace Tolvar::SDK
