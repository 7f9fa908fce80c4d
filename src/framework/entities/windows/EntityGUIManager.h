#pragma once

#include "core/data/StringHashed.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

class ComponentMapObjectData;

/// Opens the window that belongs to an entity when the player taps it. Designers link windows to classes of entities,
/// to single records and to categories; the first link that fits counts, in this order.
class EntityGUIManager final : public Component {
public:
    static void Describe(TypeBuilder<EntityGUIManager>& type);

    struct BehaviourLink {
        static void Describe(TypeBuilder<BehaviourLink>& type);
        bool IsMatched(const EntityBase& entity) const { return Type::Of(entity).Is(*Behaviour); }

        const Type* Window = nullptr;
        const Type* Behaviour = &Type::Of<EntityBase>();
    };
    struct EntityLink {
        static void Describe(TypeBuilder<EntityLink>& type);
        bool IsMatched(const EntityBase& entity) const { return Entity == &entity.EntityData(); }

        const Type* Window = nullptr;
        Ref<EntityData> Entity;
    };
    struct CategoryLink {
        static void Describe(TypeBuilder<CategoryLink>& type);
        bool IsMatched(const EntityBase& entity) const {
            return Category.Hash() == entity.EntityDataActual().Category();
        }

        const Type* Window = nullptr;
        StringHashed Category;
    };

    /// The first one there is.
    static const Ref<EntityGUIManager>& Instance() { return instance; }
    /// False when it has no window, or that doesn't open.
    static bool OpenEntityInterface(EntityBase& entity);
    /// The class of its window; null when it has none.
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
