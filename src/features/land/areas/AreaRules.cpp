/*
 * Holds two sets of rules for selling areas, which decide whether an area can be bought, its
 * price, its reward and its unlock time. One picks a row from a table by the number of purchases,
 * the other evaluates formulas on sizes and counts. Neither stores progress: both derive it from
 * the lists of `AreaManager` at each call, so the same question can get another answer once an
 * area is paid for or opens.
 */
#include "land/areas/AreaRules.h"

#include <algorithm>
#include <climits>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "entities/population/Population.h"
#include "land/areas/AreaManager.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

/// Returns the number of areas that are open or paid for, including those that are open from the start.
int CountTakenAreas() {
    const AreaManager& manager = *AreaManager::Instance();
    // Areas in progress are still locked, so none is counted twice.
    return static_cast<int>(manager.AreasUnlocked().size() + manager.AreasInProgress().size());
}

}  // namespace

// By order ------------------------------------------------------------------------------------------------------------

void AreaInfoByOrder::UnlockInfo::Describe(TypeBuilder<UnlockInfo>& type) {
    type.Field("Level", &UnlockInfo::Level)
        .Field("Population", &UnlockInfo::Population)
        .Field("UnlockTime", &UnlockInfo::UnlockTime)
        .Field("Price", &UnlockInfo::Price)
        .Field("Rewards", &UnlockInfo::Rewards);
}

void AreaInfoByOrder::Describe(TypeBuilder<AreaInfoByOrder>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaInfoByOrder")
        .Base<AreaInfoController>()
        .Field("PopulationNeedTag", &AreaInfoByOrder::populationNeedTag)
        .Field("LevelNeededTag", &AreaInfoByOrder::levelNeededTag)
        .Field("AreasUnlocked", &AreaInfoByOrder::areasUnlocked)
        .Field("FencePrefab", &AreaInfoByOrder::fencePrefab)
        .Field("OrderedInfo", &AreaInfoByOrder::orderedInfo);
}

const AreaInfoByOrder::UnlockInfo* AreaInfoByOrder::CurrentInfo() const {
    // Paying moves this on to the next row, even while the timer runs. Terms of a purchase have to
    // be read before its area counts as paid for. The manager is checked first because both calls
    // rely on it.
    return AreaManager::Instance() ? RowAfter(CountTakenAreas()) : nullptr;
}

const AreaInfoByOrder::UnlockInfo* AreaInfoByOrder::RowAfter(int taken) const {
    // Also keeps `size() - 1` below from wrapping around.
    if (orderedInfo.empty()) return nullptr;
    // With 5 areas taken and 2 open from the start, 3 are bought, which picks the fourth row, or
    // the last one of a shorter table. A negative number would turn into a huge index, hence the
    // lower limit of 0.
    const int bought = std::max(taken - AreaManager::Instance()->UnlockedByDefaultCount(), 0);
    const std::optional<UnlockInfo>& row = orderedInfo[std::min(static_cast<size_t>(bought), orderedInfo.size() - 1)];
    return row ? &*row : nullptr;
}

bool AreaInfoByOrder::ReportMissingItems() const {
    bool isAnyMissing = false;
    // Goes from the last row to the first without stopping at a find, so one call logs all gaps.
    // The logged index counts from 0.
    for (size_t i = orderedInfo.size(); i-- > 0;) {
        if (!orderedInfo[i]) continue;
        const auto report = [&](const char* list, const std::vector<ItemLight>& items) {
            for (const ItemLight& item : items) {
                if (item.data) continue;
                Log::Error("Zones. {} of area with index {} in AreaInfoByOrder contains null", list, i);
                isAnyMissing = true;
            }
        };
        report("1. Price", orderedInfo[i]->Price);
        report("2. Rewards", orderedInfo[i]->Rewards);
    }
    return isAnyMissing;
}

std::optional<std::string> AreaInfoByOrder::GetAreaUnlockable(Area&) {
    const UnlockInfo* const row = CurrentInfo();
    if (row == nullptr) return std::nullopt;
    // Level comes before population, so a player who lacks both is told about the level. Reaching
    // the exact number is enough.
    if (Player::Current()->Level() < row->Level) return levelNeededTag.Get({std::to_string(row->Level)});
    if (Population::GetValue() < row->Population) return populationNeedTag.Get({std::to_string(row->Population)});
    return std::nullopt;
}

