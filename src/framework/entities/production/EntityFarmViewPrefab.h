#pragma once

#include "engine/assets/AssetReference.h"
#include "entities/production/EntityFarmView.h"

namespace Engine {
class Template;
}

namespace Tolvar::SDK {

/// A field view that instantiates a different template for each crop. Templates are loaded on first use.
class EntityFarmViewPrefab final : public EntityFarmView {
public:
    static void Describe(TypeBuilder<EntityFarmViewPrefab>& type);

    struct PrefabLink {
        static void Describe(TypeBuilder<PrefabLink>& type);

        AssetReference<Template> prefab;  // Must contain a `StateAnimator`.
        std::vector<Ref<ItemData>> items;
    };

    void OnDestroy() override;

private:
    void SelectAnimator(const EntityProduction& production, Action<> onSelect) override;
    Routine<> Show(Action<> onSelect);

    Ref<SceneObject> prefabParent;
    std::vector<PrefabLink> prefabLinks;

    PrefabLink* activeLink = nullptr;
    Ref<SceneObject> activePrefab;
    RoutineRef<> prefabLoader;
};

}  // namespace Tolvar::SDK
