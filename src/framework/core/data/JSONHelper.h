#pragma once

#include <algorithm>
#include <concepts>
#include <optional>
#include <stdexcept>
#include <type_traits>
#include <vector>

#include "core/data/JsonObject.h"
#include "engine/events/Event.h"
#include "engine/values/Json.h"

namespace Tolvar::SDK {

/// Reads members of JSON objects, tolerating missing members and missing objects. Values are converted as by Value::To.
class JSONHelper {
public:
    template<ValueType T>
    static std::optional<T> TryGet(const Shared<JsonObject>& object, const ShortText& key) {
        return object ? object->Get(key).TryTo<T>() : std::nullopt;
    }
    /// Reads a member into `variable`. Returns false and leaves it unchanged if there is no such value.
    template<ValueType T>
    static bool TryGet(const Shared<JsonObject>& object, const ShortText& key, T& variable) {
        std::optional<T> value = TryGet<T>(object, key);
        if (value) variable = *std::move(value);
        return value.has_value();
    }
    template<ValueType T>
    static T Get(const Shared<JsonObject>& object, const ShortText& key, T otherwise = T()) {
        return TryGet<T>(object, key).value_or(std::move(otherwise));
    }
    /// Reads a count that is added to later. The limit is far above anything that play can reach. It keeps an edited
    /// save from overflowing a sum.
    static int GetCount(const Shared<JsonObject>& object, const ShortText& key) {
        constexpr int Most = 1'000'000'000;
        return std::clamp(Get(object, key, 0), 0, Most);
    }
    /// Returns the nested object or array, or an empty one if it is missing.
    template<class T>
    static Shared<T> GetForced(const Shared<JsonObject>& object, const ShortText& key) {
        const auto found = Get<Shared<T>>(object, key);
        return found ? found : MakeShared<T>();
    }

    // Damaged saves --------------------------------------------------------------------------------------------------

    /// Raised for each part of a save that can't be read, with a description.
    static StaticEvent<const std::string&> OnDamage;
    /// Logs the damage and raises OnDamage.
    static void ReportDamage(const std::string& damage);
    /// Returns a saved record, or null if there is none. Reports a value of another kind as damage.
    static Shared<JsonObject> GetRecord(const Value& saved);
    static Shared<JsonObject> GetRecord(const Shared<JsonObject>& object, const ShortText& key) {
        return object ? GetRecord(object->Get(key)) : nullptr;
    }
    /// Returns a saved list, or null if there is none. Reports a value of another kind as damage.
    static Shared<JsonArray> FindList(const Shared<JsonObject>& object, const ShortText& key);
    /// Does the same, but returns an empty list if there is none.
    static Shared<JsonArray> GetList(const Shared<JsonObject>& object, const ShortText& key) {
        const Shared<JsonArray> found = FindList(object, key);
        return found ? found : MakeShared<JsonArray>();
    }

    /// Passes a saved record to `read`. If it isn't an object, or `read` throws, only this record is lost: the damage
    /// is reported, and the caller continues with the next one. A null record is passed on.
    template<class F>
    static void ReadRecord(const Value& saved, F&& read) {
        try {
            if (!saved.IsNone() && saved.Map() == nullptr) throw std::invalid_argument("It is no JSON object");
            read(Shared<JsonObject>(saved.Map()));
        } catch (...) {
            ReportDamage(Engine::Describe(std::current_exception()) + ": " + Json::Write(saved));
        }
    }

    // Lists of records, which are values or Shared ------------------------------------------------------------------

    /// Serialises each record, leaving out null ones.
    template<class Records>
    static Shared<JsonArray> Serialize(const Records& records) {
        auto saved = MakeShared<JsonArray>();
        saved->reserve(records.size());
        for (const auto& record : records) {
            if constexpr (requires { record.Serialize(); }) {
                saved->push_back(record.Serialize());
            } else if (record) {
                saved->push_back(record->Serialize());
            }
        }
        return saved;
    }

    template<class T>
    using Record = std::conditional_t<std::derived_from<T, Counted>, Shared<T>, T>;

    /// Creates a record from each entry, leaving out those that can't be read.
    template<class T>
    static std::vector<Record<T>> Deserialize(const Shared<JsonArray>& saved) {
        std::vector<Record<T>> records;
        if (!saved) return records;
        records.reserve(saved->size());
        for (const Value& entry : *saved) {
            ReadRecord(entry, [&](const Shared<JsonObject>& object) {
                if constexpr (std::derived_from<T, Counted>) {
                    const auto record = MakeShared<T>();
                    record->Deserialize(object);
                    records.push_back(record);
                } else {
                    T record;
                    record.Deserialize(object);
                    records.push_back(std::move(record));
                }
            });
        }
        return records;
    }
    template<class T>
    static std::vector<Record<T>> Deserialize(const Shared<JsonObject>& object, const ShortText& key) {
        return Deserialize<T>(GetList(object, key));
    }

    // Lists of plain values -------------------------------------------------------------------------------------------

    template<class Values>
    static Shared<JsonArray> ToJsonArray(const Values& values) {
        return MakeShared<JsonArray>(values.begin(), values.end());
    }
    /// Entries of another kind become 0, false or empty.
    template<ValueType T>
    static std::vector<T> FromJsonArray(const Shared<JsonArray>& array) {
        std::vector<T> values;
        if (!array) return values;
        values.reserve(array->size());
        for (const Value& entry : *array) values.push_back(entry.To<T>());
        return values;
    }
};

}  // namespace Tolvar::SDK
