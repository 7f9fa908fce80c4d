#pragma once

#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

class WindowBase;

/// A window that can present items which the player has received.
class IRewardWindow {
public:
    virtual ~IRewardWindow() = default;
    /// `target` is the source of the items, and `filterID` selects the window's look.
    virtual void Show(const ItemList& items, SceneObject& target, const std::string& filterID) = 0;
};

/// Lets code show a reward without knowing the window. The caller describes the reward by a set of flags, and every
/// RewardViewConnector with exactly that set shows it.
class RewardController {
public:
    struct Request {
        const ItemList& items;
        SceneObject& target;
        std::string flags;  // sorted and joined with ";"
    };

    static StaticEvent<const Request&> OnRewardRequest;

    /// Returns false if there is no connector at all, in which case the caller may show the reward in another way.
    static bool RewardRequest(const ItemList& items, SceneObject& target, std::vector<std::string> flags);
};

/// Marks a list of strings as reward flags, for editing tools.
struct RewardFlagAttribute {};

/// Passes the rewards with one set of flags to a window.
class RewardViewConnector final : public Component {
public:
    static void Describe(TypeBuilder<RewardViewConnector>& type);

    const std::string& key();
    /// Returns null if the window is not a reward window.
    IRewardWindow* targetUI() const;

    void OnCreate() override;
    void OnDestroy() override { subscriptions.Clear(); }

private:
    void Route(const RewardController::Request& request);

    std::vector<std::string> rewardFlags;  // must be written in alphabetical order
    std::string cachedKey;
    Ref<WindowBase> window;
    std::string filterID;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
