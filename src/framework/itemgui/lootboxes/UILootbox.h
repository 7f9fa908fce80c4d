#pragma once

#include <deque>

#include "gui/windows/WindowBase.h"
#include "itemgui/lootboxes/LootboxController.h"
#include "itemgui/widgets/ItemPrefab.h"

namespace Engine {
class Particles;
}

namespace Tolvar::SDK {

class AttractedParticles;
class AudioObject;
class GUIList;
class MobPrefabPool;
class UIVideoButton;

/// A reward of a UILootbox. Its animation is paused until the first particle hits it, and then it counts up.
class UILootboxItem final : public ItemPrefab {
public:
    static void Describe(TypeBuilder<UILootboxItem>& type);

    void Pause();
    void Unpause();
    bool IsPaused() const;
    void Hit(double count);
    void LastHit(double count) { ShowHit(count); }

    void OnEnable() override;

private:
    void ShowHit(double count);

    Ref<StateAnimator> animations;
    double visibleCount = 1;
};

/// A lootbox window with a fixed show: a present opens, and particles fly from it into the rewards. Boxes are shown in
/// the order of their arrival. A scene has either this window or a UILootboxReward, because both show every box.
class UILootbox final : public WindowBase {
public:
    static void Describe(TypeBuilder<UILootbox>& type);

    enum class BoxLevel : uint8_t { Normal, Rare, Epic, Legendary };

    struct QueueElem {
        BoxLevel Level = BoxLevel::Normal;
        ItemList Items = {};
        bool PlayDropEffect = true;
        Action<> OnCollect = {};
        Ref<Template> MobPrefab = {};
        std::string MobText = {};
        std::string DoubleRewardTag = {};
        bool InQueue = false;  // wait until other windows have closed
    };

    /// Shows items that the player has already received.
    static void Show(QueueElem element);
    /// Skips the flights, or goes on to the next box if they are over.
    void GoNext() { goNext = true; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    bool TryOpen() override { return !showQueue.empty(); }
    void OnOpen() override;
    void OnClose() override;
    void OnAfterClose() override;

    void Announce(const LootboxOpening& opening);
    void PlayNext();
    void OfferDoubling();
    Routine<> Play(QueueElem element);
    Ref<StateAnimator> ShowFigures(const QueueElem& element);
    void SendItem(int index, const Item& item, Vec3 start);
    void PlayHitSound(const UILootboxItem& widget);
    Routine<> WaitForTap();
    void PlaySpawnEffects() const;
    void StopSparkles();
    void ClearParticles();
    void CollectActive();

    Ref<MobPrefabPool> presentPrefabPool, mobPrefabPool;
    Ref<Label> mobText;
    Ref<GUIList> itemList;
    Ref<AttractedParticles> itemEffect;
    std::vector<Ref<Template>> presentTypes;  // by BoxLevel
    std::vector<Ref<Particles>> playOnPresentSpawn;
    std::vector<Ref<MobPrefabPool>> mobs;
    std::string animOnCollect = "Collect";
    Ref<UIVideoButton> doubleRewardButton;
    Ref<Button> takeRewardButton;

    std::deque<QueueElem> showQueue;
    std::optional<QueueElem> activeElem;
    bool doubleReward = false, goNext = false;
    std::vector<Ref<AttractedParticles>> activeParticles;
    Ref<AudioObject> sparkles;
    float pitchOffset = 0;  // grows with every hit
    Subscriptions announcements;
};

}  // namespace Tolvar::SDK
