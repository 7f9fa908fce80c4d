#pragma once

#include "items/inventory/DisplayType.h"
#include "items/stacks/ItemLight.h"
#include "progression/stages/TutorialStage.h"

// Stages that change or watch the player's items.

namespace Tolvar::SDK {

/// Gives, sets or takes items. It ignores storage limits and never takes more than the player has.
class TutorialActionGiveItem final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionGiveItem>& type);

    enum class ItemMode { Add, Set, Remove };

    ItemMode mode = ItemMode::Add;
    std::vector<ItemLight> Items{{}};
    DisplayType Display = DisplayType::Normal;
    /// The items fly from the first target's bubble instead of its view.
    bool FromBubble = false;

private:
    void Begin() override;
    Ref<SceneObject> FindSource();
    void SetCounts(const ItemList& list, SceneObject* source) const;
    void Remove(const ItemList& list, SceneObject* source) const;
};

/// Waits until the player gains any item other than experience.
class TutorialConditionAnyCollected final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionAnyCollected>& type);

private:
    void Begin() override;
};

/// Waits until the player has at least `Count` of an item.
class TutorialConditionsOnItemCollected final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionsOnItemCollected>& type);

    Ref<SDK::ItemData> ItemData;
    int Count = 1;
    /// Without it, only a gain of the item completes the stage, even if the player has enough already.
    bool instantComplete = true;

    std::string Autoname() const override;

private:
    void Begin() override;
    bool HasEnough() const;
};

/// Waits until the whole part of an item's count compares with `Count`. Without an item, it completes at once.
class TutorialConditionsOnItemCount final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionsOnItemCount>& type);

    enum class ConditionType { Equal, Less, More };

    Ref<SDK::ItemData> ItemData;
    int Count = 1;
    /// Content calls it "conditionType", because the key "type" names the class.
    ConditionType type = ConditionType::Equal;

    std::string Autoname() const override;

private:
    void Begin() override;
    bool IsMet() const;
};

}  // namespace Tolvar::SDK
