#pragma once

#include <map>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Scene.h"

namespace Tolvar::SDK {

/// What designers say of one scene, by keys: its camera, the buildings of a new game, its quests. Of several loaded
/// scenes the first one with such data is the main one, which all that names no scene means.
class SceneData final : public Component {
public:
    static void Describe(TypeBuilder<SceneData>& type);

    /// The new one, or none.
    static StaticEvent<Ref<SceneData>> OnInstanceMainChanged;
    static StaticEvent<Ref<SceneData>> OnInstanceEnabled;
    static StaticEvent<Ref<SceneData>> OnInstanceDisabled;

    static Ref<SceneData> InstanceMain();
    static Ref<SceneData> InstanceGet(const Ref<Scene>& scene);
    /// In order of loading.
    static std::vector<Ref<SceneData>> InstanceGetAll();

    /// Saves know the scene by it, so it never changes. Empty without data, as below.
    static std::string GetKey(const Ref<SceneData>& data = InstanceMain()) { return data ? data->key : ""; }
    static Ref<Scene> GetMainScene();

    /// The value as a T, if it is there and can be one. Data with a "type" are a Shared of their class.
    template<class T>
    static T Get(std::string_view name, T otherwise = T()) {
        return Get(InstanceMain(), name, std::move(otherwise));
    }
    template<class T>
    static T Get(const Ref<SceneData>& data, std::string_view name, T otherwise = T()) {
        const Value* const value = data ? data->Find(name) : nullptr;
        return value != nullptr ? value->To<T>(std::move(otherwise)) : otherwise;
    }
    /// False when there is no scene with data.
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
