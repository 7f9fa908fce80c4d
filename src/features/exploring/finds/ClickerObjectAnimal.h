#pragma once

#include <string>

#include "gathering/clickers/ClickerObject.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class Unit;

/// A clicker that wanders about. A tap plays an animation, after which it gives its own drop and vanishes.
class ClickerObjectAnimal final : public ClickerObject {
public:
    static void Describe(TypeBuilder<ClickerObjectAnimal>& type);

private:
    void SetUp() override;
    void OnInit() override;
    void OnCollected() override;
    Routine<> DropAndVanish();
    void CollectDrop();

    std::string animationName = "Click";
    Ref<Unit> animal;  // Defaults to the first unit on or below this object.
    ItemLight drop;

    Ref<StateAnimator> animator;
};

}  // namespace Tolvar::SDK
