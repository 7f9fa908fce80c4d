/*
 * Answers lookups in the lootbox asset: whether the bonus effect is active, which record has an id
 * and which character presents an entity's boxes. Each lookup fetches the asset instance again and
 * gives false, null or an empty figure if there is none. The Describe methods tie the field names
 * used in the data to the members.
 */
#include "itemgui/lootboxes/LootboxData.h"

#include <algorithm>

#include "entities/base/EntityData.h"
#include "player/effects/EffectData.h"

namespace Tolvar::SDK {

void LootboxRecord::Describe(TypeBuilder<LootboxRecord>& type) {
    type.Field("id", &LootboxRecord::ID)
        .Field("name", &LootboxRecord::Name)
        .Field("level", &LootboxRecord::Level)
        .Field("majorCharacter", &LootboxRecord::MajorCharacter)
        .Field("minorCharacter", &LootboxRecord::MinorCharacter)
        .Field("rewardGenerator", &LootboxRecord::RewardGenerator)
        .Field("bonusRewardGenerator", &LootboxRecord::BonusRewardGenerator)
        .Field("doubleRewardTag", &LootboxRecord::DoubleRewardTag);
}

void LootboxCharacter::Describe(TypeBuilder<LootboxCharacter>& type) {
    type.Field("entity", &LootboxCharacter::Entity).Field("majorCharacter", &LootboxCharacter::MajorCharacter);
}

void LootboxData::Describe(TypeBuilder<LootboxData>& type) {
    type.Name("LootboxData")
        .Base<Asset>()
        .Field("bonusReward", &LootboxData::bonusReward)
        .Field("lootboxes", &LootboxData::lootboxes)
        .Field("defaultAnimation", &LootboxData::defaultAnimation)
        .Field("defaultIsStaticPrefab", &LootboxData::defaultIsStaticPrefab)
        .Field("characters", &LootboxData::characters);
}

bool LootboxData::IsBonusAllowed() {
    const Ref<LootboxData> data = Instance();
    return data && data->bonusReward && data->bonusReward->IsActive();
}

const LootboxRecord* LootboxData::GetLootboxRecord(int id) {
    const Ref<LootboxData> data = Instance();
    // A negative id stands for no lootbox, so the default -1 never reaches the search.
    if (!data || id < 0) return nullptr;
    const auto found = std::ranges::find(data->lootboxes, id, &LootboxRecord::ID);
    // Points into the asset's own list, so it is valid only as long as that list is alive and
    // unchanged.
    return found != data->lootboxes.end() ? &*found : nullptr;
}

LootboxFigure LootboxData::GetCharacter(int entityId) {
    const Ref<LootboxData> data = Instance();
    if (!data || entityId < 0) return {};
    const auto listed = std::ranges::find(data->characters, entityId, &LootboxCharacter::Entity);
    // A listed entity ends the search even if its figure is empty, so the list can also leave an
    // entity without a character.
    if (listed != data->characters.end()) return listed->MajorCharacter;
    const Ref<CharacterPrefabs> registry = CharacterPrefabs::Instance();
    const CharacterPrefabs::Character* character = registry ? registry->GetCharacter(entityId) : nullptr;
    if (character == nullptr) return {};
    // The registry supplies only the entity. The prefab choice and the animation come from this
    // asset's defaults.
    return {character->Entity, data->defaultIsStaticPrefab, data->defaultAnimation};
}

}  // namespace Tolvar::SDK
