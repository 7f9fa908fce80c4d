#pragma once

#include "core/extensions/Pairs.h"
#include "engine/scene/Component.h"
#include "items/inventory/DisplayType.h"
#include "items/records/ItemData.h"

namespace Tolvar::SDK {

class GUIList;
class IDropAnimation;
class Player;
class ResourceIndicator;

/// Shows what the player gets and gives: whatever changes in the inventory flies from where it came from to its
/// counter, or as the rules of the designers say. One in the scene of the interface, with all counters.
class DropAnimator final : public Component {
public:
    static void Describe(TypeBuilder<DropAnimator>& type);

    enum class PoolingMode {
        DoNotInstantiate,  // the animation stands in the scene, and plays there
        Pooled,
        NotPooled
    };
    enum class SpawnPosition { Cursor, Target, Indicator };  // Target: where the change came from
    enum class ModifyMode { Add = 1, Remove, Both };

    /// Which changes are shown how. One with all defaults fits every change.
    struct Settings : Counted {
        static void Describe(TypeBuilder<Settings>& type);

        std::string Name = "Default";
        Ref<SceneObject> Prefab;  // with an IDropAnimation
        PoolingMode Pooling = PoolingMode::Pooled;
        SpawnPosition From = SpawnPosition::Target, To = SpawnPosition::Indicator;
        ModifyMode Mode = ModifyMode::Both;
        std::vector<DisplayType> Types;  // none: all, as below
        std::vector<Ref<ItemData>> Items;
        IntPair CountRange{-1, -1};

        bool IsCountValid(double count) const;
        bool IsTypeValid(DisplayType type) const;
        bool IsItemValid(int itemId) const;
    };
    using Rule = Shared<Settings>;

    static const Ref<DropAnimator>& Instance() { return instance; }

    // The same for rewards that are no change of the inventory. None when nothing is to be seen. ----------------------

    /// By the first rule that fits, from an object or the pointer. With a counter, that keeps in step.
    static Ref<IDropAnimation> PlayParticleEffect(int itemId, double count, const Ref<SceneObject>& object,
                                                  DisplayType type, bool allowIndicator = true);
    static Ref<IDropAnimation> PlayParticleEffect(int itemId, double count, const Ref<SceneObject>& from,
                                                  const Ref<SceneObject>& to, DisplayType type, bool allowIndicator);
    static Ref<IDropAnimation> PlayParticleEffect(const Rule& rule, int itemId, double count, DisplayType type,
                                                  const Ref<SceneObject>& from, const Ref<SceneObject>& to,
                                                  const Ref<ResourceIndicator>& indicator);
    /// Tells with each piece that reaches the counter, and once after the last one; at once when nothing flies there.
    static Ref<IDropAnimation> PlayParticleEffect(int itemId, double count, const Ref<SceneObject>& from,
                                                  const Ref<SceneObject>& to, const Action<>& onHit,
                                                  const Action<>& onFinalHit, bool useAlternativeParticles = false);
    static void DespawnParticleEffect(const Ref<IDropAnimation>& animation);

    /// The first one that can be seen; else the first one; none when the item has none.
    Ref<ResourceIndicator> GetIndicator(int itemId) const;
    /// May choose another one.
    static StaticEvent<int, Ref<ResourceIndicator>&> OverrideIndicator;

    void OnCreate() override;
    void OnStart() override;

private:
    struct IndicatorLink {
        static void Describe(TypeBuilder<IndicatorLink>& type);

        Ref<ItemData> Item;
        Ref<ResourceIndicator> Indicator;
    };

    Rule GetRule(int itemId, double count, DisplayType type) const;
    void RefreshIndicators(Player& player);
    void HandleItems(Player& player, int itemId, double count, Ref<SceneObject> object, DisplayType type, bool isFirst);
    DisplayType TypeToShow(const ItemData& item, double count, DisplayType type, bool isFirst) const;

    static inline constinit Ref<DropAnimator> instance;

    std::vector<IndicatorLink> links;
    Ref<GUIList> storageIndicatorList;  // gets one for each storage
    std::vector<Ref<ResourceIndicator>> storageIndicators;
    Ref<ResourceIndicator> defaultIndicator;  // of all other items
    std::string poolName = "particles";
    std::vector<Rule> rules;  // the first one that fits counts
};

}  // namespace Tolvar::SDK