ItemList AreaInfoByOrder::GetAreaPrice(Area&, const ItemList& customPrice) {
    const UnlockInfo* const row = CurrentInfo();
    // Without a row the price is empty, even for an area with a price of its own.
    if (row == nullptr) return {};
    return customPrice.empty() ? ItemLight::AsItems(row->Price) : customPrice;
}

// Areas whose timers run don't count, or two that are bought at once would both bring the second reward.
ItemList AreaInfoByOrder::GetAreaReward(Area&, const ItemList& customReward) {
    // With one area open from the start, the first purchase makes this list 2 long once it opens.
    // One area then counts as bought, and the second row gives the reward.
    const UnlockInfo* const row = RowAfter(static_cast<int>(AreaManager::Instance()->AreasUnlocked().size()));
    if (row == nullptr) return {};
    return customReward.empty() ? ItemLight::AsItems(row->Rewards) : customReward;
}

// The area's own time is ignored here, unlike in `AreaInfoBySize`.
int AreaInfoByOrder::GetAreaUnlockTime(Area&, int) {
    const UnlockInfo* const row = CurrentInfo();
    return row != nullptr ? row->UnlockTime : 0;
}

// By size -------------------------------------------------------------------------------------------------------------

void AreaInfoBySize::Describe(TypeBuilder<AreaInfoBySize>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaInfoBySize")
        .Base<AreaInfoController>()
        .Field("FencePrefab", &AreaInfoBySize::fencePrefab)
        .Field("areaPrice", &AreaInfoBySize::areaPrice)
        .Field("UnlockTime", &AreaInfoBySize::unlockTime)
        .Field("areaReward", &AreaInfoBySize::areaReward);
}

float AreaInfoBySize::TotalSpaceUnlocked() {
    float total = 0;
    for (const Ref<Area>& area : AreaManager::Instance()->AreasUnlocked()) {
        // Areas open from the start add nothing to "T", though "C" counts them. With 16 cells open
        // from the start, 20 bought and 12 on a timer, "T" is 32 and "C" is 3.
        if (!area->UnlockedByDefault) total += area->Space();
    }
    for (const Ref<Area>& area : AreaManager::Instance()->AreasInProgress()) total += area->Space();
    return total;
}

std::array<Expression::Arg, 3> AreaInfoBySize::Arguments(const Area& area) {
    return {{{"C", static_cast<double>(CountTakenAreas())}, {"S", area.Space()}, {"T", TotalSpaceUnlocked()}}};
}

std::optional<std::string> AreaInfoBySize::GetAreaUnlockable(Area& area) {
    // The formulas set no condition for buying, so the manager's own rule decides.
    return AreaManager::Instance()->GetAreaUnlockable(area);
}

ItemList AreaInfoBySize::GetAreaPrice(Area& area, const ItemList& customPrice) {
    if (!customPrice.empty()) return customPrice;
    ItemList price = ItemDynamic::AsItems(areaPrice, Arguments(area));
    // Drops items for which a formula gives zero or less. Written this way, the test would also
    // drop a NaN.
    std::erase_if(price, [](const Shared<Item>& item) { return !(item->Count() > 0); });
    return price;
}

ItemList AreaInfoBySize::GetAreaReward(Area& area, const ItemList& customReward) {
    if (!customReward.empty()) return customReward;
    // Without "C" and "T" the reward doesn't depend on the order in which areas open.
    const Expression::Arg space[] = {{"S", area.Space()}};
    return ItemDynamic::AsItems(areaReward, space);
}

int AreaInfoBySize::GetAreaUnlockTime(Area& area, int customTime) {
    // A negative time means that the area has none of its own, while 0 is a valid one.
    if (customTime >= 0) return customTime;
    const double seconds = unlockTime.Evaluate(Expression::Args(Arguments(area)));
    // The default formula gives (25 + 100/50) * 180 = 4860 seconds for 25 cells with 100 already
    // bought. The cap matters because converting a double beyond the range of `int` is undefined.
    // A NaN fails the comparison and gives 0.
    return seconds > 0 ? static_cast<int>(std::min<double>(seconds, INT_MAX)) : 0;
}

}  // namespace Tolvar::SDK
