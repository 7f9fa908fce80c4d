#pragma once

#include <deque>

#include "core/database/DatabaseEntry.h"
#include "engine/input/PointerEvent.h"
#include "gui/windows/WindowBase.h"
#include "items/stacks/Item.h"

namespace Engine {
class Image;
}

namespace Tolvar::SDK {

class ModeSwitcher;

/// Shows each new item for a few seconds, one after the other. A touch anywhere goes on to the next.
class ItemDropInterface final : public WindowBase, public IPointerPress {
public:
    static void Describe(TypeBuilder<ItemDropInterface>& type);

    /// Once, however often it comes while it waits. Nothing right after a purchase: the player knows.
    void Show(const Ref<DatabaseEntry>& entry);
    /// With a look by its name, and the view on where they come from.
    void Show(const ItemList& items, SceneObject& target, const std::string& filter);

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
    float time = 3;  // seconds for each
    Ref<ModeSwitcher> filterSwitcher;

    std::deque<Ref<DatabaseEntry>> queue;  // what is shown first
};

}  // namespace Tolvar::SDK
