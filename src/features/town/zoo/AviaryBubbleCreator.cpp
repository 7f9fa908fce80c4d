/*
 * Keeps a drop bubble above the current player's aviaries in step with their requests. Four
 * triggers lead to one update: a request taken, a request completed, a view that becomes visible
 * and a finished load. The update removes the old bubble and then adds a new one if there is
 * something to show, so repeated triggers don't stack bubbles.
 */
#include "town/zoo/AviaryBubbleCreator.h"

#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "town/zoo/EntityAviary.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

namespace {

void UpdateAviaryBubble(EntityAviary& aviary) {
    constexpr const char* GroupKey = "ind";
    const Ref<BubbleNode> node = aviary.Player() == Player::Current() ? Bubbles::GetBubbleNode(aviary) : nullptr;
    if (!node) return;
    // The old bubble goes before the request is checked, so an aviary whose request has just ended
    // is left without one.
    node->GroupRemove(GroupKey);
    const Shared<QuestInfo>& request = aviary.Quest();
    if (!request || request->Tasks.empty() || !request->Tasks.front()->Data()) return;
    const auto bubble = ExBubbleIcon::Icon(node->GroupAdd(GroupKey), request->Tasks.front()->Icon(), BubbleType::Drop);
    const Ref<ComponentMapObjectData> footprint = aviary.GetData<ComponentMapObjectData>();
    if (bubble) ExBubbleButton::AddOnClick(*bubble, Bind<&ComponentMapObjectData::OnObjectSelect>(footprint.Get()));
}

void NoteAviaryShown(EntityView& view, bool isVisible) {
    auto* const aviary = dynamic_cast<EntityAviary*>(view.Entity().Get());
    if (aviary != nullptr && isVisible) UpdateAviaryBubble(*aviary);
}

// An aviary that the scene placed gets its view before its saved request has been read.
void ShowLoadedRequests(Player& player) {
    // The search below covers the current player's entities, so another player's load is ignored.
    if (!player.IsCurrent() || !PlayerEntities::Current()) return;
    for (const Ref<EntityAviary>& aviary : PlayerEntities::Current()->FindAll<EntityAviary>()) {
        UpdateAviaryBubble(*aviary);
    }
}

}  // namespace

void AviaryBubbleCreator::Init() {
    EntityAviary::OnGlobalQuestChanged.Add<&UpdateAviaryBubble>();
    EntityAviary::OnGlobalQuestComplete.Add<&UpdateAviaryBubble>();
    EntityBase::OnEntityVisibility.Add<&NoteAviaryShown>();
    Player::OnLoadFinished.Add<&ShowLoadedRequests>();
}

}  // namespace Tolvar::SDK
