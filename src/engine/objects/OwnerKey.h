#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/objects/Ref.h"

namespace Engine {

/// A table key that identifies an owner: either an object's identity, which stays valid after its death, or a string.
/// An empty key means no owner. What a table holds for a destroyed owner no longer counts.
class OwnerKey {
public:
    OwnerKey() = default;
    OwnerKey(std::nullptr_t) {}
    OwnerKey(const Tracked* owner) : object(owner) {}
    template<class T>
    OwnerKey(const Ref<T>& owner) : object(owner) {}
    OwnerKey(const char* key) : text(key) {}
    OwnerKey(std::string key) : text(std::move(key)) {}

    bool IsEmpty() const { return object.Id() == 0 && text.empty(); }
    /// Returns whether the owner was an object that has been destroyed.
    bool IsDead() const { return object.Id() != 0 && !object; }
    bool operator==(const OwnerKey&) const = default;

private:
    friend struct std::hash<OwnerKey>;

    Ref<const Tracked> object;
    std::string text;
};

}  // namespace Engine

template<>
struct std::hash<Engine::OwnerKey> {
    size_t operator()(const Engine::OwnerKey& key) const noexcept {
        return std::hash<Engine::Ref<const Engine::Tracked>>()(key.object) ^ std::hash<std::string>()(key.text);
    }
};
