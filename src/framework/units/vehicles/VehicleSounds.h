#pragma once

#include <string>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class VehicleViewController;

/// Plays a sound at the position of the vehicle on its object when that starts or finishes a route.
class VehicleSounds final : public Component {
public:
    static void Describe(TypeBuilder<VehicleSounds>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void PlayStart(VehicleViewController& vehicle) { Play(vehicle, startSound); }
    void PlayFinish(VehicleViewController& vehicle) { Play(vehicle, finishSound); }
    void Play(const VehicleViewController& vehicle, const std::string& sound) const;

    std::string startSound, finishSound;  // Sound ids; either may be empty.
};

}  // namespace Tolvar::SDK
