/*
 * Queues events as encoded JSON and posts them to a server in batches. SetEvent encodes and keeps
 * an event, and SendEvents starts a routine that takes a batch off the head of the queue. The
 * queue and the running send are static, so they belong to the class and not to one handle, and
 * Reset clears both. Serialize and Deserialize carry the queue over to the next run.
 */
#include "services/statistics/StatisticsHandleTolvar.h"

#include <fmt/ranges.h>

#include "core/config/CurrentBundle.h"
#include "core/extensions/NativeTools.h"
#include "engine/chance/Random.h"
#include "engine/http/Http.h"
#include "engine/log/Log.h"
#include "engine/text/JsonWriter.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* StoredEvents = "p";
constexpr size_t BlanksAfterBatch = 99;
constexpr double BatchTimeoutSeconds = 60;

// The event buy with a parameter item of value hat and an unnamed 3 becomes
// ["buy","item:hat","3"].
std::string EncodeEvent(const std::string& event, const StatParameters& parameters) {
    std::string encoded = "[";
    // The readable layout leaves letters outside ASCII as they are.
    const auto append = [&](std::string_view text) { JsonWriter(encoded, JsonWriter::Layout::Readable).Text(text); };
    append(event);
    for (const StatParameter& parameter : parameters) {
        encoded += ',';
        append(parameter.HasName() ? parameter.Name + ':' + parameter.Value : parameter.Value);
    }
    return encoded + ']';
}

// The events are already JSON, so joining them with commas inside brackets gives one valid array,
// and the blanks after it don't change its meaning. The random number varies the address from
// request to request.
HttpRequest BatchRequest(const std::string& server, const std::vector<std::string>& batch, int level) {
    return {.url = fmt::format("{}{}/{}/stat.php?r={:.7f}", server, Value(CurrentBundle::platform()).To<std::string>(),
                               CurrentBundle::identifier(), Random::Shared().Unit()),
            .method = HttpRequest::Method::PostForm,
            .fields = {{"udid", NativeTools::DeviceId()},
                       {"events", fmt::format("[{}]{}", fmt::join(batch, ","), std::string(BlanksAfterBatch, ' '))},
                       {"ver", CurrentBundle::version()},
                       {"ins", Device::Current().application.installer},
                       {"rev", CurrentBundle::revision()},
                       {"lev", std::to_string(level)}},
            .timeoutSeconds = BatchTimeoutSeconds};
}

}  // namespace

void StatisticsHandleTolvar::Describe(TypeBuilder<StatisticsHandleTolvar>& type) {
    type.Name("Tolvar.SDK.StatisticsHandleTolvar")
        .Base<StatisticsHandle>()
        .Field("serverURL", &StatisticsHandleTolvar::serverURL);
}

void StatisticsHandleTolvar::Reset() {
    PendingEvents.clear();
    runningSend = {};
}

void StatisticsHandleTolvar::SetEvent(const std::string& event, int level, const StatParameters& parameters) {
    // The level goes out once per batch, not with each event. A level of zero or less leaves the
    // last known one in place.
    if (level > 0) playerLevel = level;
    if (event.empty()) return Log::Error("Empty event!");
    Keep(EncodeEvent(event, parameters));
}

void StatisticsHandleTolvar::SetEventPayment(const std::string& event, int level, const std::string& currency,
                                             float price) {
    // A payment is stored as an ordinary event with two unnamed values, first the currency and
    // then the price.
    SetEvent(event, level, {StatParameter(currency), StatParameter(NumberText(price).ToString())});
}

void StatisticsHandleTolvar::Keep(std::string encoded) {
    if (serverURL.empty()) return;
    PendingEvents.push_back(std::move(encoded));
    // Removing one is enough, since each call adds a single event.
    if (PendingEvents.size() > MostPendingEvents) PendingEvents.pop_front();
}

void StatisticsHandleTolvar::SendEvents() {
    if (PendingEvents.empty()) return;
    // One batch is in flight at a time. A flush that comes meanwhile waits in SendLate and then
    // calls SendEvents again, so several waiting flushes take turns.
    if (runningSend.IsRunning()) {
        Start(SendLate());
    } else {
        runningSend = Start(SendBatch());
    }
}

Routine<> StatisticsHandleTolvar::SendLate() {
    co_await Frame();
    while (runningSend.IsRunning()) co_await Seconds(1);
    SendEvents();
}

Routine<> StatisticsHandleTolvar::SendBatch() {
    // The events stay in the list for this frame, so that the save that follows a pause's flush still stores them.
    co_await Frame();
    std::vector<std::string> batch;
    // With 45 events waiting, this takes 20 and leaves 25 for later flushes.
    for (; batch.size() < BatchSize && !PendingEvents.empty(); PendingEvents.pop_front())
        batch.push_back(std::move(PendingEvents.front()));

    const Shared<HttpCall> call = Http::Send(BatchRequest(serverURL, batch, playerLevel));
    co_await Shared<Pending>(call);
    if (call->Response().IsSuccess()) co_return;
    // Failed events rejoin at the tail, behind those added during the request, and wait for the
    // next SendEvents.
    for (std::string& encoded : batch) Keep(std::move(encoded));
}

Shared<JsonObject> StatisticsHandleTolvar::Serialize() const {
    if (PendingEvents.empty()) return nullptr;
    const auto events = MakeShared<JsonArray>();
    for (const std::string& encoded : PendingEvents) events->push_back(encoded);
    const auto state = MakeShared<JsonObject>();
    state->Set(StoredEvents, events);
    return state;
}

void StatisticsHandleTolvar::Deserialize(const JsonObject& stored) {
    // The stored state replaces what is pending, even if it holds no list.
    PendingEvents.clear();
    const JsonArray* events = stored.Get(StoredEvents).List();
    if (events == nullptr) return;
    for (const Value& encoded : *events) {
        // Keep applies its rules here too, so without a server address the stored events are
        // discarded.
        if (!encoded.Text().empty()) Keep(std::string(encoded.Text()));
    }
}

}  // namespace Tolvar::SDK
