#pragma once

#include "units/appearance/UnitAppearance.h"

namespace Tolvar::SDK {

/// A flat figure. It faces left or right, as one sees it: mirrored by the scale of its node.
class UnitAppearance2D : public UnitAppearance {
public:
    static void Describe(TypeBuilder<UnitAppearance2D>& type);

    bool Reverted() const override;
    void SetReverted(bool reverted) override;
    void TurnToward(Vec3 position) override;
    void OnMove(Vec3 position, float speed) override;
    void OnStop() override;

private:
    float smoothedSide = 0;  // how far to the right it goes, from -1 to 1; 0 at rest
};

/// A flat car, drawn as it comes down the screen and as it goes up.
class UnitAppearance2DCar final : public UnitAppearance2D {
public:
    static void Describe(TypeBuilder<UnitAppearance2DCar>& type);

    void TurnToward(Vec3 position) override;
    void TriggerState(HashedName state, bool forced = false) override;
    void OnMove(Vec3 position, float speed) override;
    void OnStop() override;

private:
    StringHashed downMove = "edet_levo", upMove = "edet_pravo", downIdle = "stoit_levo", upIdle = "stoit_pravo";
    bool isDown = true;
};

}  // namespace Tolvar::SDK
