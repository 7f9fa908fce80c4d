#pragma once

#include <string>
#include <vector>

#include "engine/events/Event.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

/// One bonus of the track that runs over the completed collections. Each entity has its own copies.
class CollectionsRewardData final : public Counted {
public:
    static void Describe(TypeBuilder<CollectionsRewardData>& type);

    static StaticEvent<const ItemList&> OnRewardTaken;

    /// Returns the number of completed collections at which the bonus is due.
    int RequireCompleted() const { return completedCount; }
    const std::vector<std::string>& Categories() const { return forCategories; }
    /// Returns the hashes of the categories, with 0 for "All".
    std::vector<int> CategoriesHashed() const;
    ItemList Rewards() const { return ItemLight::AsItems(rewards); }
    bool IsTaken() const { return rewardTaken; }

    /// Pays the rewards and marks the bonus as taken.
    void Collect();
    void Flush() { rewardTaken = false; }
    void Update(const CollectionsRewardData& reference) { rewardTaken = reference.rewardTaken; }

    Shared<JsonObject> Serialize() const;
    void Deserialize(const Shared<JsonObject>& saved);

private:
    int completedCount = 0;
    std::vector<std::string> forCategories{"All"};
    std::vector<ItemLight> rewards;

    bool rewardTaken = false;
};

using CollectionBonuses = std::vector<Shared<CollectionsRewardData>>;

/// Returns the largest threshold of a track, after which it starts again. Returns 0 for a track that pays nothing: an
/// empty one, or one with a threshold below 1.
int BonusTrackLength(const CollectionBonuses& track);

/// Returns the place that `completed` collections reach on a repeating track: from 1 to `length`, or 0 at the start.
inline int BonusTrackPlace(int completed, int length) { return completed > 0 ? (completed - 1) % length + 1 : 0; }

}  // namespace Tolvar::SDK
