/*
 * Finds contacts by polling: each run rebuilds the list of overlapping shapes and compares it with
 * the list kept from the run before. Shapes that dropped out are reported as left, then the
 * present ones as touching, and disabling the component reports whatever was still touched.
 */
#include "engine/physics/Contacts.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/physics/Physics.h"

namespace Engine {

void Contacts::Describe(TypeBuilder<Contacts>& type) { type.Name("Contacts").Base<Component>(); }

void Contacts::RunAll() {
    const auto& living = Type::Of<Contacts>().Living();
    if (living.empty()) return;
    // Handlers may add and destroy others.
    const std::vector<Ref<Component>> all(living.begin(), living.end());
    for (const Ref<Component>& contacts : all) {
        if (contacts && contacts->IsActiveAndEnabled()) {
            Guard(contacts.Get(), [&] { static_cast<Contacts&>(*contacts).Run(); });
        }
    }
}

void Contacts::OnDisable() {
    for (const Ref<Shape>& shape : std::exchange(touched, {})) Leave(shape);
}

// Each call is isolated, so that a handler that throws doesn't keep the others from being notified.
void Contacts::Leave(Ref<Shape> shape) {
    Guard(this, [&] { OnLeave.Raise(shape); });
}

void Contacts::Run() {
    std::vector<Ref<Shape>> now;
    for (const Ref<Shape>& own : GetObject().FindAll<Shape>()) {
        if (!own->IsEnabled()) continue;
        for (Shape* other : Physics::Touching(own->WorldBounds())) {
            if (&other->GetObject() == &GetObject() || !(own->IsTrigger() || other->IsTrigger())) continue;
            // Another shape may overlap several of this object's shapes, but it is listed and
            // reported once.
            if (std::ranges::find(now, other) == now.end()) now.emplace_back(other);
        }
    }
    // The new list is stored before handlers run, so if one disables this component, OnDisable
    // reports the current contacts.
    const std::vector<Ref<Shape>> before = std::exchange(touched, now);
    for (const Ref<Shape>& shape : before) {
        if (std::ranges::find(now, shape) == now.end()) Leave(shape);
    }
    for (const Ref<Shape>& shape : now) {
        // An earlier handler may have destroyed this shape or disabled the component.
        if (shape && IsActiveAndEnabled()) OnTouch.Raise(*shape);
    }
}

}  // namespace Engine
