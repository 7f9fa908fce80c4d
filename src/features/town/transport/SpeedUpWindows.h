#pragma once

#include <string>

#include "core/runtime/Deadline.h"
#include "itemgui/speedup/UIBaseSpeedUp.h"

namespace Tolvar::SDK {

class EntityAirport;
class EntityRailway;
class EntityTrain;
class UITimeSlider;

/// The countdown and the payment that the speed-up windows of trains and planes share.
class UISpeedUpTransport : public UIBaseSpeedUp {
public:
    static void Describe(TypeBuilder<UISpeedUpTransport>& type);

    using UIBaseSpeedUp::Open;
    bool Open(const Ref<EntityBase>& entity) override;

protected:
    UISpeedUpTransport() = default;

    /// Returns the end of the trip, which isn't set if the traveller is gone.
    virtual Deadline ArrivalTime() const = 0;
    /// Returns the entity at which the payment is displayed.
    virtual Ref<EntityBase> Traveller() const = 0;

private:
    Routine<> UpdateTimer() final;
    void Pay();

    std::string effectSpeedUp;  // the name of the effect that makes the speed-up free
};

/// Calls in all trains that are away, for the price of the one that arrives last.
class UISpeedUpTrain final : public UISpeedUpTransport {
public:
    static void Describe(TypeBuilder<UISpeedUpTrain>& type);

    using UISpeedUpTransport::Open;
    bool Open(const Ref<EntityBase>& entity) override;

private:
    std::vector<Ref<EntityTrain>> TrainsAway() const;
    Deadline ArrivalTime() const override;
    Ref<EntityBase> Traveller() const override;
    void InitRewards() override;
    void CouseBoatNow() override;

    std::string effectDoubleRewards;

    Ref<EntityRailway> entityRailway;
    Ref<EntityTrain> fartherTrain;
};

/// Ends the time of a flight. The plane then comes in at its normal speed.
class UISpeedUpAirplane final : public UISpeedUpTransport {
public:
    static void Describe(TypeBuilder<UISpeedUpAirplane>& type);

    using UISpeedUpTransport::Open;
    bool Open(const Ref<EntityBase>& entity) override;

private:
    Deadline ArrivalTime() const override;
    Ref<EntityBase> Traveller() const override;
    void InitRewards() override;
    void CouseBoatNow() override;
    void OnClose() override;

    Ref<EntityAirport> entityAirport;
};

/// A countdown with a speed-up button, for use inside another window.
class UIAirplaneTimerPanel final : public Component {
public:
    static void Describe(TypeBuilder<UIAirplaneTimerPanel>& type);

    /// `cooldown` is the whole duration in seconds.
    void Init(float cooldown, const Deadline& end, Action<> onSpeedUp);
    void SetProgress();

    void OnDisable() override { subscriptions.Clear(); }

private:
    Ref<Label> titleText, priceText;
    std::string titleTag;
    Ref<UITimeSlider> timeSlider;
    Ref<Button> speedUpButton;

    Deadline endTime;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
