#pragma once

#include "core/data/StringHashed.h"
#include "core/data/TypeSerialized.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

class ComponentMapObjectData;

/// Opens an entity's window when the player taps the entity. Designers link windows to entity classes, records and
/// categories. The links are searched in that order, and the first match is used.
class EntityGUIManager final : public Component {
public:
    static void Describe(TypeBuilder<EntityGUIManager>& type);

    struct BehaviourLink {
        static void Describe(TypeBuilder<BehaviourLink>& type);
        bool IsMatched(const EntityBase& entity) const { return Type::Of(entity).Is(*Behaviour); }

        TypeSerialized Window = nullptr;
        const Type* Behaviour = &Type::Of<EntityBase>();
    };
    struct EntityLink {
        static void Describe(TypeBuilder<EntityLink>& type);
        bool IsMatched(const EntityBase& entity) const { return Entity == &entity.EntityData(); }

        TypeSerialized Window = nullptr;
        Ref<EntityData> Entity;
    };
    struct CategoryLink {
        static void Describe(TypeBuilder<CategoryLink>& type);
        bool IsMatched(const EntityBase& entity) const {
            return Category.Hash() == entity.EntityDataActual().Category();
        }

        TypeSerialized Window = nullptr;
        StringHashed Category;
    };

    /// Returns the first instance that was created.
    static const Ref<EntityGUIManager>& Instance() { return instance; }
    /// Opens the window linked to `entity`. Returns false if there is none or it doesn't open.
    static bool OpenEntityInterface(EntityBase& entity);
    /// Returns the window class linked to `entity`, or null.
    static const Type* GetEntityLinkedInterface(const EntityBase& entity);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OpenTapped(ComponentMapObjectData& tapped, bool isCurrentPlayer);

    static constinit Ref<EntityGUIManager> instance;

    std::vector<BehaviourLink> behaviourLinks;
    std::vector<EntityLink> entityLinks;
    std::vector<CategoryLink> categoryLinks;
};

}  // namespace Tolvar::SDK
