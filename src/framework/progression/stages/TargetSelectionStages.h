#pragma once

#include <array>

#include "core/data/StringHashed.h"
#include "progression/stages/TutorialStage.h"

// Stages that fill the target lists.

namespace Tolvar::SDK {

class DynamicTarget;
class EntityData;
enum class Restrictions;

/// An entity record, an entity id or a category. Designers may write the name of a record or of a category.
struct TargetSelector {
    int number = 0;
    std::string name = {};

    /// Returns null if there is no such record.
    Ref<EntityData> Record() const;
    int32_t Category() const;
};
const char* FromValue(TargetSelector& selector, const Value& value);
Value ToValue(const TargetSelector& selector);

/// Replaces the entity targets with the entities that match a rule.
class TutorialActionSetTarget final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSetTarget>& type);
    static void SubscribeEvents();

    /// How `data` is read: as entity records, as ids of single entities, or as categories.
    enum class SortType { ByEntity, ByID, ByCategory };
    enum class OrderType { NoChanged, LeftToRight, RightToLeft, Random, Reversed, CameraDistance };

    static void GetTargets(std::vector<Ref<EntityBase>>& list, SortType sortType, OrderType order,
                           const std::vector<TargetSelector>& selectors);
    static void SortTargets(std::vector<Ref<EntityBase>>& list, OrderType order);
    /// Selects again for every stage with `AutoUpdate` whose root is still running.
    static void UpdateTargets() { Listeners.Raise(); }

    SortType Type = SortType::ByEntity;
    std::vector<TargetSelector> data{{}};
    OrderType Order = OrderType::NoChanged;
    /// Selects again whenever an entity is created or destroyed, until the root's run ends or another such stage runs.
    bool AutoUpdate = false;

private:
    void Begin() override;

    static StaticEvent<> Listeners;
};

/// Replaces both target lists with the enabled DynamicTargets of a name, and follows them as they come and go. While it
/// waits for one to appear, which may depend on what the player does, its root neither restricts them nor holds back
/// saving.
class TutorialActionSetTargetDynamic final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSetTargetDynamic>& type);

    StringHashed TargetName = "testTarget";
    bool WaitToAppear = true;
    /// Points at the first target with an arrow, or with a frame if `UseFrame` is set.
    bool ApplyArrow = false, UseFrame = false;
    Vec3 Side;
    float ArrowRotation = 0;
    /// Keeps following the targets after the stage has ended, until the root's run ends.
    bool AutoUpdate = false;

private:
    void Begin() override;
    void End() override;
    /// Returns false if there is no such target.
    bool Check();
    void PointAt(SceneObject& object, Component& root) const;
    void FreePlayer();

    std::vector<Ref<DynamicTarget>> found;
    std::vector<std::pair<Ref<Component>, Restrictions>> suspended;  // by the stage's owners
    bool wasStrong = false;
    Subscriptions following;
};

/// Replaces the interface targets with the objects at some paths, such as "game/interface/display".
class TutorialActionSetUITarget final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSetUITarget>& type);

    /// Returns the objects, with none for a path that leads nowhere. They are cached until the active scene changes.
    const std::vector<Ref<SceneObject>>& Data();
    /// Stores the paths of `objects`.
    void SetData(const std::vector<Ref<SceneObject>>& objects);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Begin() override;
    void DropCache() { isInitialized = false; }

    std::vector<std::string> objectPath{""};

    bool isInitialized = false;
    std::vector<Ref<SceneObject>> data;
};

/// Saves the target lists in a slot, or loads them from it. Slots belong to the root's run unless they are global.
class TutorialActionTargetsStore final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionTargetsStore>& type);
    static void Reset() { GlobalStore = {}; }

    static constexpr int StoreSize = 5;
    enum class StoreAction { Replace, Add, Clear, Load };

    int Slot = 0;
    StoreAction Action = StoreAction::Replace;
    bool UseGlobalStorage = false;

    std::string Autoname() const override;

private:
    struct StoredData {
        std::vector<Ref<EntityBase>> Entities;
        std::vector<Ref<SceneObject>> UI;
    };
    using Store = std::array<StoredData, StoreSize>;

    void Begin() override;

    static Store GlobalStore;
};

}  // namespace Tolvar::SDK
