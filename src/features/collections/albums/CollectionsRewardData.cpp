/*
 * Pays a bonus of the track and keeps that fact in the save. Collect marks the bonus, adds the
 * items and then raises OnRewardTaken, without looking at the mark itself, so callers check
 * IsTaken first. Serialize stores just this mark, because the threshold, categories and rewards
 * are described fields. BonusTrackLength supplies the divisor for BonusTrackPlace, so callers must
 * stop when it is 0.
 */
#include "collections/albums/CollectionsRewardData.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "engine/text/Utf8.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

constinit StaticEvent<const ItemList&> CollectionsRewardData::OnRewardTaken;

void CollectionsRewardData::Describe(TypeBuilder<CollectionsRewardData>& type) {
    type.Name("Tolvar.SDK.Collections.CollectionsRewardData")
        .Field("completedCount", &CollectionsRewardData::completedCount)
        .Field("forCategories", &CollectionsRewardData::forCategories)
        .Field("rewards", &CollectionsRewardData::rewards);
}

std::vector<int> CollectionsRewardData::CategoriesHashed() const {
    std::vector<int> hashes;
    for (const std::string& name : forCategories) {
        // The word matches in any case, so {"ALL"} gives {0}, which CurrentRewardsByCategory
        // accepts for each category.
        hashes.push_back(Utf8::ToLower(name) == "all" ? 0 : Database::GetCategoryHash(name));
    }
    return hashes;
}

void CollectionsRewardData::Collect() {
    rewardTaken = true;  // It is set first, so that a save made by a listener can't lead to a second payment.
    PlayerItems::Current()->AddItems(Rewards(), nullptr, ProcessMethod::NoCheck);
    OnRewardTaken.Raise(Rewards());
}

Shared<JsonObject> CollectionsRewardData::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("comp", rewardTaken);
    return saved;
}

void CollectionsRewardData::Deserialize(const Shared<JsonObject>& saved) {
    rewardTaken = JSONHelper::Get(saved, "comp", false);
}

int BonusTrackLength(const CollectionBonuses& track) {
    int length = 0;
    for (const Shared<CollectionsRewardData>& bonus : track) {
        // One bad threshold voids the whole track: 3, 0 and 8 give 0, while 3 and 8 give 8.
        if (bonus->RequireCompleted() < 1) return 0;
        length = std::max(length, bonus->RequireCompleted());
    }
    return length;
}

}  // namespace Tolvar::SDK
