#pragma once

#include "core/data/StringHashed.h"
#include "engine/graphs/GraphNode.h"
#include "engine/graphs/GraphParameter.h"
#include "engine/graphs/GraphTask.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

/// A graph node that finds the current player's entities of a record. Its value outputs are "First" and "All".
class EntityGetNode final : public ValueNode {
public:
    static void Describe(TypeBuilder<EntityGetNode>& type);

    std::string Title() const override;
    Ref<EntityBase> GetFirst() const;
    std::vector<Ref<EntityBase>> GetAll() const;

private:
    Value AllAsValue() const { return ToGraphValue(GetAll()); }

    Ref<EntityData> record;
};

/// A graph node whose value output "View" is the view of an entity. Reading it creates the view if there is none yet.
class EntityGetViewNode final : public ValueNode {
public:
    static void Describe(TypeBuilder<EntityGetViewNode>& type);

private:
    Ref<EntityView> View() const;

    GraphParameter<Ref<EntityBase>> entity;
};

/// An action that finds the current player's entities by record or by category. It fails if there are none.
class EntityGet final : public ActionTask {
public:
    static void Describe(TypeBuilder<EntityGet>& type);

    std::string Info() const override;

private:
    void OnExecute() override;

    bool getByID = true;
    GraphParameter<std::vector<Ref<EntityData>>> records;
    GraphParameter<std::vector<StringHashed>> categories;
    // These receive the results.
    GraphParameter<Ref<EntityBase>> first, random;
    GraphParameter<std::vector<Ref<EntityBase>>> all;
};

/// Like EntityGetViewNode, as an action that fails if there is no view.
class EntityGetView final : public ActionTask {
public:
    static void Describe(TypeBuilder<EntityGetView>& type);

    std::string Info() const override;

private:
    void OnExecute() override;

    GraphParameter<Ref<EntityBase>> entity;
    GraphParameter<Ref<EntityView>> view;  // receives the result
};

}  // namespace Tolvar::SDK
