#pragma once

#include "units/appearance/UnitAppearance.h"

namespace Tolvar::SDK {

/// A 2D figure that faces left or right on the screen. It is mirrored by negating the scale of its node.
class UnitAppearance2D : public UnitAppearance {
public:
    static void Describe(TypeBuilder<UnitAppearance2D>& type);

    bool Reverted() const override;
    void SetReverted(bool reverted) override;
    void TurnToward(Vec3 position) override;
    void OnMove(Vec3 position, float speed) override;
    void OnStop() override;

private:
    float smoothedSide = 0;  // Smoothed horizontal direction, from -1 (left) to 1 (right); 0 at rest.
};

/// A 2D car with separate animations for driving down and up the screen.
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
