/*
 * Stands in for a real statistics service: Install puts it on a scene object and hands it to
 * Statistics, and later events overwrite name and received.
 */
#pragma once

#include "core/facades/Statistics.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// A statistics provider that remembers the last event.
struct RecordedStatistics final : Component, IStatisticsProvider {
    static RecordedStatistics& Install() {
        auto& provider = SceneObject::Create("statistics").Add<RecordedStatistics>();
        Statistics::Install(&provider);
        return provider;
    }

    void SetEvent(std::string_view eventName, StatParameters parameters) override {
        // Modifiers are applied here, by the provider, so received holds the parameters as changed
        // by them.
        Statistics::ApplyModifiers(eventName, parameters);
        name = eventName;
        received = std::move(parameters);
    }
    void SetEventPayment(std::string_view, const std::string&, float) override {}
    void SendEvents() override {}
    void StartTimer(std::optional<int>) override {}
    void StopTimer() override {}

    std::string name;
    StatParameters received;
};

}  // namespace Tolvar::SDK
