#pragma once

#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"

namespace Tolvar::SDK {

class BubbleGroup;
class CCBuildingData;
class ComponentMapObjectData;
class ModeSwitcher;
class TentSpawner;

/// Shows a construction site instead of the building while it is being built, and handles taps on the site.
class BuildViewController final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<BuildViewController>& type);

    enum class Modes { Building, Completed, Normal };

    void Init(EntityBase& entity, const EntityData& data) override;

private:
    enum class From { Game, Animation };

    Ref<CCBuildingData> Site() const;
    void OnStartBuild(EntityBase& entity);
    void OnReadyForComplete(EntityBase& entity);
    void OnComplete(EntityBase& entity);
    void OnAnimationEvent();
    void CheckState(From from);
    void ShowTent(Modes mode);
    void ShowBubble();

    bool OnTap(bool isOwn);
    void PayAndOpen();

    Ref<ModeSwitcher> modes;
    std::vector<Modes> delayedModes;  // Switching to these modes waits for the tent's animation event.
    Ref<TentSpawner> tent;

    Ref<EntityBase> owner;
    Ref<ComponentMapObjectData> mapObject;
    Ref<BubbleGroup> bubbles;
};

}  // namespace Tolvar::SDK
