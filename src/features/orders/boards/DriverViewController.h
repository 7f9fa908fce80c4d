#pragma once

#include <string>

#include "orders/boards/CargoTransport.h"
#include "orders/boards/DeliveryViewPart.h"

namespace Tolvar::SDK {

/// Keeps a character beside the board's vehicle while that stands. The character is an entity, which is created once;
/// only its view comes and goes.
class DriverViewController final : public DeliveryViewPart {
public:
    static void Describe(TypeBuilder<DriverViewController>& type);

    /// Bit flags for the vehicle's events that make the driver appear.
    enum class CreateEvent : uint8_t { None = 0, OnUnload = 1, OnReturn = 2, All = 255 };

    Ref<EntityData> DriverData;
    Ref<EntityBase> Driver;

    Vec3 DriverPosition() const { return GetObject().Position() + driverOffset; }

private:
    void OnBound() override;
    bool ShouldBeVisible() const;
    void Adopt(EntityBase& entity);
    void Release(EntityBase& entity);
    void CreateDriver();
    void CreateDriverNow();
    void CreateView();
    void RemoveDriver();
    void ShowOff();

    int driver = -1;  // the id of the entity record
    Vec3 driverOffset{0, 0, 4};
    Ref<ICargoTransport> vehicle;
    CreateEvent createEvent = CreateEvent::OnUnload;
    float spawnDelay = 0;    // seconds, rounded up
    std::string adsEffects;  // the trigger that is set when the player takes the board's video bonus
    bool ignoreRepairing = true, visibleWithoutRequests = false;
};

}  // namespace Tolvar::SDK
