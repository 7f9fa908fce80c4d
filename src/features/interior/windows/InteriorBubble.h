#pragma once

#include "core/Core.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

class BubbleIcon;
class BubbleNode;

/// Shows a bubble over a house while the player can pay for a stage of some room.
class InteriorBubble : public Component {
public:
    static void Describe(TypeBuilder<InteriorBubble>& type);

    virtual void Refresh();

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void RefreshLater();

    Ref<BubbleNode> bubbleNode;
    Ref<Sprite> icon;
    std::string groupKey = "house_bubble";

    Ref<BubbleIcon> bubbleTicket;
    bool isRefreshDue = false;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
