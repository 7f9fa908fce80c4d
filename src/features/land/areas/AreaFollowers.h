#pragma once

#include <unordered_map>

#include "core/data/StringHashed.h"
#include "engine/events/Subscriptions.h"
#include "entities/base/EntityBase.h"
#include "entities/views/IEntityView.h"
#include "land/areas/Area.h"

namespace Engine {
class SpriteView;
}

namespace Tolvar::SDK {

class ModeSwitcher;

/// Keeps one creature, such as a worker, in each area whose timer is running.
class AreaMobGenerator final : public Component {
public:
    static void Describe(TypeBuilder<AreaMobGenerator>& type);

    void OnCreate() override;

private:
    void OnTimerBegin(Area& area);
    void OnTimerEnd(Area& area);

    Ref<EntityData> cleanerData;

    std::unordered_map<Ref<Area>, Ref<EntityBase>> cleaners;
};

/// Keeps the entities that an area owns hidden while it is locked.
class AreaEntitiesHider final : public Component {
public:
    static void Describe(TypeBuilder<AreaEntitiesHider>& type);

    void OnCreate() override;

private:
    void UpdateUnlockStatus(Area& area, bool isUnlocked);
    bool Hides(const EntityData& record) const;
    static bool LockVisibility(EntityBase&) { return false; }

    std::vector<Ref<EntityData>> exceptions;  // These are never hidden.
    std::vector<StringHashed> categories;     // If any are listed, only their entities are hidden.
};

/// Sets a mode switcher to 1 when its area reports that it is unlocked, and to 0 when it reports that it is locked.
class ModeSwitcherArea final : public Component {
public:
    static void Describe(TypeBuilder<ModeSwitcherArea>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnUnlocked(bool isUnlocked);

    Ref<ModeSwitcher> switcher;
    Ref<Area> area;
};

/// Darkens an entity's view while the entity stands on a locked area.
class AreaShadow final : public Component, public IEntityView {
public:
    static constexpr Color ColorShadow{0.65f, 0.65f, 0.65f, 1};

    static void Describe(TypeBuilder<AreaShadow>& type);

    void Init(EntityBase& entity, const EntityData& data) override;

private:
    void OnUnlocked(bool isUnlocked);
    void Paint(Color color) const;

    std::vector<Ref<SpriteView>> targets;  // by default, all sprites below this component

    Ref<Area> owner;
};

/// Plays sounds when the player pays for an area, when its timer ends and when the player opens it.
class AreaSounds final : public Component {
public:
    static void Describe(TypeBuilder<AreaSounds>& type);

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    std::string paid, ready, opened;  // Each may be empty.
    Subscriptions subscriptions;
};

/// Puts a clock above an area while its timer runs, and an icon once the player can open it.
class AreaBubbleCreator {
public:
    /// Start-up hook, after the first scene.
    static void Init();

private:
    static void HideAll();
    static void RefreshIcons(Area& area, bool isUnlocked);
    static void PutTimer(Area& area);
    static void PutFinishedIcon(Area& area);
};

/// Reports the areas that the player opens to the statistics.
class EventManager {
public:
    /// Start-up hook, before the first scene.
    static void OnLoadApp();

private:
    static void AreaOnOnGlobalUnlocked();
};

}  // namespace Tolvar::SDK
