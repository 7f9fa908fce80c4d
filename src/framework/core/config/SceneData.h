#pragma once

#include <map>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Scene.h"

namespace Tolvar::SDK {

/// Per-scene settings by key, such as the camera, the initial buildings and the quests. The first loaded scene with
/// this component is the main scene; overloads that name no scene use it.
class SceneData final : public Component {
public:
    static void Describe(TypeBuilder<SceneData>& type);

    /// Raised with the new main instance, or none.
    static StaticEvent<Ref<SceneData>> OnInstanceMainChanged;
    static StaticEvent<Ref<SceneData>> OnInstanceEnabled;
    static StaticEvent<Ref<SceneData>> OnInstanceDisabled;

    static Ref<SceneData> InstanceMain();
    static Ref<SceneData> InstanceGet(const Ref<Scene>& scene);
    /// Returns all instances in order of loading.
    static std::vector<Ref<SceneData>> InstanceGetAll();
    static int InstanceCount() { return static_cast<int>(InstanceGetAll().size()); }

    /// Returns the key that identifies the scene in saves, which must never change. It is empty if `data` is none.
    static std::string GetKey(const Ref<SceneData>& data = InstanceMain()) { return data ? data->key : ""; }
    static Ref<Scene> GetMainScene();

    /// Returns the value converted to T, or `otherwise`. Entries with a "type" are read as a Shared of that class.
    template<class T>
    static T Get(std::string_view name, T otherwise = T()) {
        return Get(InstanceMain(), name, std::move(otherwise));
    }
    template<class T>
    static T Get(const Ref<SceneData>& data, std::string_view name, T otherwise = T()) {
        const Value* const value = data ? data->Find(name) : nullptr;
        return value != nullptr ? value->To<T>(std::move(otherwise)) : otherwise;
    }
    /// Returns false when there is no scene with data.
    static bool Set(std::string_view name, Value value) { return Set(InstanceMain(), name, std::move(value)); }
    static bool Set(const Ref<SceneData>& data, std::string_view name, Value value);

    void OnEnable() override;
    void OnDisable() override;

    struct Entry {
        Value value;
    };

private:
    const Value* Find(std::string_view name) const;

    std::string key;
    std::map<std::string, Entry, std::less<>> data;
};

}  // namespace Tolvar::SDK
