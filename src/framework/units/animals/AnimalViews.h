#pragma once

#include <optional>

#include "entities/base/EntityState.h"
#include "entities/views/IEntityView.h"
#include "world/bubbles/Bubble.h"

namespace Tolvar::SDK {

class EntityAnimal;
class EntityYard;
class IMapObject;
class MapObject;
class Unit;

/// Animates a yard while its animals work, and can show a sleep bubble while they don't.
class YardViewController final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<YardViewController>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnStart() override { CheckState(); }

private:
    void CheckOwner(EntityYard& changed);
    void CheckState();

    Ref<StateAnimator> anim;  // It has a bool parameter "on".
    bool useBubble = false;
    BubbleType freeBubbleType = BubbleType::Zzz;

    Ref<EntityYard> owner;
    Ref<Bubble> freeBubble;
};

/// Lets a fed animal walk about its yard, and drives its animator: the bools "IsHungry" and "IsReady", and the
/// triggers "Idle", "Feed", "Collect" and "Click".
class AnimalViewController final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<AnimalViewController>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnEnable() override;

private:
    void OnStateChanged(EntityBase& entity, EntityState newState);
    void ShowState();
    void ShowNeeds(bool isHungry, bool isReady) const;
    void OnCollected();
    void OnClick();
    void WalkAround() const;

    void UpdateParent();
    void ApplyFlip();
    void MapOnDragStart(IMapObject& object);
    void MapOnDragEnd(IMapObject& object);

    Ref<StateAnimator> anim;
    std::string startSound = "pop";

    Ref<EntityAnimal> owner;
    Ref<Unit> unit;
    Ref<MapObject> parentMapObject;
    std::optional<EntityState> state;  // The last state that was announced.
};

}  // namespace Tolvar::SDK
