#pragma once

#include "core/config/PlatformType.h"
#include "core/data/Expression.h"
#include "core/database/Database.h"
#include "engine/assets/Template.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

/// The identifiers of one achievement level in the game services of each platform.
struct AchievementId {
    static void Describe(TypeBuilder<AchievementId>& type);

    struct Collation {
        static void Describe(TypeBuilder<Collation>& type);

        std::string id;
        PlatformType platform = PlatformType::NONE;
    };

    static const AchievementId Empty;

    std::vector<Collation> collations;

    int Count() const { return static_cast<int>(collations.size()); }
    /// Returns the first identifier for `platform`, or an empty string. The default is the running platform.
    std::string Get(PlatformType platform) const;
    std::string Get() const;
};

struct AchievementLevel {
    static void Describe(TypeBuilder<AchievementLevel>& type);

    int Goal = 0;
    /// The count with which the level starts. If it is at least the previous level's goal, the count runs on instead.
    int InitSteps = 0;
    std::vector<ItemLight> Reward = {};
    AchievementId SocialID = {};
};

/// The formulas that generate the levels of an endless achievement. Their argument "L" is the level index, from 0.
struct AchievementEndless {
    static void Describe(TypeBuilder<AchievementEndless>& type);

    struct LevelExpressionItem {
        static void Describe(TypeBuilder<LevelExpressionItem>& type);

        Ref<ItemData> Item;
        Expression count = "0";
    };

    Expression goalExpression = "0", initExpression = "0";
    std::vector<LevelExpressionItem> rewards;

    AchievementLevel GetLevel(int index) const;
};

/// The designer's record of one achievement.
class AchievementData final : public DatabaseEntryOf<> {
public:
    static void Describe(TypeBuilder<AchievementData>& type);

    /// Return localisation keys. The description takes the level's goal as {0}.
    const std::string& Title() const { return title; }
    const std::string& Description() const { return description; }
    /// A hidden achievement isn't revealed until its current level is reached.
    bool IsHidden() const { return isHidden; }
    /// Returns whether the achievement also counts while the player visits another town.
    bool IsMultiplayer() const { return isMultiplayer; }
    bool IsUnlimited() const { return isUnlimited; }
    bool IsIncremental() const { return levels.size() > 1 || (!levels.empty() && levels.front().Goal > 1); }
    const std::vector<AchievementLevel>& Levels() const { return levels; }
    AchievementLevel GetUnlimitedLevel(int index) const { return endlessSetting.GetLevel(index); }
    /// Returns the template whose root has the AchievementObserver. Without one, only stages and graphs add steps.
    const Ref<Template>& Holder() const { return holder; }

private:
    std::string title, description;
    bool isHidden = false, isMultiplayer = false, isUnlimited = false;
    AchievementEndless endlessSetting;
    std::vector<AchievementLevel> levels = std::vector<AchievementLevel>(1);
    Ref<Template> holder;
};

class AchievementDatabase final : public DatabaseOf<AchievementDatabase, AchievementData> {
public:
    static void Describe(TypeBuilder<AchievementDatabase>& type);

    /// Returns none if there is no such record, or no database.
    static Ref<AchievementData> GetRecord(int id) { return Instance() ? Instance()->Get(id) : nullptr; }

private:
    std::string achievementsPath = "Assets/Database/Achievements";  // only for editing tools
};

}  // namespace Tolvar::SDK
