#pragma once

#include "progression/achievements/AchievementCondition.h"

namespace Tolvar::SDK {

class ItemData;
class TaskData;

/// Completes only when other code completes it.
class AchievementConditionEmpty final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<AchievementConditionEmpty>& type);
};

/// Completes when the construction of a listed entity is finished.
class AchievementConditionBuild final : public WithEntityFilter<TutorialCondition> {
public:
    static void Describe(TypeBuilder<AchievementConditionBuild>& type);

private:
    void Begin() override;
};

/// Sets the count to the number of listed entities on the map, finished or not, whenever the player places one.
class AchievementConditionBuyEntity final : public WithEntityFilter<AchievementCondition> {
public:
    static void Describe(TypeBuilder<AchievementConditionBuyEntity>& type);
    bool IsIncremental() const override { return false; }

private:
    void Begin() override;
    void End() override;
};

/// Counts the entities that the player buys.
class AchievementConditionBuy final : public WithEntityFilter<AchievementCondition> {
public:
    static void Describe(TypeBuilder<AchievementConditionBuy>& type);

private:
    void Begin() override;
};

/// Counts the prices of the entities that the player buys.
class AchievementConditionSpent final : public WithEntityFilter<AchievementCondition> {
public:
    static void Describe(TypeBuilder<AchievementConditionSpent>& type);

private:
    void Begin() override;
};

/// Counts the listed items that the player receives from any source.
class AchievementConditionCollect final : public AchievementCondition {
public:
    static void Describe(TypeBuilder<AchievementConditionCollect>& type);

private:
    void Begin() override;

    std::vector<Ref<ItemData>> items;
};

/// Counts the drops that the player collects from listed producers. A drop is one step, however many items it holds.
class AchievementConditionCollectFrom final : public WithEntityFilter<AchievementCondition> {
public:
    static void Describe(TypeBuilder<AchievementConditionCollectFrom>& type);

private:
    void Begin() override;

    std::vector<Ref<ItemData>> items;  // Only drops of the first item count; with an empty list, all do.
};

/// Counts the production jobs that begin.
class AchievementConditionStartProduce final : public WithEntityFilter<AchievementCondition> {
public:
    static void Describe(TypeBuilder<AchievementConditionStartProduce>& type);

private:
    void Begin() override;
};

/// Completes when the player fulfils a task whose generator, or the generator's category, is listed.
class AchievementConditionFulfill final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<AchievementConditionFulfill>& type);

private:
    void Begin() override;

    std::vector<StringHashed> categories;
    std::vector<Ref<TaskData>> tasks;
};

/// Sets the count to the number of days played, two seconds after it begins.
class AchievementConditionNextDay final : public AchievementCondition {
public:
    static void Describe(TypeBuilder<AchievementConditionNextDay>& type);
    bool IsIncremental() const override { return false; }

private:
    void Begin() override;
    void End() override;
    void CountDays();
};

/// Sets the count to the town's population whenever that changes.
class AchievementConditionPopulation final : public AchievementCondition {
public:
    static void Describe(TypeBuilder<AchievementConditionPopulation>& type);
    bool IsIncremental() const override { return false; }

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
