#pragma once

#include "core/extensions/Pairs.h"
#include "core/IDisableInGUI.h"
#include "engine/scene/SceneObject.h"
#include "gathering/clickers/ClickerGroup.h"
#include "world/map/IMapObject.h"

namespace Engine {
class BoxShape;
class SpriteView;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class ClickerArea;

/// A small pooled object on the map that pops in, and vanishes in a puff when it is collected.
class ClickerObjectBase : public Component {
public:
    static void Describe(TypeBuilder<ClickerObjectBase>& type);

    static constexpr std::string_view PoolName = "clickers";

    /// Plays the pop-in, during which the object can't be tapped.
    void Init() { OnInit(); }
    bool IsClickable() const { return isClickable; }
    void SetClickable(bool clickable);
    /// Returns the object to its pool, or destroys it, at once.
    void Despawn();
    void PlayPuff() const;
    /// Returns whether the first cell under the collider is on open land.
    bool IsOverOpenLand() const;

    void OnCreate() override;

protected:
    ClickerObjectBase() = default;

    virtual void OnInit();
    /// Plays the effect of a collection and then removes the object.
    virtual void OnCollected();
    /// Finds or adds the components that the template doesn't name. Overrides must call the base.
    virtual void SetUp();
    /// Returns the sprite view on or below this object, adding one if there is none, and makes it face the camera.
    SpriteView& SetUpIcon();

    /// Scales the object through `stages`, plays the puff, and removes the object `secondsToRemoval` from now.
    Routine<> Vanish(std::vector<Vec3> stages, float seconds, float secondsToRemoval);

private:
    Routine<> MakeItClickableAgain(float seconds);

    Ref<BoxShape> cldr;
    bool isClickable = true;

    Vec3 initialScale{1, 1, 1};
};

/// A clicker that a ClickerArea spawns, such as a butterfly.
class ClickerObject : public ClickerObjectBase, public IClickable, public IDisableInGUI {
public:
    static void Describe(TypeBuilder<ClickerObject>& type);

    static StaticEvent<ClickerObject&> OnSpawn, OnCollect;
    Event<> OnCollectThis;

    /// Returns the enabled objects.
    static const std::vector<Ref<ClickerObject>>& Existing() { return existing; }

    /// Returns the group that spawned the object, or else its default group. May return null.
    Ref<PrefabGroup> Group() const;
    const ClickerObjectInfo& Info() const { return info; }
    const Ref<ClickerArea>& Area() const { return area; }
    /// Returns the box in which the object was placed.
    const Bounds& SpawnArea() const { return spawnArea; }

    void Init(const Ref<PrefabGroup>& newGroup, const ClickerObjectInfo& newInfo, const Ref<ClickerArea>& newArea,
              const Bounds& box);
    /// Returns false if the manager refuses the tap, or if it was made in another player's town.
    bool Collect();

    void OnTap() override;
    void OnEnable() override { existing.emplace_back(this); }
    void OnDisable() override;

private:
    static inline std::vector<Ref<ClickerObject>> existing;

    // Read from the data file.
    std::string soundOnCollect;
    bool clickableForOtherPlayer = false;
    int defaultGroupIndex = 0;

    Ref<PrefabGroup> group;
    ClickerObjectInfo info;
    Ref<ClickerArea> area;
    Bounds spawnArea;
};

/// A clicker that plays animation states while it waits and when it is tapped.
class ClickerObjectAnimated final : public ClickerObject {
public:
    static void Describe(TypeBuilder<ClickerObjectAnimated>& type);

    void OnEnable() override;

private:
    void SetUp() override;
    void OnInit() override;
    void OnCollected() override;
    Routine<> PlayIdle();
    Routine<> VanishAfterClick();

    FloatPair animationChangeTimer{3, 5};  // The seconds between idle states.
    float destroyTimeout = 1;              // The seconds for which the click state plays.
    std::string spawnAnims;
    std::vector<std::string> idleAnims{"Idle"}, clickAnims{"Click"};
    Ref<StateAnimator> animator;
};

/// A clicker that shows the icon of its description.
class ClickerObjectIcon final : public ClickerObject {
public:
    static void Describe(TypeBuilder<ClickerObjectIcon>& type);

private:
    void SetUp() override;
    void OnInit() override;
    void OnCollected() override;

    Ref<SpriteView> image;
};

}  // namespace Tolvar::SDK
