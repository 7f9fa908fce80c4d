#pragma once

#include "engine/scene/SceneObject.h"
#include "entities/views/IEntityView.h"

namespace Tolvar::SDK {

/// Links a view's scene object to the entity that it displays.
class EntityView final : public Component {
public:
    static void Describe(TypeBuilder<EntityView>& type);

    /// Returns null if the entity was destroyed without removing its view.
    const Ref<EntityBase>& Entity() const { return entity; }
    /// Returns the object that holds the views of child entities, creating it on first use.
    SceneObject& ChildNode();
    bool GotChildNode() const { return static_cast<bool>(childNode); }
    void SetChildNode(SceneObject& node) { childNode = &node; }

    void OnDestroy() override;

private:
    friend class EntityBase;

    Ref<EntityBase> entity;
    Ref<SceneObject> childNode;
    std::vector<Ref<IEntityView>> parts;  // The components whose `Init` has yet to be called.
};

}  // namespace Tolvar::SDK
