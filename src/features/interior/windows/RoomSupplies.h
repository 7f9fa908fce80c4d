#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class GUIList;
class ItemData;
class UIInteriorWindow;

/// Shows how much the player has of the `currencies` and of the items that the offered stages cost. The room's window
/// needs it because it covers the counters of the heads-up display.
class RoomSupplies final : public Component {
public:
    static void Describe(TypeBuilder<RoomSupplies>& type);

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void Redraw() const;

    Ref<UIInteriorWindow> window;
    Ref<GUIList> list;
    std::vector<Ref<ItemData>> currencies;

    std::vector<Ref<ItemData>> shown;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
