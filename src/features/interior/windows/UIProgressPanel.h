#pragma once

#include "engine/events/Subscriptions.h"
#include "interior/rooms/IRoom.h"

namespace Engine {
class Button;
}

namespace Tolvar::SDK {

class GUIList;
class ModeSwitcher;
class UIMultistageSlider;

/// Lists a reward until the next tap anywhere.
class UIRoomRewardHint final : public Component {
public:
    static void Describe(TypeBuilder<UIRoomRewardHint>& type);

    /// Shows the hint at `target`, which may be null. Null rewards hide it.
    void Init(const ItemList* rewards, const SceneObject* target);
    void Hide() { GetObject().SetActive(false); }

    void OnUpdate() override;

private:
    Ref<GUIList> rewardItems;

    double openTime = 0;  // taps count only after this real time
};

/// Shows how much of a room is finished and where its rewards lie, and gives a reward that is due.
class UIProgressPanel final : public Component {
public:
    static void Describe(TypeBuilder<UIProgressPanel>& type);

    /// Raised if the presenter of a reward reports that it has finished.
    Event<> OnRewardCollected;

    void Init(IRoom& shownRoom) { room = Shared<IRoom>(&shownRoom); }
    void Show();
    /// Opens the hint for the reward at the fraction `value` of the bar.
    void StageClick(SceneObject& mark, float value);
    /// Opens the hint for the final reward.
    void ShowRewardHint();

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void GiveReward();

    Ref<Button> collect;
    Ref<UIMultistageSlider> progressSlider;
    Ref<UIRoomRewardHint> hint;
    /// The clock time from which a reward is given. Below 1, it waits for the default queue conditions instead.
    float rewardDelay = 1;
    Ref<ModeSwitcher> modeSwitcher;  // 1 once the room is finished

    Shared<IRoom> room;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
