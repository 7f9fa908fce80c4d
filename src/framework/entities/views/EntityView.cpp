/*
 * Creates the node for child views when it is first asked for, and tells the entity when its view
 * is destroyed from outside.
 */
#include "entities/views/EntityView.h"

#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "presentation/sorting/SortingGroupSorter.h"

namespace Tolvar::SDK {

void EntityView::Describe(TypeBuilder<EntityView>& type) { type.Name("Tolvar.SDK.EntityView").Base<Component>(); }

SceneObject& EntityView::ChildNode() {
    if (!childNode) {
        SceneObject& root = GetObject();
        // Read before Create adds a child to root: in an empty root, front() would otherwise
        // return the new node itself.
        SceneObject* const body = root.Children().empty() ? nullptr : root.Children().front();
        childNode = &SceneObject::Create("childs", &root);
        childNode->Add<SortingGroupSorter>();
        if (body != nullptr) childNode->SetParent(body);
    }
    return *childNode;
}

void EntityView::OnDestroy() {
    if (!entity || entity->ViewObject() != this) return;
    Log::Warning("View object for {} was destroyed manually. May cause issues.", entity->ToString());
    entity->ViewObjectDestroy();
}

}  // namespace Tolvar::SDK
