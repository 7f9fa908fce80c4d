#pragma once

#include <string>
#include <vector>

#include "core/config/DataManager.h"
#include "units/appearance/CharacterPrefabs.h"

namespace Tolvar::SDK {

class EffectData;

/// The rarity of a lootbox, which selects the look of its box.
enum class LootboxLevel { Normal, Rare, Epic, Legendary };

/// A character that is shown next to a lootbox. Without an entity record it stands for no character.
using LootboxFigure = CharacterPrefabs::DisplayCharacter;

/// One kind of lootbox.
struct LootboxRecord {
    static void Describe(TypeBuilder<LootboxRecord>& type);

    int ID = 0;
    std::string Name;
    LootboxLevel Level = LootboxLevel::Normal;
    LootboxFigure MajorCharacter, MinorCharacter;
    /// The ids of the task generators that make the rewards, or -1 for none.
    int RewardGenerator = -1, BonusRewardGenerator = -1;
    /// The ad tag of a video that doubles the reward. If it is empty, no video is offered.
    std::string DoubleRewardTag;
};

/// The character that presents the lootboxes of one entity record.
struct LootboxCharacter {
    static void Describe(TypeBuilder<LootboxCharacter>& type);

    int Entity = -1;
    LootboxFigure MajorCharacter;
};

/// Marks an integer field as a lootbox id, for editing tools.
struct LootboxAttribute {};

/// The data asset that lists all kinds of lootboxes.
class LootboxData final : public DataAssetInstance<LootboxData> {
public:
    static void Describe(TypeBuilder<LootboxData>& type);

    /// Returns whether the player has the effect that adds the bonus reward to every lootbox.
    static bool IsBonusAllowed();
    /// Returns null if there is no such record.
    static const LootboxRecord* GetLootboxRecord(int id);
    /// Returns the character listed for an entity record, or else the character that is that record.
    static LootboxFigure GetCharacter(int entityId);

private:
    Ref<EffectData> bonusReward;
    std::vector<LootboxRecord> lootboxes;
    std::string defaultAnimation = "Happy";
    bool defaultIsStaticPrefab = false;
    std::vector<LootboxCharacter> characters;
};

}  // namespace Tolvar::SDK
