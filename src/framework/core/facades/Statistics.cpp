/*
 * Passes analytics events to the provider, or writes events and payments to the log while there is
 * none; flush and timer calls then do nothing. The modifiers live here in one list that does not
 * depend on the provider. They run only through ApplyModifiers, so the log fallback prints the
 * parameters unmodified.
 */
#include "core/facades/Statistics.h"

#include <algorithm>
#include <vector>

#include "engine/log/Log.h"

namespace Tolvar::SDK {

namespace {

// Equality covers both the event name and the action. Duplicates are detected and removals matched
// by it, so one action can be registered for several events.
struct NamedModifier {
    std::string eventName;
    StatParametersModifier modify;

    bool operator==(const NamedModifier&) const = default;
};

constinit std::vector<NamedModifier> parametersModifiers;

}  // namespace

int Statistics::PlayerLevel = 0;
bool Statistics::isFirstWaveLog = false;

void Statistics::Reset() {
    PlayerLevel = 0;
    isFirstWaveLog = false;
    parametersModifiers.clear();
}

void Statistics::SetEvent(std::string_view name, StatParameters parameters) {
    if (provider) return provider->SetEvent(name, std::move(parameters));
    std::string line(name);
    for (const StatParameter& parameter : parameters) line += " " + parameter.Name + "=" + parameter.Value;
    Log::Info("[Statistics] {}", line);
}

void Statistics::SetEventPayment(std::string_view name, const std::string& currency, float price) {
    if (provider) return provider->SetEventPayment(name, currency, price);
    Log::Info("[Statistics] {} {} {}", name, currency, price);
}

void Statistics::SendEvents() {
    if (provider) provider->SendEvents();
}

void Statistics::StartTimer(std::optional<int> seconds) {
    if (provider) provider->StartTimer(seconds);
}

void Statistics::StopTimer() {
    if (provider) provider->StopTimer();
}

void Statistics::AddParametersModifier(std::string_view name, const StatParametersModifier& modifier) {
    const NamedModifier added{std::string(name), modifier};
    if (std::ranges::find(parametersModifiers, added) == parametersModifiers.end())
        parametersModifiers.push_back(added);
}

void Statistics::RemoveParametersModifier(std::string_view name, const StatParametersModifier& modifier) {
    std::erase(parametersModifiers, NamedModifier{std::string(name), modifier});
}

void Statistics::ApplyModifiers(std::string_view name, StatParameters& parameters) {
    // Iterates a copy, because a modifier may remove itself.
    for (const NamedModifier& modifier : std::vector(parametersModifiers)) {
        // IsLiving is asked right before the call, as an earlier modifier may have changed the
        // answer. One that was removed during this run is still in the copy.
        if (modifier.eventName == name && modifier.modify.IsLiving()) modifier.modify(name, parameters);
    }
}

}  // namespace Tolvar::SDK
