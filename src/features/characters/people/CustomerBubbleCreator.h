#pragma once

#include "world/bubbles/BubbleNode.h"

namespace Tolvar::SDK {

class QuestInfo;

/// Shows a character's request in a bubble whenever the character reminds of it, and a smile once it is fulfilled.
class CustomerBubbleCreator {
public:
    static constexpr const char* GroupKey = "mob_bubble";

    /// Start-up hook, after the first scene.
    static void Init();

    /// Adds the group `key` with the icon of the first requested item. Returns null if there is nothing to show.
    static Ref<BubbleGroup> MakeBubble(const Shared<QuestInfo>& quest, const Ref<BubbleNode>& node,
                                       const OwnerKey& key);
};

}  // namespace Tolvar::SDK
