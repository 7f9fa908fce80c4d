#pragma once

#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/assets/Asset.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Operations on asset files. They have an effect only inside an editor, never in the game.
namespace EditorTools {
inline void SetDirtySafe(const Asset&) {}
inline void AddObjectToAsset(const Asset& /*source*/, const Asset& /*destination*/) {}
template<class T>
Ref<T> FindOfType(const Asset&) {
    return nullptr;
}
template<class T>
std::vector<Ref<T>> FindOfTypeAll(const Asset&) {
    return {};
}
inline std::vector<Ref<Asset>> FindOfTypeAll(const Asset&, const Type&) { return {}; }
}  // namespace EditorTools

/// Marks a template that an editor unpacks when it is placed. It does nothing in the game.
class PrefabAutoUnpack final : public Component {
public:
    static void Describe(TypeBuilder<PrefabAutoUnpack>& type) {
        type.Name("Tolvar.SDK.PrefabAutoUnpack").Base<Component>();
    }
};

/// Refers to an asset by its identity in an editor. In the game it resolves to nothing.
template<class T>
struct EditorAssetReference {
    static void Describe(TypeBuilder<EditorAssetReference>& type) {
        type.Field("instanceGUIDSerialized", &EditorAssetReference::instanceGUIDSerialized)
            .Field("instanceFileIDSerialized", &EditorAssetReference::instanceFileIDSerialized);
    }

    std::string instanceGUIDSerialized;
    int64_t instanceFileIDSerialized = 0;

    Ref<T> Asset() const { return nullptr; }
    bool IsSet() const { return !instanceGUIDSerialized.empty(); }
    bool IsBroken() const { return IsSet() && !Asset(); }
};

}  // namespace Tolvar::SDK
