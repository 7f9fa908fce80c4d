#pragma once

#include <algorithm>

#include "core/data/StringHashed.h"
#include "entities/base/EntityBase.h"
#include "player/profile/Player.h"
#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// A condition that gives an AchievementObserver the number of steps to count. A success list without any such
/// condition is worth one step.
class AchievementCondition : public TutorialCondition {
public:
    static void Describe(TypeBuilder<AchievementCondition>& type) {
        type.Name("Tolvar.SDK.Achievements.AchievementCondition").Base<TutorialCondition>();
    }

    int Steps = 0;
    /// Returns true if Steps is added to the achievement's count, and false if it replaces the count.
    virtual bool IsIncremental() const { return true; }

protected:
    AchievementCondition() = default;

    void Begin() override { Steps = 0; }
    /// Sets Steps to the whole part of `count` and completes the stage.
    void CompleteWith(double count) {
        Steps = static_cast<int>(std::clamp<double>(count, INT32_MIN, INT32_MAX));
        Complete();
    }
};

/// Adds to a stage the designer's choice of entities, by category or by record.
template<class Stage>
class WithEntityFilter : public Stage {
public:
    static void Describe(TypeBuilder<WithEntityFilter>& type) {
        type.template Base<Stage>()
            .Field("categories", &WithEntityFilter::categories)
            .Field("entities", &WithEntityFilter::entities);
    }

protected:
    WithEntityFilter() = default;

    /// Returns whether the entity's category or record is listed. With empty lists, nothing is.
    bool IsListed(const EntityBase& entity) const {
        const EntityData& record = entity.EntityData();
        return std::ranges::count(categories, record.Category(), &StringHashed::Hash) > 0 ||
               std::ranges::count(entities, &record, &Ref<EntityData>::Get) > 0;
    }
    /// Returns whether the entity belongs to the local player, whose profile has loaded, and is listed. With empty
    /// lists, every such entity matches.
    bool IsOwnMatch(const EntityBase& entity) const {
        const Ref<Player> player = entity.Player();
        const bool isAny = categories.empty() && entities.empty();
        return player && player->IsCurrent() && player->Loaded() && (isAny || IsListed(entity));
    }

private:
    std::vector<StringHashed> categories;
    std::vector<Ref<EntityData>> entities;
};

}  // namespace Tolvar::SDK
