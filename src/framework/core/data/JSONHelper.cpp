/*
 * Separates missing save data from malformed data: both give null, but a value of the wrong kind
 * is first logged and raised through OnDamage.
 */
#include "core/data/JSONHelper.h"

#include "engine/log/Log.h"

namespace Tolvar::SDK {

constinit StaticEvent<const std::string&> JSONHelper::OnDamage;

void JSONHelper::ReportDamage(const std::string& damage) {
    // Logging comes first, so the damage is on record before any handler runs.
    Log::Error("The save is damaged. {}", damage);
    OnDamage.Raise(damage);
}

Shared<JsonObject> JSONHelper::GetRecord(const Value& saved) {
    if (!saved.IsNone() && saved.Map() == nullptr) ReportDamage(Json::Write(saved) + " is no JSON object");
    return Shared<JsonObject>(saved.Map());
}

// A null object counts as a missing member and isn't reported.
Shared<JsonArray> JSONHelper::FindList(const Shared<JsonObject>& object, const ShortText& key) {
    const Value saved = object ? object->Get(key) : Value();
    if (saved.List() != nullptr) return Shared<JsonArray>(saved.List());
    if (!saved.IsNone()) ReportDamage(fmt::format("\"{}\" is no list: {}", key.View(), Json::Write(saved)));
    return nullptr;
}

}  // namespace Tolvar::SDK
