#pragma once

#include "entities/base/EntityBase.h"
#include "items/stacks/ItemLight.h"
#include "orders/casino/CasinoRewards.h"

namespace Tolvar::SDK {

/// The prize wheel on the map. It keeps the prizes and the one that was won. The price of a spin is taken only together
/// with the prize, so a spin that is interrupted costs nothing.
class EntityCasino final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityCasino>& type);
    /// Returns the current player's first wheel, or null.
    static Ref<EntityCasino> Find();

    static StaticEvent<EntityCasino&> OnGenerateRewards;
    /// Raised with the multiplier that the prize was granted with.
    static StaticEvent<EntityCasino&, int> OnTakeReward;
    static StaticEvent<EntityCasino&, const Shared<ICasinoReward>&> OnSetReward;

    /// The prize that the next draw returns instead of drawing.
    Shared<ICasinoReward> PresetReward;

    Shared<Item> RollPrice() const { return price.AsItem(); }
    int ChipId() const { return price.ID(); }
    Ref<Sprite> ChipIcon() const { return RollPrice()->Icon(); }
    bool CanRollByCurrency() const { return canRollByCurrency; }
    const Ref<Sprite>& AdsIcon() const { return adsIcon; }
    /// These return the video tags of a free spin and of doubling a prize.
    const std::string& AdTag() const { return adTag; }
    const std::string& AdTagDB() const { return adTagDB; }
    DisplayType RewardDisplayType() const { return rewardDisplayType; }
    CasinoRewardGenerator& Generator() const { return *casinoRewardGenerator; }
    bool IsPresetSet() const { return static_cast<bool>(PresetReward); }
    bool IsBroken() const;

    std::vector<Shared<ICasinoReward>> CurrentPrizes() const;
    /// Returns the prize that was won and not yet taken, or null.
    const Shared<ICasinoReward>& CurrentReward() const { return currentReward; }
    /// Returns the sector of the current reward, or -1 if it is on none.
    int CurrentRewardIndex() const;

    void GenerateRewards(int count);
    /// Returns the preset prize or a drawn one, and puts it on a sector if it is on none. Null if there are no prizes.
    Shared<ICasinoReward> DetermineReward();
    void SetReward(const Shared<ICasinoReward>& reward);
    /// Grants the current reward `kBonus` times and takes the price. Returns false if nothing was granted.
    bool TakeReward(int kBonus);

    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    /// The list is dropped at the change of the day.
    bool KeepsPrizes() const;

    ItemLight price;
    bool canRollByCurrency = true;  // Missing chips are offered for gems.
    Ref<Sprite> adsIcon;
    std::string adTag = "casino", adTagDB = "casinoDB";
    DisplayType rewardDisplayType = DisplayType::Popup;
    bool needSerializeRewards = true;
    Shared<CasinoRewardGenerator> casinoRewardGenerator = MakeShared<CasinoWeightedRewardGenerator>();

    WeightedRewardList prizes;
    Shared<ICasinoReward> currentReward;
    bool isTaking = false;
};

}  // namespace Tolvar::SDK
