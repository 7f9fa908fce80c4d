#pragma once

#include <deque>

#include "core/database/DatabaseEntry.h"
#include "engine/input/PointerEvent.h"
#include "gui/windows/WindowBase.h"
#include "itemgui/rewards/RewardController.h"
#include "items/stacks/Item.h"

namespace Engine {
class Image;
}

namespace Tolvar::SDK {

class ModeSwitcher;

/// Presents new items one at a time, for a few seconds each. A touch anywhere skips to the next.
class ItemDropInterface final : public WindowBase, public IPointerPress, public IRewardWindow {
public:
    static void Describe(TypeBuilder<ItemDropInterface>& type);

    /// Queues `entry` unless it is already queued. Does nothing right after a purchase.
    void Show(const Ref<DatabaseEntry>& entry);
    /// Queues `items`, selects the mode named `filter` and moves the camera to `target`.
    void Show(const ItemList& items, SceneObject& target, const std::string& filter) override;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent&) override {}

protected:
    bool TryOpen() override { return !queue.empty(); }
    void OnOpen() override;
    void OnAfterClose() override;

private:
    void HandlePress() { Close(); }
    Routine<> CloseLater();

    Ref<Image> itemImage;
    float time = 3;  // Seconds per item.
    Ref<ModeSwitcher> filterSwitcher;

    std::deque<Ref<DatabaseEntry>> queue;  // The front entry is shown first.
};

}  // namespace Tolvar::SDK
