#include "entities/windows/EntityGUIManager.h"

#include "entities/map/ComponentMapObject.h"
#include "entities/windows/EntityWindowBase.h"

namespace Tolvar::SDK {

namespace {

template<class Link>
const Type* FindWindow(const std::vector<Link>& links, const EntityBase& entity) {
    const auto found = std::ranges::find_if(links, [&](const Link& link) { return link.IsMatched(entity); });
    return found != links.end() ? found->Window : nullptr;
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
    if (!instance) instance = this;
}

void EntityGUIManager::OnEnable() {
    ComponentMapObjectData::OnSelectSecondGlobal.Add<&EntityGUIManager::OpenTapped>(this);
}

void EntityGUIManager::OnDisable() {
    ComponentMapObjectData::OnSelectSecondGlobal.Remove<&EntityGUIManager::OpenTapped>(this);
}

void EntityGUIManager::OpenTapped(ComponentMapObjectData& tapped, bool isCurrentPlayer) {
    if (isCurrentPlayer) OpenEntityInterface(*tapped.Entity());
}

const Type* EntityGUIManager::GetEntityLinkedInterface(const EntityBase& entity) {
    if (!instance) return nullptr;
    const Type* window = FindWindow(instance->behaviourLinks, entity);
    if (window == nullptr) window = FindWindow(instance->entityLinks, entity);
    if (window == nullptr) window = FindWindow(instance->categoryLinks, entity);
    return window;
}

bool EntityGUIManager::OpenEntityInterface(EntityBase& entity) {
    const Type* const type = GetEntityLinkedInterface(entity);
    const Ref<WindowBase> window = type != nullptr ? GUIManager::GetWindow(*type) : nullptr;
    if (auto* ofEntities = Type::Cast<EntityWindowBase>(window.Get())) return ofEntities->Open(Ref(&entity));
    return window && window->Open();
}

}  // namespace Tolvar::SDK
