/*
 * Registers the fields of the achievement records and answers the lookups that need more than a
 * field. AchievementId finds the identifier for a platform, and AchievementEndless builds a level
 * from formulas when it is asked for one. AchievementManager uses the identifiers to report
 * progress to the game services.
 */
#include "progression/achievements/AchievementData.h"

#include <algorithm>

#include "core/config/CurrentBundle.h"

namespace Tolvar::SDK {

// With constinit the object is ready before any dynamic initialisation, so other static objects
// may use it whatever their order.
constinit const AchievementId AchievementId::Empty;

void AchievementId::Collation::Describe(TypeBuilder<Collation>& type) {
    type.Field("id", &Collation::id).Field("platform", &Collation::platform);
}

void AchievementId::Describe(TypeBuilder<AchievementId>& type) { type.Field("collations", &AchievementId::collations); }

std::string AchievementId::Get(PlatformType platform) const {
    const auto found = std::ranges::find(collations, platform, &Collation::platform);
    // A platform without an entry gives an empty string, which AchievementManager::ReportProgress
    // takes as a reason to send nothing.
    return found != collations.end() ? found->id : "";
}

std::string AchievementId::Get() const { return Get(CurrentBundle::platform()); }

void AchievementLevel::Describe(TypeBuilder<AchievementLevel>& type) {
    type.Field("goal", &AchievementLevel::Goal)
        .Field("initSteps", &AchievementLevel::InitSteps)
        .Field("reward", &AchievementLevel::Reward)
        .Field("socialId", &AchievementLevel::SocialID);
}

void AchievementEndless::LevelExpressionItem::Describe(TypeBuilder<LevelExpressionItem>& type) {
    type.Field("Item", &LevelExpressionItem::Item).Field("count", &LevelExpressionItem::count);
}

void AchievementEndless::Describe(TypeBuilder<AchievementEndless>& type) {
    type.Field("goalExpression", &AchievementEndless::goalExpression)
        .Field("initExpression", &AchievementEndless::initExpression)
        .Field("rewards", &AchievementEndless::rewards);
}

// Nothing is stored: the level is computed anew at each call. If the goal formula multiplies L
// plus 1 by 10, index 2 gives a Goal of 30.
AchievementLevel AchievementEndless::GetLevel(int index) const {
    const auto evaluate = [index](const Expression& formula) {
        return formula.EvaluateToInt({{"L", static_cast<double>(index)}});
    };
    // SocialID stays empty, so a generated level has no identifier to report under.
    AchievementLevel level{.Goal = evaluate(goalExpression), .InitSteps = evaluate(initExpression)};
    for (const LevelExpressionItem& reward : rewards) {
        // Each reward has its own count formula. The result is a whole number before it becomes a
        // double, so generated rewards have no fractions.
        level.Reward.push_back({reward.Item, static_cast<double>(evaluate(reward.count))});
    }
    return level;
}

void AchievementData::Describe(TypeBuilder<AchievementData>& type) {
    type.Name("Tolvar.SDK.Achievements.AchievementData")
        .Base<DatabaseEntry>()
        .Field("title", &AchievementData::title)
        .Field("description", &AchievementData::description)
        .Field("isHidden", &AchievementData::isHidden)
        .Field("isMultiplayer", &AchievementData::isMultiplayer)
        .Field("isUnlimited", &AchievementData::isUnlimited)
        .Field("endlessSetting", &AchievementData::endlessSetting)
        .Field("levels", &AchievementData::levels)
        .Field("holder", &AchievementData::holder);
}

void AchievementDatabase::Describe(TypeBuilder<AchievementDatabase>& type) {
    type.Name("Tolvar.SDK.Achievements.AchievementDatabase")
        .Base<Database>()
        .Field("achievementsPath", &AchievementDatabase::achievementsPath);
}

}  // namespace Tolvar::SDK
