#pragma once

#include "itemgui/lootboxes/UILootboxReward.h"

namespace Engine {
class Label;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class MobPrefabPool;
class UIVideoButton;

/// The game's lootbox window. It adds characters, a present for boxes that don't belong to the collections, and a video
/// that doubles the reward.
class UILootboxRewardExt final : public UILootboxReward {
public:
    static void Describe(TypeBuilder<UILootboxRewardExt>& type);

    enum class AdditionalChestMode { Available, Unavailable };
    /// Unavailable while the video that doubles the reward is offered instead.
    BDEnum<AdditionalChestMode> AdditionalChest;

    void CollectActive() override;
    void ShowNextLootbox() override;
    void PlayOpening() override;
    void PlayComplete() override;

private:
    /// The length of a collection lootbox's opening animation, in seconds.
    struct LootboxShowDelay {
        static void Describe(TypeBuilder<LootboxShowDelay>& type);

        int LootboxId = -1;
        float DropShowDelay = 0;
    };

    bool TryClose() override;
    void RemoveFigures();
    void ShowPresent(LootboxLevel level);
    Routine<> OpenSoon();
    void OfferDoubling();
    void Double(const Shared<SDK::Lootbox>& doubled);

    Ref<UIVideoButton> doubleRewardButton;
    Ref<MobPrefabPool> majorCharacter, minorCharacter, presentPool;
    Ref<Label> characterText;  // optional
    std::string idleAnimationName = "Idle", openAnimationName = "Open";
    std::vector<LootboxShowDelay> uniqueOpeningDelay;
    std::vector<Ref<Template>> presentTypes;  // by LootboxLevel

    Ref<StateAnimator> presentAnimator;
};

}  // namespace Tolvar::SDK
