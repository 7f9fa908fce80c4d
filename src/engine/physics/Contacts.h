#pragma once

#include "engine/events/Event.h"
#include "engine/physics/Shape.h"

namespace Engine {

/// Tells when the shapes of its object touch others. One of the two must be a trigger; upright boxes around both
/// decide.
class Contacts final : public Component {
public:
    static void Describe(TypeBuilder<Contacts>& type);

    /// In each fixed step as long as it lasts.
    Event<Shape&> OnTouch;
    /// Once it is over, also because one of the two went off or died.
    Event<Ref<Shape>> OnLeave;

    /// Before the routines of each fixed step.
    static void RunAll();

    void OnDisable() override;

private:
    void Run();
    void Leave(Ref<Shape> shape);

    std::vector<Ref<Shape>> touched;
};

}  // namespace Engine
