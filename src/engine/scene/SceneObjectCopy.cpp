/*
 * Clones an object tree in two passes. CopyTree builds the objects and components and notes each
 * pair of original and copy in the Copier; Copy then fills the component fields, attaches the root
 * and calls OnFilled. Spawn adds the activation that Copy leaves to its caller.
 */
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"
#include "engine/types/Copier.h"

namespace Engine {

SceneObject& SceneObject::Copy(SceneObject* newParent) const {
    Copier copier;
    std::vector<CopiedComponent> copied;
    SceneObject& copy = CopyTree(copier, copied);
    // The descendants keep their own flags, so activating the root later restores the original's
    // pattern of active and inactive objects.
    copy.active = false;
    for (const CopiedComponent& component : copied) copier.CopyFields(*component.original, *component.copy);
    copier.Finish();
    copy.Attach(newParent, newParent != nullptr ? newParent->scene : Scenes::Active().Get());
    // A copy that is already dead after attaching gets no OnFilled calls, and the parent isn't
    // notified.
    if (copy.IsDead()) return copy;
    for (const CopiedComponent& component : copied) {
        Guard(component.copy, [&] { component.copy->OnFilled(); });
    }
    if (newParent != nullptr) newParent->NoticeChildrenChanged();
    return copy;
}

SceneObject& SceneObject::Spawn(SceneObject* newParent) const {
    SceneObject& copy = Copy(newParent);
    copy.SetActive(active);
    return copy;
}

// All objects and components first, so that any field may refer to any of them.
SceneObject& SceneObject::CopyTree(Copier& copier, std::vector<CopiedComponent>& copied) const {
    auto& copy = *new SceneObject;
    copier.Note(*this, copy);
    copy.SetName(Name());
    copy.tag = tag;
    copy.layer = layer;
    copy.active = active;
    copy.localPosition = localPosition;
    copy.localRotation = localRotation;
    copy.localScale = localScale;
    copy.worldIsOld = true;

    copy.components.reserve(components.size());
    for (const Component* component : components) {
        auto* copiedComponent = static_cast<Component*>(component->GetType().Make());
        // The skipped component is missing from `copied` too, so Copy neither fills it nor calls
        // its OnFilled.
        if (copiedComponent == nullptr) continue;  // its class can't be instantiated by type
        copiedComponent->object = &copy;
        copiedComponent->objectPin = Pin(&copy);
        copy.components.push_back(copiedComponent);
        copier.Note(*component, *copiedComponent);
        copied.push_back({component, copiedComponent});
    }

    copy.children.reserve(children.size());
    for (const SceneObject* child : children) {
        SceneObject& copiedChild = child->CopyTree(copier, copied);
        // Descendants are linked directly; the root alone goes through Attach, in Copy.
        copiedChild.parent = &copy;
        copy.children.push_back(&copiedChild);
    }
    return copy;
}

}  // namespace Engine
