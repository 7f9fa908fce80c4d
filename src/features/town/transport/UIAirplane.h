#pragma once

#include <string>

#include "entities/windows/EntityWindowBase.h"

namespace Engine {
class Button;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityAirport;
class UITimeSlider;

/// The airport's window during a flight. It sells the rest of the flight and the next upgrade, and closes by itself
/// when the flight is over.
class UIAirplane final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UIAirplane>& type);

    using EntityWindowBase::Open;
    bool Open(const Ref<EntityBase>& entity) override;

private:
    void Refresh();
    void UpdateProgress();
    void SpeedUp();

    Ref<Label> levelText, countText, speedUpPrice;
    Ref<Button> upgradeButton, speedUpButton, closeButton;
    Ref<UITimeSlider> slider;
    std::string levelTag, upgradeTag, touristCountTag;
    std::string effectSpeedUp;  // the name of the effect that makes the speed-up free

    Ref<EntityAirport> entityAirport;
};

}  // namespace Tolvar::SDK
