#pragma once

#include <array>

#include "core/data/StringHashed.h"
#include "engine/events/Subscriptions.h"
#include "entities/production/TableItem.h"
#include "entities/views/IEntityView.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

class ComponentJobQueueData;

/// Shows an entity's finished products as icons on a fixed set of places, such as loaves on a counter or apples on a
/// tree. It belongs on the root object of the entity's view.
class ItemTableController final : public Component {
public:
    static void Describe(TypeBuilder<ItemTableController>& type);

    /// How waiting products attract the player's attention.
    enum class AnimationType { None, Shaking, Jumping, Pulsing };

    /// Every unit of a drop takes its own place, and a claim takes one unit.
    bool SplitDrop = false;

    const Ref<ComponentJobQueueData>& Data() const { return data; }
    const std::vector<Ref<TableItem>>& Icons() const { return icons; }

    // These two pass their flag on to every place.
    void SetClickable(bool clickable);
    void SetDisableAutoScale(bool disable);
    /// Takes every TableItem below this object as a place.
    void FindIcons();
    /// Lays out the waiting drops.
    void UpdateTable();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    using Productions = std::vector<Shared<EntityProduction>>;

    void AdoptIcons();
    bool IsInQueue(const EntityProduction& production) const;
    /// A null `picture` stands for each production's item icon.
    void UpdateIcons(const Productions& productions, const Ref<Sprite>& picture);

    void BeginGrowth();
    void UpdateGrowth();
    void EndGrowth(ComponentJobQueueData& jobs, EntityJob& job);

    Routine<> Attract();
    Ref<TableItem> NextFilledPlace();
    void ShowStroke(float progress, const std::array<Vec3, 5>& shakes) const;
    void RestoreAnimated();

    // Read from the data file.
    std::vector<Ref<TableItem>> icons;  // Defaults to all places below this object.
    bool isClickable = false, disableAutoScale = false;
    bool useGrowthAnimation = false;
    std::vector<Ref<Sprite>> growthFrames;
    Ref<Sprite> customProductionSprite;
    AnimationType animation = AnimationType::None;

    Ref<ComponentJobQueueData> data;
    Subscriptions subscriptions;
    RoutineRef<> animRoutine;
    size_t dropIndex = 0;  // The place that was animated last.
    Ref<SceneObject> animated;
    Vec3 restPosition, restScale;
};

/// Shows the stage of the running job, or the number of waiting products, through animation states instead of icons.
class ItemTableAnimated final : public Component, public IEntityView, public ITableItem {
public:
    static void Describe(TypeBuilder<ItemTableAnimated>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    Ref<EntityProduction> Drop() const override;
    /// Claims one unit of the first drop.
    bool TryClaim() override;

private:
    void ForgetIndex() { indexPrevious = -1; }
    void RefreshFully();
    void Refresh();

    Ref<StateAnimator> anims;
    std::vector<StringHashed> stageAnimations;
    std::vector<StringHashed> dropCountAnimations;  // Indexed by the number of waiting units.

    Ref<ComponentJobQueueData> owner;
    int indexPrevious = -1;
};

}  // namespace Tolvar::SDK
