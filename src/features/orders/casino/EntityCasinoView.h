#pragma once

#include "core/Core.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

class BubbleIcon;
class EntityCasino;

/// Shows a bubble above a repaired wheel while the player has a chip or can watch a video for a spin.
class EntityCasinoView final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityCasinoView>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnStart() override;
    void OnDestroy() override { subscriptions.Clear(); }

private:
    void Check();

    Ref<StateAnimator> anim;  // Optional; its flag "on" is set at the start.

    Ref<EntityCasino> owner;
    Ref<BubbleIcon> bubble;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
