/*
 * Gives visual graphs access to the current player's entities and their views. The value nodes
 * compute their result whenever an output is read, while the action tasks run once, write to their
 * bound parameters and end with success or failure. Both kinds of view access share ViewOf, and
 * both kinds of search ask PlayerEntities.
 */
#include "entities/registry/EntityNodes.h"

#include <algorithm>

#include "core/extensions/ExList.h"
#include "entities/registry/PlayerEntities.h"

namespace Tolvar::SDK {

namespace {

std::string RecordName(const Ref<EntityData>& record) { return record ? record->Name() : "null"; }

Ref<EntityView> ViewOf(const Ref<EntityBase>& entity) { return entity ? entity->ViewObjectCreate() : nullptr; }

}  // namespace

void EntityGetNode::Describe(TypeBuilder<EntityGetNode>& type) {
    type.Base<GraphNode>()
        .Field("id", &EntityGetNode::record)
        .Property("First", &EntityGetNode::GetFirst)
        .Property("All", &EntityGetNode::AllAsValue);
}

std::string EntityGetNode::Title() const { return "Get: " + RecordName(record); }

Ref<EntityBase> EntityGetNode::GetFirst() const { return ExList::First(GetAll()); }

std::vector<Ref<EntityBase>> EntityGetNode::GetAll() const {
    if (!record || !PlayerEntities::Current()) return {};
    // The registry returns a reference to its live list. Returning by value copies it, so a graph
    // can go through the result while entities are added or removed.
    return PlayerEntities::Current()->GetEntities(*record);
}

void EntityGetViewNode::Describe(TypeBuilder<EntityGetViewNode>& type) {
    type.Base<GraphNode>().Field("Entity", &EntityGetViewNode::entity).Property("View", &EntityGetViewNode::View);
}

Ref<EntityView> EntityGetViewNode::View() const { return ViewOf(entity.Get()); }

void EntityGet::Describe(TypeBuilder<EntityGet>& type) {
    type.Base<ActionTask>()
        .Field("GetByID", &EntityGet::getByID)
        .Field("DataID", &EntityGet::records)
        .Field("Category", &EntityGet::categories)
        .Field("GetFirst", &EntityGet::first)
        .Field("GetRandom", &EntityGet::random)
        .Field("GetAll", &EntityGet::all);
}

std::string EntityGet::Info() const {
    std::string names;
    // Puts a comma before each name but the first, as in "Get Barn, Mill".
    const auto append = [&names](const std::string& name) { names += (names.empty() ? "" : ", ") + name; };
    if (getByID) {
        for (const Ref<EntityData>& record : records.Get()) append(RecordName(record));
    } else {
        for (const StringHashed& category : categories.Get())
            append(EntityDatabase::Instance()->GetCategoryName(category.Hash()));
    }
    return "Get " + (names.empty() ? "[EMPTY]" : names);
}

void EntityGet::OnExecute() {
    // Both parameters are read once and captured by value, so the search doesn't evaluate them
    // again for each entity. getByID picks which of the two lists counts; the other is ignored,
    // and an empty list matches nothing.
    const auto isWanted = [byID = getByID, kinds = records.Get(),
                           folders = categories.Get()](const EntityBase& entity) {
        const EntityData& kind = entity.EntityData();
        // Records are compared by address, categories by hash.
        return byID ? std::ranges::find(kinds, &kind, &Ref<EntityData>::Get) != kinds.end()
                    : std::ranges::find(folders, kind.Category(), &StringHashed::Hash) != folders.end();
    };
    const std::vector<Ref<EntityBase>> found = PlayerEntities::Current()->FindAll(isWanted);
    // The outputs are written before the action ends, and also when nothing was found, so a bound
    // list doesn't keep the result of an earlier run.
    if (first.IsBound()) first.Set(ExList::First(found));
    if (random.IsBound()) random.Set(ExList::GetRandom(found));
    if (all.IsBound()) all.Set(found);
    EndAction(!found.empty());
}

void EntityGetView::Describe(TypeBuilder<EntityGetView>& type) {
    type.Base<ActionTask>().Field("Entity", &EntityGetView::entity).Field("View", &EntityGetView::view);
}

std::string EntityGetView::Info() const { return "Get " + (entity.IsBound() ? entity.Source() : "null") + "'s View"; }

void EntityGetView::OnExecute() {
    const Ref<EntityView> found = ViewOf(entity.Get());
    // A null view is stored too, which clears an earlier result before the action fails.
    view.Set(found);
    EndAction(static_cast<bool>(found));
}

}  // namespace Tolvar::SDK
