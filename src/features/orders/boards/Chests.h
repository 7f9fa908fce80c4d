#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "items/inventory/DisplayType.h"
#include "items/stacks/ItemLight.h"
#include "world/map/IMapObject.h"

namespace Engine {
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class AnimatorEventReciever;

/// An animated box on the map. It holds the state machine and the names of its parameters.
class ChestViewController final : public Component {
public:
    static void Describe(TypeBuilder<ChestViewController>& type);

    const Ref<StateAnimator>& animator() const { return stateAnimator; }

    /// Gives the chest a starting look, without animation. A hidden chest stays open or closed as it was.
    void Init(bool show, bool open);

private:
    friend class ChestController;

    Ref<StateAnimator> stateAnimator;
    std::string tagIsVisible = "IsVisible", tagIsOpen = "IsOpen", tagIsReady = "IsReady";
    std::string tagMakeShow = "makeShow", tagMakeHide = "makeHide", tagMakeReady = "makeReady";
    std::string tagMakeOpen = "makeOpen", tagMakeClose = "makeClose";
};

/// A forced change also fires a trigger, with which the state machine skips the animation.
enum class ChestChange : uint8_t { Animated, Forced };

/// Sets and reads the parameters of a chest's state machine.
class ChestController {
public:
    using Chest = const ChestViewController&;

    static void Show(Chest chest, ChestChange how = {}) {
        Set(chest, chest.tagIsVisible, true, chest.tagMakeShow, how);
    }
    static void Hide(Chest chest, ChestChange how = {}) {
        Set(chest, chest.tagIsVisible, false, chest.tagMakeHide, how);
    }
    static void Open(Chest chest, ChestChange how = {}) { Set(chest, chest.tagIsOpen, true, chest.tagMakeOpen, how); }
    static void Close(Chest chest, ChestChange how = {}) {
        Set(chest, chest.tagIsOpen, false, chest.tagMakeClose, how);
    }
    static void Ready(Chest chest, ChestChange how = {}) {
        Set(chest, chest.tagIsReady, true, chest.tagMakeReady, how);
    }
    static void NonReady(Chest chest) { Set(chest, chest.tagIsReady, false, {}, ChestChange::Animated); }
    static bool IsVisible(Chest chest);
    static bool IsOpen(Chest chest);

    /// Compares the name of an animation event, ignoring letter case.
    static bool IsEvent(std::string_view eventName, std::string_view wanted);

private:
    static void Set(Chest chest, std::string_view flag, bool value, std::string_view trigger, ChestChange how);
};

/// A chest that appears, opens and drops rewards on a tap. It only plays their animations: the caller of `Init`
/// grants the items, and follows the events of `ChestRewardController`.
class ChestRewardViewController final : public Component, public IClickable {
public:
    static void Describe(TypeBuilder<ChestRewardViewController>& type);

    /// The events that the chest's clips raise.
    enum class ChestEvent : uint8_t { OnOpen, OnClose, OnShow, OnHide, OnDrop };

    /// A tap is accepted if any listener returns true, so a chest without listeners refuses every tap.
    Event<bool()> OnTapDelegate;
    bool IsClickable = false;

    bool wasInit() const { return hasRewards; }

    void Init(ItemList items);
    void Init(ItemList items, bool hideWhenFinished);

    void OnTap() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class ChestRewardController;

    void Handle(ChestEvent event);
    void BecomeReady();
    void HideOrFinish();

    Ref<ChestViewController> chest;
    Ref<AnimatorEventReciever> animatorEventReciever;
    bool hideBeforeStart = true, openBeforeTake = true, closeAfterTake = true, hideOnFinished = true;
    int delayAfterTake = 2;  // seconds
    DisplayType displayType = DisplayType::Normal;

    ItemList rewards;
    bool hasRewards = false, readyForTake = false;
    Subscriptions subscriptions;
};

/// Reports the steps of all reward chests.
class ChestRewardController {
public:
    static StaticEvent<ChestRewardViewController&> OnReady, OnFinish;
    static StaticEvent<ChestRewardViewController&, const ItemList&> OnTakeReward;

    static void MakeFinish(ChestRewardViewController& chest) { OnFinish.Raise(chest); }
    /// Advances the chest. Names that are no `ChestEvent` are ignored.
    static void OnAnimatorEvent(ChestRewardViewController& chest, const std::string& eventName);
};

/// Returns the member of a chest's event enumeration that has this name in any letter case.
template<class E>
std::optional<E> ParseChestEvent(std::string_view eventName) {
    for (const Enumeration::Member& member : Enumeration::Of<E>().Members()) {
        if (ChestController::IsEvent(eventName, member.name)) return static_cast<E>(member.number);
    }
    return std::nullopt;
}

}  // namespace Tolvar::SDK
