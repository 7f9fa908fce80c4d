#pragma once

#include "characters/avatar/InteractionHandle.h"

namespace Samples {

using namespace Engine;
namespace SDK = Tolvar::SDK;

/// Starts a new profile for a scene with an avatar.
class AvatarYard final : public Component {
public:
    static void Describe(TypeBuilder<AvatarYard>& type);

    void OnStart() override;

private:
    static void AddController(SDK::EntityView& view, bool isShown);

    bool usesController = false;  // If set, the avatar's view gets an EntityAvatarViewController.
};

/// Lets an avatar pick flowers, for 100 coins each.
class PickFlowers final : public SDK::InteractionHandleOf<SDK::EntityBase> {
public:
    bool CanHandlePrimary(const SDK::InteractionTarget&) override { return false; }
    bool CanHandle(const SDK::InteractionTarget& target) override;
    bool CanInteract(SDK::EntityBase&) override { return true; }
    void Interact(SDK::EntityBase& flowers) override;
};

}  // namespace Samples
