/*
 * Runs the updates of one kind of component and manages the life of its per-entity data. MakeFor
 * copies a record's object, subscribes the copy to the controller and calls OnInit; Destroy calls
 * OnDestroy and unsubscribes it. In between, Update walks the frame and second lists, which
 * Subscribe fills according to the Updates() flags. When the entity is shown, OnViewEnable adds
 * the scene components that the kind requires.
 */
#include "entities/components/ComponentController.h"

#include "engine/log/Log.h"
#include "engine/types/Copier.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

namespace {

void Remove(std::vector<ComponentData*>& list, const ComponentData& data) {
    const auto found = std::ranges::find(list, &data);
    if (found != list.end()) list.erase(found);
}

/// Iterates backwards, because an element may remove itself. An exception in one update doesn't stop the others.
template<class F>
void UpdateAll(const std::vector<ComponentData*>& list, F&& update) {
    for (size_t i = list.size(); i-- > 0;) {
        // The index is checked again because one update may remove several elements. If the update
        // at index 4 leaves two elements, indexes 3 and 2 are skipped and the walk goes on at 1.
        if (i < list.size()) Guard(list[i]->View().Get(), [&] { update(*list[i]); });
    }
}

}  // namespace

void ComponentController::Describe(TypeBuilder<ComponentController>& type) {
    type.Name("Tolvar.SDK.ComponentController");
}

ComponentSettings& ComponentController::DefaultSettings() {
    if (!defaultSettings) {
        // Made on first use from the type that the subclass names, so the typed Settings() cast in
        // `ComponentDataOf` also holds for defaults.
        defaultSettings = Shared(static_cast<ComponentSettings*>(GetSettingsType().MakeCounted().Get()));
    }
    return *defaultSettings;
}

void ComponentController::Update(double seconds) {
    UpdateAll(listUpdateFrame, [](ComponentData& data) { data.UpdateFrame(); });
    timer += seconds;
    if (timer >= 1) {
        UpdateAll(listUpdateSecond, [this](ComponentData& data) { data.UpdateSecond(timer); });
        timer -= 1;
    }
    OnUpdate();
}

void ComponentController::ForceUpdate(double seconds) {
    // Overwrites the time accumulated so far. With `seconds` at 0, UpdateSecond receives exactly 1
    // and the timer returns to 0.
    timer = 1;
    Update(seconds);
}

void ComponentController::Subscribe(ComponentData& data) {
    data.isSubscribed = true;
    // The lists hold plain pointers, which don't keep the data alive, so an object must be
    // unsubscribed before it is freed.
    objects.push_back(&data);
    if ((Updates() & PerFrame) != 0) listUpdateFrame.push_back(&data);
    if ((Updates() & PerSecond) != 0) listUpdateSecond.push_back(&data);
}

void ComponentController::Unsubscribe(ComponentData& data) {
    // Destroy and the destructor both come here, so the flag turns the second call into a no-op,
    // as it does for an object that was never subscribed.
    if (!std::exchange(data.isSubscribed, false)) return;
    Remove(objects, data);
    Remove(listUpdateFrame, data);
    Remove(listUpdateSecond, data);
}

void ComponentSettings::Describe(TypeBuilder<ComponentSettings>& type) { type.Name("Tolvar.SDK.ComponentSettings"); }

void ComponentData::Describe(TypeBuilder<ComponentData>& type) { type.Name("Tolvar.SDK.ComponentData"); }

Shared<ComponentData> ComponentData::MakeFor(EntityBase& owningEntity) {
    Shared<ComponentData> made = CopyOf(Shared(this));
    made->owner = owner;
    made->settings = settings;
    made->data = data;
    // The entity and the links above must be set before OnInit, because overrides use Entity() and
    // Settings().
    made->entity = &owningEntity;
    owner->Subscribe(*made);
    Guard(nullptr, [&] { made->OnInit(); });
    return made;
}

void ComponentData::Destroy() {
    // Runs while the object is still subscribed, so an override still finds it in Objects().
    Guard(nullptr, [this] { OnDestroy(); });
    if (owner) owner->Unsubscribe(*this);
}

// Unsubscribes in case an exception prevented the entity from being created or destroyed normally.
ComponentData::~ComponentData() {
    if (owner) owner->Unsubscribe(*this);
}

namespace {

/// Skips `childNode`, which holds the views of child entities.
bool Has(const SceneObject& object, const Type& part, const SceneObject* childNode) {
    for (const Component* component : object.Components()) {
        if (component->GetType().Is(part)) return true;
    }
    return std::ranges::any_of(object.Children(), [&](const SceneObject* child) {
        return child != childNode && Has(*child, part, childNode);
    });
}

}  // namespace

void ComponentData::OnViewEnable(SceneObject& shown) {
    view = &shown;
    const auto entityView = shown.Find<EntityView>();
    // A component that belongs to a child entity must not satisfy this entity's requirement, so
    // the search leaves that branch out.
    const SceneObject* childNode = entityView && entityView->GotChildNode() ? &entityView->ChildNode() : nullptr;
    for (const Type* part : owner->GetRequiredComponents()) {
        if (!Has(shown, *part, childNode)) shown.Add(*part);
    }
}

}  // namespace Tolvar::SDK
