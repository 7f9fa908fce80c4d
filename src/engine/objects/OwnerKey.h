#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/objects/Ref.h"

namespace Engine {

/// A table key that identifies an owner: either an object's identity, which stays valid after its death, or a string.
/// An empty key means no owner.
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
