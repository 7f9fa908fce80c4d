#pragma once

#include "engine/assets/Delivery.h"
#include "engine/values/Value.h"

namespace Engine {

/// A field that names a deliverable asset and keeps it loaded from Load to Release. Reading it loads nothing.
template<class T>
class AssetReference {
public:
    AssetReference() = default;
    explicit AssetReference(std::string assetKey) : key(std::move(assetKey)) {}
    AssetReference(const AssetReference& other) : key(other.key) {}  // a copy doesn't share the load
    AssetReference& operator=(const AssetReference& other) {
        if (this == &other) return *this;
        key = other.key;
        load = {};
        return *this;
    }

    const std::string& Key() const { return key; }
    /// Returns the running or finished load, starting one if there is none.
    const Shared<Delivery>& Load() {
        if (!load) load = Delivery::Load({key});
        return load;
    }
    /// Returns whether a load was started and hasn't been released.
    bool IsValid() const { return static_cast<bool>(load); }
    bool IsLoading() const { return load && !load->IsOver(); }
    /// Returns the asset, or none until it is loaded.
    Ref<T> Get() const { return load && !load->Loaded().empty() ? Cast<T>(load->Loaded().front()) : nullptr; }
    void Release() { load = {}; }

    friend const char* FromValue(AssetReference& field, const Value& value) {
        if (!value.IsNone() && value.GetKind() != Value::Kind::Text) return "the id of an asset";
        field = AssetReference(std::string(value.Text()));
        return nullptr;
    }
    friend Value ToValue(const AssetReference& field) { return field.key; }

private:
    std::string key;
    Shared<Delivery> load;
};

}  // namespace Engine
