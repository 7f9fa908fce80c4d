#pragma once

#include "core/Core.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"

namespace Engine {
class Button;
}

namespace Tolvar::SDK {

class ItemPrefabCustom;

/// A button on an item widget that gives the widget's item once more for a video. It works once for each `Init` of the
/// widget.
class DoubleButton final : public Component {
public:
    static void Describe(TypeBuilder<DoubleButton>& type);

    /// Returns the button's own ad tag or, with `getAdTagFromParent`, that of the window around it.
    std::string GetAdActionId() const;

    void OnCreate() override;

private:
    void OnInit();
    void HandleClick();

    Ref<ItemPrefabCustom> owner;
    Ref<Button> button;
    bool getAdTagFromParent = false;
    std::string adTag = "double_reward";
    std::string mode;  // the widget's mode after the video
    Subscriptions click;
};

}  // namespace Tolvar::SDK
