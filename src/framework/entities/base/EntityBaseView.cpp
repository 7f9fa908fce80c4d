/*
 * Shows and hides entities and keeps their position while they have no view. ViewObjectCreate
 * builds the scene object in ViewObjectCreateBase and completes it in ViewObjectFinish; between
 * the two, children can be attached. While a view exists, its transform is the one that counts. On
 * hiding, the transform is copied back into the entity, so the next view appears in the same
 * place.
 */
#include <ranges>

#include "core/extensions/FlagScope.h"
#include "engine/assets/Template.h"
#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"

namespace Tolvar::SDK {

// Creating and destroying the view ------------------------------------------------------------------------------------

Ref<EntityView> EntityBase::ViewObjectCreate() {
    // Leaving early keeps ViewObjectFinish from running a second time on a view that is already
    // shown.
    if (view) return view;
    ViewObjectCreateBase();
    return ViewObjectFinish();
}

Ref<EntityView> EntityBase::ViewObjectCreateBase() {
    // The listeners are asked only if a view could be created at all. The result is the existing
    // view, or null after a veto.
    if (view || isDestroyed || !OnVisibilityConfirm.FirstNo(*this) || !OnThisVisibilityConfirm.FirstNo(*this))
        return view;
    const FlagScope initializing(isInitializing);
    const SDK::EntityData& shown = EntityData();
    const Ref<SceneObject> object = ViewObjectInstantiate(shown);
    if (!object) return nullptr;
    object->SetName(shown.Name());
    view = &object->FindOrAdd<EntityView>();
    view->entity = this;
    view->parts = object->FindAllBelow<IEntityView>(Search::All);
    // Early parts are initialised in reverse search order and before the object is activated,
    // whereas ViewObjectFinish goes through the ordinary parts in search order.
    for (const Ref<IEarlyEntityView>& part :
         object->FindAllBelow<IEarlyEntityView>(Search::All) | std::views::reverse) {
        part->InitEarly(*this, shown);
    }
    object->SetActive(true);
    ViewObjectUpdateParent();
    return view;
}

Ref<EntityView> EntityBase::ViewObjectFinish() {
    if (!view) return nullptr;
    const FlagScope initializing(isInitializing);
    for (const Shared<ComponentData>& item : componentData) item->OnViewEnable(view->GetObject());
    // The list is moved out first, so each part is initialised once. An earlier Init may have
    // destroyed a later part, hence the null check.
    for (const Ref<IEntityView>& part : std::exchange(view->parts, {})) {
        if (part) part->Init(*this, EntityData());
    }
    OnViewEnable();
    // Re-entering the current state lets the new view catch up with it. The hooks may also remove
    // the view, so it is checked again afterwards.
    StateChange(state);
    if (!view) return nullptr;
    OnThisEntityVisibility.Raise(*view, true);
    gameObjectChanged.Raise();
    if (view) OnEntityVisibility.Raise(*view, true);
    return view;
}

Ref<SceneObject> EntityBase::ViewObjectInstantiate(const SDK::EntityData& shown) {
    if (!shown.ViewTemplate()) return nullptr;
    SceneObject& object = shown.ViewTemplate()->Build(&controller->GetObject());
    object.SetLocalPosition(viewObjectPosition);
    object.SetLocalRotation(Quaternion::Euler(viewObjectRotation));
    return &object;
}

void EntityBase::ViewObjectDestroy() {
    if (!view) return;
    const Ref<EntityView> removed = view;
    // The guard lets the view be removed even if a listener throws.
    Guard(&removed->GetObject(), [&] { NoteViewHidden(*removed); });
    ViewObjectDestructor();
    if (removed && !removed->GetObject().IsMarkedForDestruction()) removed->entity = nullptr;  // It went to a pool.
    view = nullptr;
    gameObjectChanged.Raise();
}

// Remembers the view's transform for the next view.
void EntityBase::NoteViewHidden(EntityView& hidden) {
    // The transform is read before the listeners and hooks run, so nothing they do to the view
    // changes what is remembered.
    viewObjectPosition = hidden.GetObject().LocalPosition();
    viewObjectRotation = hidden.GetObject().LocalRotation().ToEuler();
    OnThisEntityVisibility.Raise(hidden, false);
    OnEntityVisibility.Raise(hidden, false);
    for (const Shared<ComponentData>& item : componentData) item->OnViewDisable();
    OnViewDisable();
}

void EntityBase::ViewObjectDestructor() { view->GetObject().Destroy(); }

// Position and parent -------------------------------------------------------------------------------------------------

void EntityBase::SetParent(const Ref<EntityBase>& newParent) {
    parent = newParent;
    ViewObjectUpdateParent();
}

void EntityBase::ViewObjectUpdateParent() {
    if (!view) return;
    SceneObject* target = &controller->GetObject();
    // This must be read before the parent's view is created below, since only a parent that was
    // hidden still needs finishing.
    const bool parentWasHidden = parent && !parent->view;
    if (parent) {
        // The call works its way up through hidden ancestors. If A sits in B and B in C, showing A
        // builds the bases of B and C, attaches B to C and finishes C, then attaches A to B and
        // finishes B; A is finished last. If the parent gets no view, the child stays under the
        // registry's object.
        if (const Ref<EntityView> carrier = parent->ViewObjectCreateBase()) target = &carrier->ChildNode();
    }
    // Keeping the local place means that the stored position is now read relative to the new
    // parent.
    if (view->GetObject().Parent() != target) view->GetObject().SetParent(target, SceneObject::Keep::LocalPlace);
    if (parentWasHidden) parent->ViewObjectFinish();
}

Vec3 EntityBase::ViewObjectPosition() const { return view ? view->GetObject().LocalPosition() : viewObjectPosition; }

void EntityBase::SetViewObjectPosition(Vec3 position) {
    viewObjectPosition = position;
    if (view) view->GetObject().SetLocalPosition(position);
}

Vec3 EntityBase::ViewObjectWorldPosition() const {
    return view ? view->GetObject().Position() : controller->GetObject().ToWorld().Point(viewObjectPosition);
}

void EntityBase::SetViewObjectWorldPosition(Vec3 position) {
    if (view) view->GetObject().SetPosition(position);
    // The view is moved first, so the local position read back here already accounts for its
    // actual parent.
    viewObjectPosition = view ? view->GetObject().LocalPosition() : controller->GetObject().ToLocal().Point(position);
}

Vec3 EntityBase::ViewObjectRotation() const {
    // A shown entity's angles are derived from its quaternion, so they may differ from those that
    // were set while describing the same orientation, as 370 and 10 degrees do.
    return view ? view->GetObject().LocalRotation().ToEuler() : viewObjectRotation;
}

void EntityBase::SetViewObjectRotation(Vec3 degrees) {
    viewObjectRotation = degrees;
    if (view) view->GetObject().SetLocalRotation(Quaternion::Euler(degrees));
}

Vec3 EntityBase::Size() const {
    // Without a view, or without a part that defines a size, the result is an empty Vec3.
    const Ref<ISizeDefine> part = view ? view->Find<ISizeDefine>() : nullptr;
    return part ? part->Size() : Vec3();
}

std::optional<Vec3> EntityBase::Entrance() const {
    const Ref<ComponentMapObjectData> map = GetData<ComponentMapObjectData>();
    return map && map->GotEntrance() ? std::optional(map->EntrancePosition()) : std::nullopt;
}

}  // namespace Tolvar::SDK
