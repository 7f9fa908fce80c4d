#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/objects/Ref.h"

namespace Engine {

/// Under what a table keeps something for somebody: the identity of an object, also after its death, or a text by its
/// value. An empty one belongs to nobody.
class OwnerKey {
public:
    OwnerKey() = default;
    OwnerKey(std::nullptr_t) {}
    OwnerKey(const Tracked* object) : id(object != nullptr ? object->Id() : 0) {}
    template<class T>
    OwnerKey(const Ref<T>& object) : id(object.Id()) {}
    OwnerKey(const char* key) : text(key) {}
    OwnerKey(std::string key) : text(std::move(key)) {}

    bool IsEmpty() const { return id == 0 && text.empty(); }
    bool operator==(const OwnerKey&) const = default;

private:
    friend struct std::hash<OwnerKey>;

    uint64_t id = 0;
    std::string text;
};

}  // namespace Engine

template<>
struct std::hash<Engine::OwnerKey> {
    size_t operator()(const Engine::OwnerKey& key) const noexcept {
        return std::hash<uint64_t>()(key.id) ^ std::hash<std::string>()(key.text);
    }
};
