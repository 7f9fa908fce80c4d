#pragma once

#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"
#include "world/bubbles/Bubbles.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

class EntityProducer;

/// Animates a producer while it works, and shows a sleep bubble while it is idle.
class ProducerViewController : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<ProducerViewController>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnStart() override { CheckState(); }

protected:
    virtual void CheckState();

private:
    void CheckOwner(EntityBase& changed);

    std::vector<Ref<StateAnimator>> animators;  // Each has a bool parameter "on".
    bool useFreeBubble = true;
    BubbleType freeBubbleType = BubbleType::Zzz;

    Ref<EntityProducer> owner;
    Ref<Bubble> freeBubble;
};

/// An alias of `ProducerViewController` that older view templates use.
class FactoryViewController final : public ProducerViewController {
public:
    static void Describe(TypeBuilder<FactoryViewController>& type) {
        type.Name("FactoryViewController").Base<ProducerViewController>();
    }
};

}  // namespace Tolvar::SDK
