#pragma once

#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

/// Adds, finds and removes the custom components of entities.
class CustomComponentsController {
public:
    static StaticEvent<EntityBase&, CustomComponent&> OnCustomComponentAdd, OnCustomComponentRemove;
    struct SavedComponent {
        EntityBase& entity;
        std::string_view className;
        const Shared<JsonObject>& fields;
    };
    /// Raised for each saved component, before it is loaded.
    static StaticEvent<const SavedComponent&> OnDeserializeComponent;

    /// Returns false if the entity already has a component of exactly this class.
    static bool AddComponent(EntityBase& entity, Shared<CustomComponent> component);
    template<class T>
    static Ref<T> GetCustomComponent(const EntityBase& entity) {
        for (const Shared<CustomComponent>& component : entity.Components()) {
            if (T* found = dynamic_cast<T*>(component.Get())) return found;
        }
        return nullptr;
    }
    /// Removes the component without calling its `DeInit`.
    static bool RemoveComponent(EntityBase& entity, CustomComponent& component);
    template<class T>
    static bool RemoveComponent(EntityBase& entity) {
        const Ref<T> found = GetCustomComponent<T>(entity);
        if (!found) return false;
        if (found->IsInitialized()) found->DeInit();
        RemoveComponent(entity, *found);
        return true;
    }

private:
    friend class EntityBase;

    static Shared<JsonObject> Serialize(const EntityBase& entity);
    static void Deserialize(EntityBase& entity, const JsonObject& saved);
};

}  // namespace Tolvar::SDK
