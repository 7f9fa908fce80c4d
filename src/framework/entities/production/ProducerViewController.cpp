/*
 * Keeps a producer's view in step with its state. Init attaches a bubble and subscribes to the
 * events, which lead to CheckState either directly or through CheckOwner. CheckState shows the
 * bubble only while the producer is complete, not working and has nothing to collect, and switches
 * the animators on while it works.
 */
#include "entities/production/ProducerViewController.h"

#include "engine/animation/StateAnimator.h"
#include "entities/production/EntityProducer.h"

namespace Tolvar::SDK {

void ProducerViewController::Describe(TypeBuilder<ProducerViewController>& type) {
    type.Name("ProducerViewController")
        .Base<Component>()
        .Field("animators", &ProducerViewController::animators)
        .Field("useFreeBubble", &ProducerViewController::useFreeBubble)
        .Field("freeBubbleType", &ProducerViewController::freeBubbleType);
}

void ProducerViewController::Init(EntityBase& entity, const EntityData&) {
    owner = dynamic_cast<EntityProducer*>(&entity);
    if (!owner) return;
    if (const Ref<BubbleNode> node = Bubbles::GetBubbleNode(entity)) {
        BubbleGroup& group = node->GroupAdd(freeBubbleType);
        freeBubble = group.AddPrefab(freeBubbleType);
        // CheckState leaves an unused bubble alone, so it has to be hidden here.
        if (freeBubble && !useFreeBubble) freeBubble->Hide();
        group.OnShow.Add<&ProducerViewController::CheckState>(this);
    }
    EntityBase::OnComplete.Add<&ProducerViewController::CheckOwner>(this);
    EntityProducer::OnStart.Add<&ProducerViewController::CheckOwner>(this);
    EntityProducer::OnReady.Add<&ProducerViewController::CheckOwner>(this);
}

void ProducerViewController::CheckOwner(EntityBase& changed) {
    // The static events are raised for other entities too, so those that don't concern the owner
    // are dropped.
    if (owner == Ref(&changed)) CheckState();
}

void ProducerViewController::CheckState() {
    if (!owner) return;
    if (useFreeBubble && freeBubble) {
        if (owner->IsWorking() || owner->IsReady() || !owner->IsComplete()) {
            freeBubble->Hide();
        } else {
            freeBubble->Show();
        }
    }
    for (const Ref<StateAnimator>& animator : animators) {
        if (animator) animator->SetBool("on", owner->IsWorking());
    }
}

}  // namespace Tolvar::SDK
