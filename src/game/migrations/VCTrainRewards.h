#pragma once

#include "game/migrations/TownReactors.h"

namespace Tolvar::SDK {

/// Limits the weightless rewards of all train requests, such as coins, to ten each.
class VCTrainRewards final : public VCOwnProfileReactor {
public:
    static void Describe(TypeBuilder<VCTrainRewards>& type) { type.Base<VCOwnProfileReactor>(); }

private:
    void Apply(const VCPackBase& pack) override;
};

}  // namespace Tolvar::SDK
