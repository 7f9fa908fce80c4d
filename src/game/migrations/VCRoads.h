#pragma once

#include "game/migrations/TownReactors.h"

namespace Tolvar::SDK {

/// Adds the designer's road cells that a profile lacks, and then lays all fences again.
class VCRoads final : public VCOwnProfileReactor {
public:
    static void Describe(TypeBuilder<VCRoads>& type) { type.Base<VCOwnProfileReactor>(); }

private:
    void Apply(const VCPackBase& pack) override;
};

}  // namespace Tolvar::SDK
