#pragma once

#include "core/extensions/Pairs.h"
#include "engine/scene/Component.h"
#include "items/inventory/DisplayType.h"
#include "items/inventory/ItemChange.h"
#include "items/records/ItemData.h"

namespace Tolvar::SDK {

class GUIList;
class IDropAnimation;
class Player;
class ResourceIndicator;

/// Animates inventory changes. Designer-defined rules choose the animation; typically the item flies from its source to
/// its counter. The single instance lives in the UI scene and links items to their counters.
class DropAnimator final : public Component {
public:
    static void Describe(TypeBuilder<DropAnimator>& type);

    enum class PoolingMode {
        DoNotInstantiate,  // `Prefab` is an object in the scene and is played in place.
        Pooled,
        NotPooled
    };
    enum class SpawnPosition { Cursor, Target, Indicator };  // `Target` is the source of the change.
    enum class ModifyMode { Add = 1, Remove, Both };

    /// A rule that selects the animation for matching changes. With default values it matches every change.
    struct Settings : Counted {
        static void Describe(TypeBuilder<Settings>& type);

        std::string Name = "Default";
        Ref<SceneObject> Prefab;  // Must have an `IDropAnimation` component.
        PoolingMode Pooling = PoolingMode::Pooled;
        SpawnPosition From = SpawnPosition::Target, To = SpawnPosition::Indicator;
        ModifyMode Mode = ModifyMode::Both;
        std::vector<DisplayType> Types;  // An empty list matches everything, here and in `Items`.
        std::vector<Ref<ItemData>> Items;
        IntPair CountRange{-1, -1};

        bool IsCountValid(double count) const;
        bool IsTypeValid(DisplayType type) const;
        bool IsItemValid(int itemId) const;
    };
    using Rule = Shared<Settings>;

    static const Ref<DropAnimator>& Instance() { return instance; }

    // Animations without an inventory change. These return null if nothing is shown. ----------------------------------

    /// Plays the first matching rule, starting at `object` or at the pointer. With `allowIndicator`, the item's counter
    /// advances along with the animation.
    static Ref<IDropAnimation> PlayParticleEffect(int itemId, double count, const Ref<SceneObject>& object,
                                                  DisplayType type, bool allowIndicator = true);
    static Ref<IDropAnimation> PlayParticleEffect(int itemId, double count, const Ref<SceneObject>& from,
                                                  const Ref<SceneObject>& to, DisplayType type, bool allowIndicator);
    static Ref<IDropAnimation> PlayParticleEffect(const Rule& rule, int itemId, double count, DisplayType type,
                                                  const Ref<SceneObject>& from, const Ref<SceneObject>& to,
                                                  const Ref<ResourceIndicator>& indicator);
    /// Calls `onHit` for each particle that arrives and `onFinalHit` after the last one. If nothing flies,
    /// only `onFinalHit` is called, and immediately.
    static Ref<IDropAnimation> PlayParticleEffect(int itemId, double count, const Ref<SceneObject>& from,
                                                  const Ref<SceneObject>& to, const Action<>& onHit,
                                                  const Action<>& onFinalHit, bool useAlternativeParticles = false);
    static void DespawnParticleEffect(const Ref<IDropAnimation>& animation);

    /// Returns the item's first visible counter, otherwise its first counter, or null if it has none.
    Ref<ResourceIndicator> GetIndicator(int itemId) const;
    /// Lets listeners replace the counter chosen for an item id.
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
    void HandleItems(const ItemChange& change);
    DisplayType TypeToShow(const ItemData& item, double count, DisplayType type, bool isFirst) const;

    static inline constinit Ref<DropAnimator> instance;

    std::vector<IndicatorLink> links;
    Ref<GUIList> storageIndicatorList;  // Filled with one indicator per storage.
    std::vector<Ref<ResourceIndicator>> storageIndicators;
    Ref<ResourceIndicator> defaultIndicator;  // Used for items that have no other counter.
    std::string poolName = "particles";
    std::vector<Rule> rules;  // The first matching rule is used.
};

}  // namespace Tolvar::SDK
