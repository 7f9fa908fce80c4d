#pragma once

#include "core/config/DataManager.h"
#include "core/data/StringHashed.h"
#include "world/map/IMapObject.h"
#include "world/map/Node.h"

namespace Tolvar::SDK {

/// Base class for the data-defined rules that decide on which map nodes an entity may be placed.
class NodeCheckerBase : public Counted, public INodeChecker {
public:
    static void Describe(TypeBuilder<NodeCheckerBase>& type);
};

/// Allows placement only on nodes occupied by entities of the listed categories.
class NodeCheckerCategory final : public NodeCheckerBase {
public:
    static void Describe(TypeBuilder<NodeCheckerCategory>& type);
    bool IsAvailable(const IMapObject& object, const Node& node) const override;

private:
    std::vector<StringHashed> allowedCategories;
    bool allowNoObject = false;  // Also accepts unoccupied nodes.
};

/// Allows placement only on nodes that no other object occupies.
class NodeCheckerFree final : public NodeCheckerBase {
public:
    static void Describe(TypeBuilder<NodeCheckerFree>& type);
    bool IsAvailable(const IMapObject& object, const Node& node) const override;
};

/// Forbids placement inside another object's safety zone.
class NodeCheckerSafety final : public NodeCheckerBase {
public:
    static void Describe(TypeBuilder<NodeCheckerSafety>& type);
    bool IsAvailable(const IMapObject& object, const Node& node) const override;
};

/// Allows placement only on the listed kinds of ground.
class NodeCheckerTag final : public NodeCheckerBase {
public:
    static void Describe(TypeBuilder<NodeCheckerTag>& type);
    bool IsAvailable(const IMapObject& object, const Node& node) const override;

private:
    std::vector<Node::Tag> tags;  // An empty list allows all kinds.
};

/// The list of all placement rules. A rule's index is its bit in `ComponentMapObjectSettings::NodeCheckerMask`.
class NodeCheckers final : public Settings<NodeCheckers> {
public:
    static void Describe(TypeBuilder<NodeCheckers>& type);

    static const std::vector<Shared<NodeCheckerBase>>& All() { return Instance().all; }

private:
    std::vector<Shared<NodeCheckerBase>> all;
};

}  // namespace Tolvar::SDK
