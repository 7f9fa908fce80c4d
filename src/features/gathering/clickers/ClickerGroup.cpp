/*
 * Works out how many more clickers a group may place, from formulas that depend on the player's
 * level. Refresh evaluates a formula once for each level, and later reads are look-ups in that
 * table. The group's unlock level goes into the table too, so a table is valid for one group and
 * must be refreshed if that level changes. The remaining code describes the data fields and
 * derives default names.
 */
#include "gathering/clickers/ClickerGroup.h"

#include "core/data/ParsedFormula.h"
#include "engine/drawing/Sprite.h"
#include "engine/log/Log.h"
#include "engine/math/Rounding.h"
#include "entities/base/EntityData.h"
#include "gathering/clickers/ClickerObject.h"
#include "gathering/clickers/ClickerSavedata.h"
#include "items/experience/PlayerExperience.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestData.h"

namespace Tolvar::SDK {

namespace {

bool IsFormula(const std::string& text) {
    try {
        // Parsing is done just to see whether it throws. Empty text is refused separately,
        // whatever the parser makes of it.
        const ParsedFormula parsed(text);
        return !text.empty();
    } catch (const std::exception&) {
        return false;
    }
}

}  // namespace

Value ToValue(const ExpressionCache& cache) { return ToValue(cache.expression); }

int ExpressionCache::Value() const { return ValueFor(Player::Current()->Level()); }

int ExpressionCache::ValueFor(int level) const {
    // With 20 levels, level 0 reads entry 0 and level 25 reads entry 19. The table must hold at
    // least one value, which its initial 0 and Refresh both ensure.
    return values[static_cast<size_t>(std::clamp(level, 1, static_cast<int>(values.size())) - 1)];
}

void ExpressionCache::Refresh(int unlockLevel) {
    constexpr int DefaultLength = 20;
    // The lower limit of 1 keeps the table from being empty.
    const int length = PlayerExperience::Instance() ? std::max(PlayerExperience::Maxlevel(), 1) : DefaultLength;
    // Checked once here, so a broken formula is reported once per refresh and not for every level.
    if (expression.IsDefined() && !IsFormula(expression.Formula())) {
        Log::Error("The clicker formula \"{}\" is broken and gives -1", expression.Formula());
    }
    values.clear();
    for (int level = 1; level <= length; ++level) {
        // Fractions are rounded down: 2.7 gives 2. The formula "15 + L * 2" gives 17 for level 1
        // and 19 for level 2.
        values.push_back(ToInt(std::floor(static_cast<float>(Evaluate(level, unlockLevel)))));
    }
}

double ExpressionCache::Evaluate(int level, int unlockLevel) const {
    if (!IsFormula(expression.Formula())) return -1;
    return expression.Evaluate({{"L", static_cast<double>(level)}, {"U", static_cast<double>(unlockLevel)}});
}

Curve ExpressionCache::GetCurve() const {
    constexpr float StepWidth = 0.001f;
    std::vector<Curve::Key> keys;
    for (float level = 1; const int value : values) {
        keys.push_back({level - StepWidth, static_cast<float>(value), 0, 0});
        keys.push_back({level++, static_cast<float>(value), 0, 0});
    }
    return Curve(std::move(keys));
}

void ClickerGroup::Describe(TypeBuilder<ClickerGroup>& type) {
    type.Field("index", &ClickerGroup::index)
        .Field("name", &ClickerGroup::name)
        .Field("CollectSound", &ClickerGroup::CollectSound)
        .Field("Drop", &ClickerGroup::Drop)
        .Field("MaxCount", &ClickerGroup::MaxCount)
        .Field("UnlockLevel", &ClickerGroup::UnlockLevel)
        .Field("NeedUnlockArea", &ClickerGroup::NeedUnlockArea)
        .Field("QuestRequired", &ClickerGroup::QuestRequired)
        .Field("NotFoundMessage", &ClickerGroup::NotFoundMessage)
        .Field("CollectCount", &ClickerGroup::CollectCount)
        .Field("RestoreSpeed", &ClickerGroup::RestoreSpeed);
}

int ClickerGroup::AvailableCount() const {
    // The subtraction is done in 64 bits so that it can't overflow an int.
    const int64_t budget = int64_t{CollectCount.Value()} - ClickerSavedata::Current()->GetClicks(*this);
    // Clickers already out count against both the limit and the budget. With a limit of 10, a
    // budget of 17, 12 clicks and 2 usages, min(10, 5) - 2 leaves 3.
    return static_cast<int>(std::max<int64_t>(std::min<int64_t>(MaxCount, budget) - Usages, 0));
}

void EntityGroup::Describe(TypeBuilder<EntityGroup>& type) {
    type.Base<ClickerGroup>().Field("Clickers", &EntityGroup::Clickers);
}

std::string EntityGroup::Autoname() const {
    for (const Ref<EntityData>& record : Clickers) {
        // Empty slots are skipped, so the first record that is set names the group.
        if (record) return record->Name();
    }
    return ClickerGroup::Autoname();
}

void ClickerObjectInfo::Describe(TypeBuilder<ClickerObjectInfo>& type) {
    type.Field("ObjectMode", &ClickerObjectInfo::ObjectMode)
        .Field("Object", &ClickerObjectInfo::Object)
        .Field("Icon", &ClickerObjectInfo::Icon);
}

void PrefabGroup::Describe(TypeBuilder<PrefabGroup>& type) {
    type.Base<ClickerGroup>().Field("Clickers", &PrefabGroup::Clickers);
}

}  // namespace Tolvar::SDK
