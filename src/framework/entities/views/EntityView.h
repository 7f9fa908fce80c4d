#pragma once

#include "engine/scene/SceneObject.h"
#include "entities/views/IEntityView.h"

namespace Tolvar::SDK {

/// Links the object that shows an entity to the entity.
class EntityView final : public Component {
public:
    static void Describe(TypeBuilder<EntityView>& type);

    /// None when the entity is gone and left its view behind.
    const Ref<EntityBase>& Entity() const { return entity; }
    /// Holds the views of entities that belong to this one; made when first asked for.
    SceneObject& ChildNode();
    bool GotChildNode() const { return static_cast<bool>(childNode); }
    void SetChildNode(SceneObject& node) { childNode = &node; }

    void OnDestroy() override;

private:
    friend class EntityBase;

    Ref<EntityBase> entity;
    Ref<SceneObject> childNode;
    std::vector<Ref<IEntityView>> parts;  // until they are told
};

}  // namespace Tolvar::SDK
