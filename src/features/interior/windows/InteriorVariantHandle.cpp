/*
 * Redraws the room and then animates a tried or picked look into it. Selections and picks both
 * reach Show, which stops the running preview, asks for a redraw and starts DrawPreviewAnimated;
 * that routine waits for OnRoomDrawn before it touches any item. EndLoadRoom moves the room
 * subscriptions over whenever the view has loaded a room.
 */
#include "interior/windows/InteriorVariantHandle.h"

#include <algorithm>

#include "interior/rooms/InteriorViewController.h"
#include "interior/views/InteriorView.h"

namespace Tolvar::SDK {

void InteriorVariantHandle::Describe(TypeBuilder<InteriorVariantHandle>& type) {
    type.Base<Component>()
        .Field("_interiorView", &InteriorVariantHandle::interiorView)
        .Field("_autoUpdateSelectedObject", &InteriorVariantHandle::autoUpdateSelectedObject);
}

void InteriorVariantHandle::OnEnable() {
    if (!interiorView) return;
    subscriptions.Add<&InteriorVariantHandle::EndLoadRoom>(interiorView->OnRoomLoad, this);
    // A preview for the old room must not go on changing the view while another room loads.
    subscriptions.Add(interiorView->OnRoomLoadBegin, this, [this] { preview.Stop(); });
    subscriptions.Add<&InteriorVariantHandle::OnRoomDrawn>(InteriorViewController::OnRoomDrawn, this);
    // The view may have loaded its room before this component was enabled.
    EndLoadRoom();
}

void InteriorVariantHandle::OnDisable() {
    subscriptions.Clear();
    roomSubscriptions.Clear();
    currentRoom = nullptr;
}

void InteriorVariantHandle::EndLoadRoom() {
    roomSubscriptions.Clear();
    currentRoom = interiorView->CurrentLoadRoom();
    if (!currentRoom) return;
    if (autoUpdateSelectedObject)
        roomSubscriptions.Add<&InteriorVariantHandle::OnUpdateVariant>(currentRoom->OnSelectVariant, this);
    roomSubscriptions.Add<&InteriorVariantHandle::ShowPick>(currentRoom->OnVariantPicked, this);
}

void InteriorVariantHandle::ShowPick(const std::string& item, const std::string& variant) {
    if (const RoomStage* stage = currentRoom->Data()->GetStage(item)) Show(stage, variant, false);
}

void InteriorVariantHandle::Show(const RoomStage* stage, const std::string& variant, bool isTrial) {
    preview.Stop();
    if (!currentRoom) return;
    // Has to precede the draw call: if OnRoomDrawn came during that call, a later reset would lose
    // the signal and the routine would wait forever.
    isDrawnSemaphor = false;
    InteriorViewController::CallDrawRoom(*currentRoom);
    // Without a stage only the redraw remains, which is how a preview ends.
    if (stage != nullptr) preview = Start(DrawPreviewAnimated(stage, variant, isTrial));
}

// `variant` is taken by value because the routine outlives the call that started it.
Routine<> InteriorVariantHandle::DrawPreviewAnimated(const RoomStage* stage, std::string variant, bool isTrial) {
    while (!isDrawnSemaphor) co_await Frame();

    using enum RoomItemGroup::ItemState;
    using Look = std::pair<std::string, std::string>;
    const RoomData& data = *currentRoom->Data();
    const RoomItemGroup& group = *data.GetGroup(stage->name);
    std::vector<Look> looks;
    const auto add = [&](const std::string& item, const std::string& look) {
        // An item can occur on several levels. It is animated once, with the look that was added
        // first, but is hidden in any case until its turn comes.
        if (std::ranges::count(looks, item, &Look::first) == 0) looks.emplace_back(item, look);
        interiorView->DisableItem(item);
    };
    // The chosen variant applies to upgraded items of all levels up to the stage's own: level 2
    // reads entries 0 and 1.
    for (int level = 0; level < stage->level; ++level) {
        for (const RoomItemGroup::ItemUpgrade& upgrade : group.levels.at(level).itemStates) {
            if (upgrade.change == Upgraded) add(upgrade.item, variant);
        }
    }
    // Only an unfinished stage also previews its repairs and removals, and these come from its own
    // level alone.
    if (!currentRoom->StepComplete(*stage)) {
        for (const RoomItemGroup::ItemUpgrade& upgrade : group.levels.at(stage->level - 1).itemStates) {
            if (upgrade.change == Repaired) add(upgrade.item, data.GetMinorUpgrade(upgrade.item));
            if (upgrade.change == Empty) interiorView->DisableItem(upgrade.item);
        }
    }

    for (const auto& [item, look] : looks) {
        // Items appear one after another: times of 0.5, 0 and 0.3 take 0.8 seconds in total, and
        // the item with 0 causes no wait.
        if (const float seconds = interiorView->AnimateItem(item, look); seconds > 0) co_await Seconds(seconds);
    }
    co_await Frame();
    // The final looks are set together after the last animation, and `isTrial` decides whether
    // they keep the preview effect.
    for (const auto& [item, look] : looks) interiorView->SetItem(item, look, isTrial);
}

}  // namespace Tolvar::SDK
