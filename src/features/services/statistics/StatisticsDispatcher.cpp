/*
 * Hands each statistics event to the handles that support its tag, and keeps the handles' state in
 * the preferences between runs. OnCreate has to come first: it claims the single instance, gathers
 * the handles, builds the tag table and restores their state. SetEvent and SetEventPayment then
 * pass events on and schedule SendEvents, which lets the handles flush. A pause flushes and saves,
 * while quitting only saves. Enabling and disabling the component also switches the remote log.
 */
#include "services/statistics/StatisticsDispatcher.h"

#include <algorithm>

#include "core/data/PlayerPrefs.h"
#include "core/runtime/Delay.h"
#include "engine/frame/Application.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/JsonReader.h"
#include "engine/text/Utf8.h"
#include "services/statistics/RemoteLog.h"

namespace Tolvar::SDK {

namespace {

constexpr const char *StatisticsPreference = "stat", *StoredHandles = "h", *StoredHandleKey = "__k";

/// Calls `call` for each live handle. An exception is logged, and the next handle is still called.
template<class F>
void ForEachHandle(const StatisticsDispatcher::Handles& handles, F&& call) {
    for (const Ref<StatisticsHandle>& handle : handles) {
        if (handle) Guard(handle.Get(), [&] { call(*handle); });
    }
}

void LogStatisticsEvent(std::string_view event, const StatParameters& parameters) {
    std::string list;
    for (const StatParameter& parameter : parameters) {
        // A parameter "value" of 5 and an unnamed "shop" give "value:5; shop; ". Parameters
        // without a value are skipped.
        if (parameter.HasValue()) list += (parameter.HasName() ? parameter.Name + ':' : "") + parameter.Value + "; ";
    }
    Log::Info("Statistics Event [{}] {}{}", event, list.empty() ? "" : "with params: ", list);
}

bool IsFlushedAtOnce(std::string_view event) {
    return event == StatEvent::FIRST || event == StatEvent::LOGIN || event == StatEvent::PRELOAD;
}

}  // namespace

void StatisticsDispatcher::Describe(TypeBuilder<StatisticsDispatcher>& type) {
    // The low order lets other components report events from their create hooks.
    type.Name("Tolvar.SDK.Statistics")
        .Base<Component>()
        .Order(-100)
        .Field("sendTimeout", &StatisticsDispatcher::sendTimeout)
        .Field("logServer", &StatisticsDispatcher::logServer);
}

void StatisticsDispatcher::OnCreate() {
    // A second dispatcher removes its own object before it installs or subscribes anything.
    if (instance) return GetObject().Destroy();
    instance = this;
    Statistics::Install(this);
    handles = GetObject().FindAll<StatisticsHandle>();
    for (const Ref<StatisticsHandle>& handle : handles) {
        for (const std::string& tag : handle->GetAllSupportedTags()) eventSupportedHandles[tag].push_back(handle);
    }
    // Needs `handles`, and comes before SendEvents below so that the first flush sees the restored
    // state.
    Restore();
    GetObject().SurviveSceneLoads();
    subscriptions.Add<&StatisticsDispatcher::HandlePause>(Application::OnPause, this);
    subscriptions.Add<&StatisticsDispatcher::Save>(Application::OnQuit, this);
    SendEvents();
}

void StatisticsDispatcher::OnEnable() {
    if (instance == this) RemoteLog::Register(*this, logServer);
}

void StatisticsDispatcher::OnDisable() {
    // Without this test, a duplicate on its way out would switch off the remote log of the real
    // instance.
    if (instance == this) RemoteLog::UnsubscribeSysLog();
}

void StatisticsDispatcher::OnDestroy() {
    subscriptions.Clear();
    StopTimer();
}

const StatisticsDispatcher::Handles* StatisticsDispatcher::GetSupportedHandles(std::string_view event) {
    if (!instance) return nullptr;
    const auto found = instance->eventSupportedHandles.find(event);
    // Points into the instance's table, so it is valid only while the dispatcher lives. The table
    // is filled in OnCreate and not changed afterwards.
    return found != instance->eventSupportedHandles.end() ? &found->second : nullptr;
}

void StatisticsDispatcher::SetEvent(std::string_view event, StatParameters parameters) {
    if (Utf8::Trim(event).empty()) return;
    const Handles* receivers = GetSupportedHandles(event);
    // Runs before the log line and the handles, so both get the parameters as modified. An event
    // that no handle supports is still logged, but unmodified.
    if (receivers != nullptr) Statistics::ApplyModifiers(event, parameters);
    if (Statistics::isFirstWaveLog) LogStatisticsEvent(event, parameters);
    if (receivers != nullptr) {
        const std::string eventName(event);
        ForEachHandle(*receivers, [&](StatisticsHandle& handle) {
            handle.SetEvent(eventName, Statistics::PlayerLevel, parameters);
        });
    }
    IsFlushedAtOnce(event) ? SendEvents() : StartTimer({});
}

void StatisticsDispatcher::SetEventPayment(std::string_view event, const std::string& currency, float price) {
    if (event.empty()) return;
    const Handles* receivers = GetSupportedHandles(event);
    // Unlike SetEvent, a payment whose tag no handle supports goes to all handles.
    ForEachHandle(receivers != nullptr ? *receivers : handles, [&](StatisticsHandle& handle) {
        handle.SetEventPayment(std::string(event), Statistics::PlayerLevel, currency, price);
    });
    StartTimer({});
}

void StatisticsDispatcher::SendEvents() {
    // This flush covers what the pending timer was set for.
    StopTimer();
    ForEachHandle(handles, [](StatisticsHandle& handle) { handle.SendEvents(); });
}

void StatisticsDispatcher::StartTimer(std::optional<int> seconds) {
    // Without a queue no flush is scheduled, and the events wait for the next direct SendEvents.
    if (!Delay::Queue()) return;
    // `this` is the key by which StopTimer removes the call, which OnDestroy relies on to keep it
    // from reaching a dead dispatcher.
    Delay::CallInQueueLate(Bind<&StatisticsDispatcher::SendEvents>(this), this, seconds.value_or(sendTimeout));
}

void StatisticsDispatcher::StopTimer() { Delay::RemoveQueue(this); }

void StatisticsDispatcher::HandlePause() {
    SendEvents();
    Save();
}

void StatisticsDispatcher::Restore() {
    Shared<JsonObject> stored;
    try {
        stored = JsonObject::FromJson(PlayerPrefs::GetString(StatisticsPreference));
    } catch (const JsonError&) {
        // Text that can't be parsed counts as no saved state, and the handles keep their initial
        // one.
        return;
    }
    const JsonArray* states = stored ? stored->Get(StoredHandles).List() : nullptr;
    if (states == nullptr) return;
    for (const Value& state : *states) {
        if (state.Map() == nullptr) continue;
        const std::string_view key = state.Map()->Get(StoredHandleKey).Text();
        // Matched by key and not by position, so handles can be added or reordered between builds.
        // If two share a key, the first gets the state.
        const auto owner = std::ranges::find_if(handles, [&](const auto& handle) { return handle->GetKey() == key; });
        if (owner != handles.end()) Guard(owner->Get(), [&] { (*owner)->Deserialize(*state.Map()); });
    }
}

void StatisticsDispatcher::Save() {
    const auto states = MakeShared<JsonArray>();
    ForEachHandle(handles, [&](StatisticsHandle& handle) {
        const Shared<JsonObject> state = handle.Serialize();
        // A handle that returns null has nothing to keep and gets no entry.
        if (!state) return;
        state->Set(StoredHandleKey, handle.GetKey());
        states->push_back(state);
    });
    // One handle's entry gives {"h":[{"__k":"appsf"}]} plus its own fields. The whole text is
    // replaced, so entries of handles that are gone disappear.
    PlayerPrefs::SetString(StatisticsPreference, JsonObject{{StoredHandles, states}}.ToJson());
    PlayerPrefs::Save();
}

}  // namespace Tolvar::SDK
