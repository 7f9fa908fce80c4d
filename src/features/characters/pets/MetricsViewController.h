#pragma once

#include "characters/pets/CompanionViewController.h"
#include "characters/pets/MetricsState.h"

namespace Engine {
class BoxShape;
}

namespace Tolvar::SDK {

class Unit;

/// Shows that a pet needs care, animates it when it gets some, and turns finger movements over it into swipes.
class MetricsViewController final : public CompanionViewController<MetricsState> {
public:
    static void Describe(TypeBuilder<MetricsViewController>& type);

    /// The trigger that is set when a need of the kind `name` changes.
    struct MetricsAnimation {
        static void Describe(TypeBuilder<MetricsAnimation>& type);

        MetricType name = MetricType::Hunger;
        std::string animation;
    };

    /// A touch zone. Each time the finger enters it counts as one swipe.
    struct SwipeTarget {
        static void Describe(TypeBuilder<SwipeTarget>& type);

        bool TrySwipe() { return !std::exchange(isTouched, true); }
        void Leave() { isTouched = false; }

        Ref<BoxShape> collider;
        bool isTouched = false;
    };

    /// A decoration, such as a bowl, that shows whether the counter of one item is full.
    struct VisibleItem {
        static void Describe(TypeBuilder<VisibleItem>& type);

        void SetActive(bool isFull);

        Ref<ItemData> item;
        std::vector<Ref<SceneObject>> activeObjects, inactiveObjects;
        bool usePuff = true;
        std::string puffNameEnabled = "Puff", puffNameDisabled = "Puff";
        bool isActive = false;
    };

    /// Call this in every frame of a stroke with the object under the finger, which may be null.
    void Swipe(const Ref<SceneObject>& touched);
    void MoveStop() const;

    void Init(EntityBase& entity, const EntityData& data) override;

private:
    void Activate() override;
    void Deactivate() override;
    /// While the controller sleeps, all decorations look full.
    void SwitchVisibleItems();
    void OnMetricStateChanged(const MetricSettings& need);

    std::vector<MetricsAnimation> animations;
    std::vector<VisibleItem> visibleItems;
    std::vector<SwipeTarget> targets;
    Ref<Sprite> caressIcon;
    Ref<Unit> townUnit;  // optional
};

}  // namespace Tolvar::SDK
