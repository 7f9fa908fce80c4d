#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/facades/Facade.h"
#include "core/facades/StatEvent.h"
#include "core/facades/StatParameter.h"
#include "engine/events/Action.h"

namespace Tolvar::SDK {

/// Routes analytics events to the back ends. The calls are those of Statistics.
class IStatisticsProvider {
public:
    virtual ~IStatisticsProvider() = default;
    virtual void SetEvent(std::string_view name, StatParameters parameters) = 0;
    virtual void SetEventPayment(std::string_view name, const std::string& currency, float price) = 0;
    virtual void SendEvents() = 0;
    virtual void StartTimer(std::optional<int> seconds) = 0;
    virtual void StopTimer() = 0;
};

/// Changes the parameters of an event before the back ends receive it.
using StatParametersModifier = Action<std::string_view, StatParameters&>;

/// Reports analytics events. Without a provider, events are only written to the log.
///
///     Statistics::SetEvent(StatEvent::EVENT, {"buy_item", item.Name()});
///     Statistics::SetEvent(StatEvent::AREA_BUY, {StatParameterLong("count", count), {"scene", scene}});
class Statistics : public Facade<IStatisticsProvider> {
public:
    static void Reset();

    static void SetEvent(std::string_view name, StatParameters parameters = {});
    /// Reports a payment of `price` in the currency with the code `currency`.
    static void SetEventPayment(std::string_view name, const std::string& currency, float price);

    /// Flushes the events that the back ends have batched.
    static void SendEvents();
    /// Restarts the timer of the next flush, by default with the provider's own delay.
    static void StartTimer(std::optional<int> seconds = {});
    static void StopTimer();

    /// Registers a modifier for the event `name`. Adding the same one again has no effect.
    static void AddParametersModifier(std::string_view name, const StatParametersModifier& modifier);
    static void RemoveParametersModifier(std::string_view name, const StatParametersModifier& modifier);
    /// Runs the modifiers of the event `name` in order. The provider calls it for events that have a receiver.
    static void ApplyModifiers(std::string_view name, StatParameters& parameters);

    /// The player level that is stamped on every event.
    static int PlayerLevel;
    /// Set by the provider while the remote log is active. Other subsystems then run their self-checks and log more.
    static bool isFirstWaveLog;
};

}  // namespace Tolvar::SDK
