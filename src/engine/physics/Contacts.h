#pragma once

#include "engine/events/Event.h"
#include "engine/physics/Shape.h"

namespace Engine {

/// Reports when its object's shapes overlap others. One of the two must be a trigger; only their axis-aligned bounds
/// are compared.
class Contacts final : public Component {
public:
    static void Describe(TypeBuilder<Contacts>& type);

    /// Raised in every fixed step while the contact lasts.
    Event<Shape&> OnTouch;
    /// Raised when a contact ends, including when either shape is disabled or destroyed.
    Event<Ref<Shape>> OnLeave;

    /// Updates all contacts. It runs before the routines of each fixed step.
    static void RunAll();

    void OnDisable() override;

private:
    void Run();
    void Leave(Ref<Shape> shape);

    std::vector<Ref<Shape>> touched;
};

}  // namespace Engine
