/*
 * Decides whether a single map node can take an object, with one rule per class: by what stands on
 * the node, by whether it is free, by who owns the safety zones there, or by its tag. The rules
 * keep no state between calls and work from the settings registered in their Describe methods.
 */
#include "entities/map/NodeCheckers.h"

#include <algorithm>

#include "entities/base/EntityBase.h"
#include "entities/map/ComponentMapObject.h"
#include "world/map/SafetyZones.h"

namespace Tolvar::SDK {

void NodeCheckerBase::Describe(TypeBuilder<NodeCheckerBase>& type) { type.Name("Tolvar.SDK.Entities.NodeCheckerBase"); }

void NodeCheckerCategory::Describe(TypeBuilder<NodeCheckerCategory>& type) {
    type.Name("Tolvar.SDK.Entities.NodeCheckerCategory")
        .Base<NodeCheckerBase>()
        .Field("allowedCategories", &NodeCheckerCategory::allowedCategories)
        .Field("allowNoObject", &NodeCheckerCategory::allowNoObject);
}

bool NodeCheckerCategory::IsAvailable(const IMapObject&, const Node& node) const {
    const auto* below = dynamic_cast<const MapObject*>(node.GetObject());
    // An occupant that is not a MapObject, or whose entity has been destroyed, is treated like an
    // empty node.
    if (below == nullptr || !below->Data()) return allowNoObject;
    const int32_t category = below->Data()->Entity()->EntityData().Category();
    return std::ranges::find(allowedCategories, category, &StringHashed::Hash) != allowedCategories.end();
}

void NodeCheckerFree::Describe(TypeBuilder<NodeCheckerFree>& type) {
    type.Name("Tolvar.SDK.Entities.NodeCheckerFree").Base<NodeCheckerBase>();
}

bool NodeCheckerFree::IsAvailable(const IMapObject& object, const Node& node) const { return node.IsFree(&object); }

void NodeCheckerSafety::Describe(TypeBuilder<NodeCheckerSafety>& type) {
    type.Name("Tolvar.SDK.Entities.NodeCheckerSafety").Base<NodeCheckerBase>();
}

bool NodeCheckerSafety::IsAvailable(const IMapObject& object, const Node& node) const {
    const std::vector<IMapObject*> owners = SafetyZones::GetSafetyObjects(node);
    // An object's own zone does not bar it: with owners A and B, both of them pass and a third
    // object is refused.
    return owners.empty() || std::ranges::find(owners, &object) != owners.end();
}

void NodeCheckerTag::Describe(TypeBuilder<NodeCheckerTag>& type) {
    type.Name("Tolvar.SDK.Entities.NodeCheckerTag").Base<NodeCheckerBase>().Field("tags", &NodeCheckerTag::tags);
}

bool NodeCheckerTag::IsAvailable(const IMapObject&, const Node& node) const {
    // Compares the node's whole tag value with each entry, so a partial overlap is no match.
    return tags.empty() || std::ranges::find(tags, node.Tags()) != tags.end();
}

void NodeCheckers::Describe(TypeBuilder<NodeCheckers>& type) {
    type.Name("Tolvar.SDK.Entities.NodeCheckers").Base<Asset>().Field("all", &NodeCheckers::all);
}

}  // namespace Tolvar::SDK
