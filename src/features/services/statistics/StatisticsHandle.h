#pragma once

#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "core/data/JsonObject.h"
#include "core/facades/StatParameter.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// The base of the statistics back ends. A handle stands on the dispatcher's object and receives the events whose names
/// it lists.
class StatisticsHandle : public Component {
public:
    static void Describe(TypeBuilder<StatisticsHandle>& type);

    /// Returns the key under which the handle's state is stored. It is unique among the handles.
    virtual std::string_view GetKey() const = 0;
    virtual void SetEvent(const std::string& /*event*/, int /*level*/, const StatParameters& /*parameters*/) {}
    virtual void SetEventPayment(const std::string& /*event*/, int /*level*/, const std::string& /*currency*/,
                                 float /*price*/) {}
    /// Sends whatever the handle has batched.
    virtual void SendEvents() {}
    /// Returns the state to keep until the next run, or null if there is none.
    virtual Shared<JsonObject> Serialize() const { return nullptr; }
    virtual void Deserialize(const JsonObject& /*stored*/) {}

    bool IsTagSupported(std::string_view tag) const;
    /// Returns the event names followed by the payment names.
    std::vector<std::string> GetAllSupportedTags() const;

private:
    std::vector<std::string> supportedTags, supportedPurchaseTags;
};

/// A handle whose service takes time to start. It buffers calls until the start-up is over, and drops them if it
/// failed.
class BufferedStatisticsHandle : public StatisticsHandle {
public:
    static void Describe(TypeBuilder<BufferedStatisticsHandle>& type);

    void SetEvent(const std::string& event, int level, const StatParameters& parameters) final;
    void SetEventPayment(const std::string& event, int level, const std::string& currency, float price) final;

protected:
    virtual bool IsServiceStarting() const = 0;
    virtual bool IsServiceReady() const = 0;
    virtual void Send(const std::string& event, int level, const StatParameters& parameters) = 0;
    virtual void SendPayment(const std::string& event, int level, const std::string& currency, float price) = 0;

    /// Sends or drops the buffered calls. Call it when the service's start-up is over.
    void ReleaseBuffer();

private:
    struct Paid {
        std::string currency;
        float price;
    };
    struct Call {
        std::string event;
        int level;
        std::variant<StatParameters, Paid> details;
    };

    std::vector<Call> eventBuffer;
};

}  // namespace Tolvar::SDK
