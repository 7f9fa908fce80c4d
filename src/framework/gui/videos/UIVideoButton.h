#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "items/inventory/PlayerItems.h"

namespace Engine {
class Button;
}

namespace Tolvar::SDK {

class GUIList;
class ModeSwitcher;

/// A button that plays a rewarded video, then grants its rewards and calls back. Its modes show whether a video is
/// available for its ad tag.
class UIVideoButton : public Component {
public:
    enum class Modes : uint8_t { Ready, Loading, HasNotVideo };

    static void Describe(TypeBuilder<UIVideoButton>& type);

    /// An empty `actionID` or `newOwner` keeps the previous one. The granted items fly from the owner.
    void Init(Action<> onWatch, const std::string& actionID = {}, Ref<SceneObject> newOwner = {});
    /// A null `reward` keeps the previous rewards.
    void Init(const Shared<Item>& reward, Action<> onWatch, const std::string& actionID = {},
              Ref<SceneObject> newOwner = {});
    /// The list stays shared with the caller, whose later changes apply at the next refresh or click.
    void Init(std::shared_ptr<ItemList> sharedRewards, Action<> onWatch, const std::string& actionID = {},
              Ref<SceneObject> newOwner = {});

    Modes Mode() const { return mode; }
    void SetMode(Modes newMode);
    const std::string& ActionId() const { return actionId; }
    const ItemList& Rewards() const { return *rewards; }

    /// Shows the rewards and the availability of a video.
    virtual void Refresh();
    /// Asks for a video, whatever the mode is.
    void RunVideo();

    // Overrides must call the base.

    void OnFilled() override;
    void OnCreate() override;
    void OnEnable() override { Refresh(); }
    void OnDestroy() override { onWatchVideo = {}; }

private:
    void ShowRewards() const;
    bool IsListed(const Item& item) const;

    std::string actionId;
    std::vector<ItemLight> initialRewards;
    Ref<Button> button;
    Ref<GUIList> rewardList;
    std::string pattern = "+{0}";
    DisplayType displayType = DisplayType::Normal;
    std::vector<Ref<ItemData>> filterList;  // if not empty, only these items are granted
    bool useAsBlackList = false;            // the listed items are withheld instead
    bool whiteListInRewardList = false;     // only the listed items are displayed
    Ref<ModeSwitcher> modeSwitcher;
    Ref<SceneObject> owner;

    std::shared_ptr<ItemList> rewards = std::make_shared<ItemList>();
    Modes mode = Modes::HasNotVideo;
    Action<> onWatchVideo;
};

}  // namespace Tolvar::SDK
