#pragma once

#include "core/data/TypeSerialized.h"
#include "engine/events/Subscriptions.h"
#include "entities/building/TentViewController.h"

namespace Tolvar::SDK {

/// A tent template of the builder's view.
class TentPrefabController final : public TentViewController {
public:
    static void Describe(TypeBuilder<TentPrefabController>& type);
};

/// The view of an `EntityBuilder`. It shows the tent template that suits the building, and lets the builder finish when
/// the tent opens.
class BuilderTentViewController final : public Component {
public:
    static void Describe(TypeBuilder<BuilderTentViewController>& type);

    /// The entity under the tent.
    class ITent {
    public:
        virtual ~ITent() = default;
        virtual Event<bool>& OnConfirm() = 0;
        /// Raised when the player opens the tent.
        virtual Event<>& OnFinalClick() = 0;
        /// Replaces the entity by the finished building, but leaves its view in the scene.
        virtual void Build() = 0;
    };

    bool IsComplete() const { return isComplete; }
    void SetComplete(bool value);
    Vec3 Size() const { return size; }
    /// Rounds the footprint up to whole cells and shows a tent of that size.
    void SetSize(Vec3 newSize);
    /// Shows the special tent of the building's class, or else the largest template that fits the footprint.
    void Resize();
    void Resize(const TentPrefabController& prefab);
    void Clean();
    /// Returns null while no tent is shown.
    const Ref<TentPrefabController>& Tent() const { return currentPrefabClone; }

    // The tent opens only once, whichever of these is called.
    /// Opens the tent, and destroys the view when the animation is over.
    void AnimateOpen();
    /// Opens the tent, and calls `action` once its contents are visible.
    void AnimateOpenReward(Action<> action);

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    struct SpecialTent {
        static void Describe(TypeBuilder<SpecialTent>& type);

        TypeSerialized key = nullptr;  // an entity class
        Ref<TentPrefabController> tentPrefab;
    };

    void OnAnimationEvent(const std::string& name);

    std::vector<Ref<TentPrefabController>> tentPrefabs;  // smallest first
    std::vector<SpecialTent> specTentPrefabs;
    Ref<SceneObject> container;

    Ref<ITent> owner;
    TypeSerialized tentType = nullptr;
    Ref<TentPrefabController> currentPrefabClone;
    Vec3 size{1, 1, 1};
    bool isComplete = false, buildComplete = false;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
