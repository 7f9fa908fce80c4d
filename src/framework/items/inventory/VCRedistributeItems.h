#pragma once

#include "items/inventory/PlayerItems.h"
#include "player/conditions/VCReactor.h"

namespace Tolvar::SDK {

/// Moves the items of an old profile into the storages that an update has assigned them to.
class VCRedistributeItems final : public VCReactorOf<VCPackBase> {
public:
    static void Describe(TypeBuilder<VCRedistributeItems>& type) { type.Base<VCReactorOf<VCPackBase>>(); }

private:
    void ApplyPack(Player& player, const VCPackBase&) override { PlayerItems::Get(&player)->RedistributeItems(); }
};

}  // namespace Tolvar::SDK
