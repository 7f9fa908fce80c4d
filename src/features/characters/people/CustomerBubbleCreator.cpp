#include "characters/people/CustomerBubbleCreator.h"

#include "characters/people/EntityNPC.h"
#include "player/profile/Player.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

namespace {

/// Removes the group a few seconds after it has become visible. Bubbles are hidden while a trade window is open, and
/// `RemoveGroup` removes hidden ones at once.
void RemoveOnceSeen(BubbleGroup& group) {
    constexpr float SecondsOfBubble = 3;
    const auto remove = [](BubbleGroup& shown) { shown.RemoveGroup(SecondsOfBubble); };
    if (group.GetObject().IsActiveInScene()) return remove(group);
    group.OnShow.Add(&group, remove);
}

void ShowBubble(EntityNPC& npc, const Shared<QuestInfo>& quest) {
    if (!npc.IsWaitingForQuest() || npc.Player() != Player::Current()) return;
    const Ref<BubbleNode> node = Bubbles::GetBubbleNode(npc);
    if (!node) return;
    node->GroupRemove(CustomerBubbleCreator::GroupKey);
    const Ref<BubbleGroup> group = CustomerBubbleCreator::MakeBubble(quest, node, CustomerBubbleCreator::GroupKey);
    // A character in the state ATTACK stands still and raises no further reminders, so it keeps its bubble.
    if (group && npc.CurrentEntityState() != EntityState::ATTACK) RemoveOnceSeen(*group);
}

void OnSell(const EntityNPC::QuestEnd& end) {
    const Ref<BubbleNode> node = Bubbles::GetBubbleNode(end.npc);
    if (!node) return;
    node->GroupRemove(CustomerBubbleCreator::GroupKey);
    if (!end.isCompleted) return;
    BubbleGroup& group = node->GroupAdd(CustomerBubbleCreator::GroupKey, 1);
    group.AddPrefab(BubbleType::Smile);
    RemoveOnceSeen(group);
}

}  // namespace

void CustomerBubbleCreator::Init() {
    EntityNPC::OnQuestRemind.Add<&ShowBubble>();
    EntityNPC::OnGlobalQuestComplete.Add<&OnSell>();
}

Ref<BubbleGroup> CustomerBubbleCreator::MakeBubble(const Shared<QuestInfo>& quest, const Ref<BubbleNode>& node,
                                                   const OwnerKey& key) {
    if (!quest || quest->Tasks.empty() || !node) return nullptr;
    BubbleGroup& group = node->GroupAdd(key);
    ExBubbleIcon::Icon(group, quest->Tasks.front()->Icon());
    return &group;
}

}  // namespace Tolvar::SDK
