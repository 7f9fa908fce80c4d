#pragma once

#include "core/config/DataManager.h"
#include "core/data/StringHashed.h"
#include "world/map/IMapObject.h"
#include "world/map/Node.h"

namespace Tolvar::SDK {

/// A rule about the ground on which entities may stand, as designers write it.
class NodeCheckerBase : public Counted, public INodeChecker {
public:
    static void Describe(TypeBuilder<NodeCheckerBase>& type);
};

/// On, or beside, entities of some categories.
class NodeCheckerCategory final : public NodeCheckerBase {
public:
    static void Describe(TypeBuilder<NodeCheckerCategory>& type);
    bool IsAvailable(const IMapObject& object, const Node& node) const override;

private:
    std::vector<StringHashed> allowedCategories;
    bool allowNoObject = false;  // free ground will do, too
};

/// Where nobody else stands.
class NodeCheckerFree final : public NodeCheckerBase {
public:
    static void Describe(TypeBuilder<NodeCheckerFree>& type);
    bool IsAvailable(const IMapObject& object, const Node& node) const override;
};

/// Not close to those who want to be left alone.
class NodeCheckerSafety final : public NodeCheckerBase {
public:
    static void Describe(TypeBuilder<NodeCheckerSafety>& type);
    bool IsAvailable(const IMapObject& object, const Node& node) const override;
};

/// On some kinds of ground.
class NodeCheckerTag final : public NodeCheckerBase {
public:
    static void Describe(TypeBuilder<NodeCheckerTag>& type);
    bool IsAvailable(const IMapObject& object, const Node& node) const override;

private:
    std::vector<Node::Tag> tags;  // none: on all
};

/// All rules, in the order in which the masks of entity categories count them.
class NodeCheckers final : public Settings<NodeCheckers> {
public:
    static void Describe(TypeBuilder<NodeCheckers>& type);

    static const std::vector<Shared<NodeCheckerBase>>& All() { return Instance().all; }

private:
    std::vector<Shared<NodeCheckerBase>> all;
};

}  // namespace Tolvar::SDK
