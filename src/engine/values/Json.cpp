/*
 * Turns JSON text into Value trees and back, and gives ValueMap and ValueList their own
 * conversions. When reading, a JsonReader reports what it parses to a Builder, which keeps
 * finished values on a flat stack and folds the top of it into a list or map when a container
 * closes, until a single root is left to take. When writing, a recursive walk passes the tree to a
 * JsonWriter and chooses the call by the kind of each value.
 */
#include "engine/values/Json.h"

#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"

namespace Engine {

namespace {

// Collects the names and values of open containers on two stacks, and builds each container when it closes.
class Builder {
public:
    Builder() {
        names.reserve(64);
        values.reserve(256);
    }

    void Null() { values.emplace_back(); }
    void Bool(bool value) { values.emplace_back(value); }
    void Number(int64_t value) { values.emplace_back(value); }
    void Number(double value) { values.emplace_back(value); }
    void Text(std::string_view value) { values.emplace_back(value); }
    void Key(std::string_view name) { names.emplace_back(name); }
    void StartArray() { Start(); }
    void StartObject() { Start(); }
    void EndArray() {
        // The span points into `values` and is valid only until End shrinks it, so the list must
        // be built first. In {"a":[1,2]} the array starts at name 1 and value 0. Closing it moves
        // 1 and 2 into a list, which is then the only value on the stack and pairs with "a".
        const std::span<Value> items = std::span(values).subspan(starts.back().value);
        End(MakeShared<ValueList>(std::move_iterator(items.begin()), std::move_iterator(items.end())));
    }
    void EndObject() {
        // Names and values pair up by position, because an inner container has shrunk to one value
        // by now.
        End(MakeShared<ValueMap>(std::span(names).subspan(starts.back().name),
                                 std::span(values).subspan(starts.back().value)));
    }
    // Abandons the innermost open container but leaves none in its place, so a name already read
    // for it still has a value.
    void Drop() { End(nullptr); }

    // Needs at least one finished value on the stack.
    Value Take() { return std::move(values.front()); }

private:
    struct Place {
        size_t name, value;
    };

    void Start() { starts.push_back({names.size(), values.size()}); }
    void End(Value whole) {
        names.resize(starts.back().name);
        values.resize(starts.back().value);
        values.push_back(std::move(whole));
        starts.pop_back();
    }

    std::vector<ShortText> names;
    std::vector<Value> values;
    std::vector<Place> starts;
};

// Writing a large tree is bound by memory latency. The next container's data usually lies between this item and the
// next (see ValueMemory), so prefetch it.
void FetchNext(const Value& item, const Value& next) {
    constexpr std::ptrdiff_t CacheLine = 64, OwnMembers = 512, Most = 4096;
    const char* from = reinterpret_cast<const char*>(item.Target());
    const char* to = reinterpret_cast<const char*>(next.Target());
    // If either value has no object, its address is null and the function ends here. For objects
    // 200 bytes apart, the loop covers 712 bytes in 12 steps: the gap, then the start of the next
    // object and its members.
    if (from == nullptr || to < from || to - from > Most) return;
    for (; from < to + OwnMembers; from += CacheLine) __builtin_prefetch(from);
}

}  // namespace

Value Json::Read(std::string_view text) {
    Builder builder;
    JsonReader(text).Read(builder);
    return builder.Take();
}

Value Json::ReadLeniently(std::string_view text) {
    Builder builder;
    JsonReader(text).ReadLeniently(builder);
    return builder.Take();
}

std::string Json::Write(const Value& value, JsonWriter::Layout layout) {
    std::string text;
    JsonWriter writer(text, layout);
    Write(value, writer);
    return text;
}

void Json::Write(const Value& value, JsonWriter& writer) {
    switch (value.kind) {
        case Value::Kind::None:
            return writer.Null();
        case Value::Kind::Bool:
            return writer.Bool(value.flag);
        case Value::Kind::Integer:
            return writer.Number(value.integer);
        case Value::Kind::Unsigned:
            return writer.Number(value.natural);
        case Value::Kind::Float:
            return writer.Number(value.single);
        case Value::Kind::Double:
            return writer.Number(value.number);
        case Value::Kind::Text:
            return writer.Text(value.text);
        case Value::Kind::List: {
            // Not null, because Value stores a null object as kind None.
            const ValueList& list = *value.List();
            writer.StartArray();
            for (size_t i = 0; i < list.size(); i++) {
                if (i + 1 < list.size()) FetchNext(list[i], list[i + 1]);
                Write(list[i], writer);
            }
            return writer.EndArray();
        }
        case Value::Kind::Map:
            writer.StartObject();
            for (const auto& [name, member] : *value.Map()) {
                writer.Key(name);
                Write(member, writer);
            }
            return writer.EndObject();
        default:
            // References and counted objects have no text and become an empty string.
            return writer.Text(value.To<std::string>());
    }
}

Shared<ValueMap> ValueMap::FromJson(std::string_view text) {
    return text.empty() ? nullptr : Json::ReadLeniently(text).To<Shared<ValueMap>>();
}

Shared<ValueList> ValueList::FromJson(std::string_view text) {
    return Json::ReadLeniently(text).To<Shared<ValueList>>();
}

// These write a shallow copy, because a container on the stack can't be held by a Value.
std::string ValueMap::ToJson() const { return Json::Write(MakeShared<ValueMap>(*this)); }
std::string ValueList::ToJson() const { return Json::Write(MakeShared<ValueList>(*this)); }

}  // namespace Engine
