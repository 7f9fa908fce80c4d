/*
 * Finds the window linked to an entity and opens it when the current player taps that entity. Taps
 * arrive through a global event while the component is enabled. The lookup and the opening are
 * static and read the links of the one stored instance, so other code can call them without
 * holding the manager.
 */
#include "entities/windows/EntityGUIManager.h"

#include "entities/map/ComponentMapObject.h"
#include "entities/windows/EntityWindowBase.h"

namespace Tolvar::SDK {

namespace {

/// Returns whether a link matches, and sets `window` to that of the first one. A link may have no window.
template<class Link>
bool FindWindow(const std::vector<Link>& links, const EntityBase& entity, const Type*& window) {
    // The order within a list matters: put a narrow link ahead of a wider one that matches the
    // same entity.
    const auto found = std::ranges::find_if(links, [&](const Link& link) { return link.IsMatched(entity); });
    if (found == links.end()) return false;
    window = found->Window;
    return true;
}

}  // namespace

constinit Ref<EntityGUIManager> EntityGUIManager::instance;

void EntityGUIManager::BehaviourLink::Describe(TypeBuilder<BehaviourLink>& type) {
    type.Field("window", &BehaviourLink::Window).Field("behaviour", &BehaviourLink::Behaviour);
}

void EntityGUIManager::EntityLink::Describe(TypeBuilder<EntityLink>& type) {
    type.Field("window", &EntityLink::Window).Field("entity", &EntityLink::Entity);
}

void EntityGUIManager::CategoryLink::Describe(TypeBuilder<CategoryLink>& type) {
    type.Field("window", &CategoryLink::Window).Field("category", &CategoryLink::Category);
}

void EntityGUIManager::Describe(TypeBuilder<EntityGUIManager>& type) {
    type.Name("Tolvar.SDK.EntityGUIManager")
        .Base<Component>()
        .Field("behaviourLinks", &EntityGUIManager::behaviourLinks)
        .Field("entityLinks", &EntityGUIManager::entityLinks)
        .Field("categoryLinks", &EntityGUIManager::categoryLinks);
}

void EntityGUIManager::OnCreate() {
    // A later manager leaves a living instance in place, and its own links are then not consulted.
    if (!instance) instance = this;
}

void EntityGUIManager::OnEnable() {
    ComponentMapObjectData::OnSelectSecondGlobal.Add<&EntityGUIManager::OpenTapped>(this);
}

void EntityGUIManager::OnDisable() {
    // Pairs with OnEnable, so a disabled manager no longer reacts to taps.
    ComponentMapObjectData::OnSelectSecondGlobal.Remove<&EntityGUIManager::OpenTapped>(this);
}

void EntityGUIManager::OpenTapped(ComponentMapObjectData& tapped, bool isCurrentPlayer) {
    if (isCurrentPlayer) OpenEntityInterface(*tapped.Entity());
}

const Type* EntityGUIManager::GetEntityLinkedInterface(const EntityBase& entity) {
    if (!instance) return nullptr;
    const Type* window = nullptr;
    // The search stops at the first match, even if that link has no window. An entity link without
    // a window thus yields null although a category link would offer one.
    const bool isLinked = FindWindow(instance->behaviourLinks, entity, window) ||
                          FindWindow(instance->entityLinks, entity, window) ||
                          FindWindow(instance->categoryLinks, entity, window);
    return isLinked ? window : nullptr;
}

bool EntityGUIManager::OpenEntityInterface(EntityBase& entity) {
    const Type* const type = GetEntityLinkedInterface(entity);
    const Ref<WindowBase> window = type != nullptr ? GUIManager::GetWindow(*type) : nullptr;
    // Windows made for entities receive the entity; any other window is opened without it.
    if (auto* ofEntities = Type::Cast<EntityWindowBase>(window.Get())) return ofEntities->Open(Ref(&entity));
    return window && window->Open();
}

}  // namespace Tolvar::SDK
