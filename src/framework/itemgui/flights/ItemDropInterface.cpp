/*
 * Runs a queue of new entries through one window, showing the front entry until a timer, a pointer
 * press or a camera pre-click closes it. Closing removes that entry and asks for another opening
 * while entries remain, so the queue drains without further calls.
 */
#include "itemgui/flights/ItemDropInterface.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "items/payment/Payment.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void ItemDropInterface::Describe(TypeBuilder<ItemDropInterface>& type) {
    type.Name("ItemDropInterface")
        .Base<WindowBase>()
        .Field("itemImage", &ItemDropInterface::itemImage)
        .Field("time", &ItemDropInterface::time)
        .Field("filterSwitcher", &ItemDropInterface::filterSwitcher);
}

void ItemDropInterface::Show(const Ref<DatabaseEntry>& entry) {
    if (Payment::DidPaid()) {
        // The entry on screen must stay at the front because OnAfterClose pops it, so only the
        // waiting ones are dropped.
        queue.resize(IsOpened() ? 1 : 0);
        return;
    }
    if (std::ranges::find(queue, entry) == queue.end()) queue.push_back(entry);
    OpenWindowQueued();
}

void ItemDropInterface::Show(const ItemList& items, SceneObject& target, const std::string& filter) {
    if (filterSwitcher) {
        filterSwitcher->ResetMode();
        // A negative index falls back to mode 0.
        filterSwitcher->SetMode(std::max(filterSwitcher->ModeIndex(filter), 0));
    }
    GameCamera::Instance()->MoveTo(target.Position());
    for (const Shared<Item>& item : items) Show(item->Data());
}

void ItemDropInterface::OnOpen() {
    itemImage->SetSprite(queue.front()->Icon());
    subscriptions.Add<&ItemDropInterface::HandlePress>(GameCamera::OnPreClick, this);
    Start(CloseLater());
}

Routine<> ItemDropInterface::CloseLater() {
    co_await Seconds(time);
    Close();
}

void ItemDropInterface::OnPointerDown(PointerEvent&) { Close(); }

void ItemDropInterface::OnAfterClose() {
    // Stops CloseLater, which after an early touch would otherwise still be running and cut the
    // next entry short.
    StopAll();
    if (!queue.empty()) queue.pop_front();
    if (!queue.empty()) OpenWindowQueued();
}

}  // namespace Tolvar::SDK
