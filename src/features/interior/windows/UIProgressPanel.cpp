/*
 * Fills a bar with the finished stages of a room, marks rewards on it, and either hands out a
 * reward that is due or lets the button show the final one. Init must have supplied the room
 * before Show runs, and OnEnable skips Show until then. While a reward is uncollected, Show queues
 * GiveReward, which calls Show again, so several due rewards follow one another.
 */
#include "interior/windows/UIProgressPanel.h"

#include "core/runtime/Delay.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/input/Input.h"
#include "engine/time/Time.h"
#include "gui/lists/GUIList.h"
#include "gui/sliders/UIMultistageSlider.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void UIRoomRewardHint::Describe(TypeBuilder<UIRoomRewardHint>& type) {
    type.Base<Component>().Field("rewardItems", &UIRoomRewardHint::rewardItems);
}

void UIRoomRewardHint::Init(const ItemList* rewards, const SceneObject* target) {
    // Hiding comes before the null check, so a mark without a reward also closes a hint left open
    // by another mark.
    Hide();
    if (rewards == nullptr) return;
    // Releases within the next 0.1 s are ignored, or the tap that opened the hint could close it
    // at once.
    openTime = Time::RealNow() + 0.1;
    if (target != nullptr) GetObject().SetPosition(target->Position());
    GetObject().SetActive(true);
    rewardItems->Clear();
    for (const Shared<Item>& item : *rewards) rewardItems->GetItem<ItemPrefab>()->Init(item);
}

void UIRoomRewardHint::OnUpdate() {
    if (Input::WentUp() && Time::RealNow() > openTime) Hide();
}

void UIProgressPanel::Describe(TypeBuilder<UIProgressPanel>& type) {
    type.Base<Component>()
        .Field("collect", &UIProgressPanel::collect)
        .Field("progressSlider", &UIProgressPanel::progressSlider)
        .Field("hint", &UIProgressPanel::hint)
        .Field("rewardDelay", &UIProgressPanel::rewardDelay)
        .Field("modeSwitcher", &UIProgressPanel::modeSwitcher);
}

void UIProgressPanel::OnEnable() {
    if (room) Show();
}

void UIProgressPanel::Show() {
    const RoomData& data = *room->Data();
    const int finished = room->GetFinishedCount(), total = static_cast<int>(data.stages.size());
    progressSlider->Set(finished, total);
    std::vector<double> marks;
    // The last reward gets no mark: step counts 3, 6 and 10 give marks at 3 and 6. Writing `i + 1
    // < size` avoids `size - 1`, which would wrap around for an empty list.
    for (size_t i = 0; i + 1 < data.rewards.size(); ++i) marks.push_back(data.rewards[i].stepCount);
    progressSlider->SetStages(std::move(marks));

    // Show runs repeatedly while the panel is enabled, so without this a click would reach its
    // handler several times.
    subscriptions.Clear();
    subscriptions.Add<&UIProgressPanel::StageClick>(progressSlider->OnDelimiterClick, this);
    if (room->RewardCollected(finished)) {
        subscriptions.Add<&UIProgressPanel::ShowRewardHint>(collect->OnClick, this);
    } else {
        Delay::CallInQueueAt(Deadline(static_cast<int64_t>(rewardDelay)), Bind<&UIProgressPanel::GiveReward>(this),
                             this);
    }
    if (modeSwitcher) modeSwitcher->SetMode(finished == total ? 1 : 0);
}

void UIProgressPanel::GiveReward() {
    // Giving the reward may switch the panel off. OnDisable has then cleared the subscriptions,
    // and the check below keeps Show from adding them again.
    room->GiveReward(&GetObject(), Action<>(this, [this] { OnRewardCollected.Raise(); }));
    // This queues the next reward if it is due too, and otherwise makes the button show the hint again.
    if (IsActiveAndEnabled()) Show();
}

void UIProgressPanel::StageClick(SceneObject& mark, float value) { hint->Init(room->Data()->GetReward(value), &mark); }

void UIProgressPanel::ShowRewardHint() {
    hint->Init(room->Data()->GetReward(static_cast<int>(room->Data()->stages.size())), &collect->GetObject());
}

}  // namespace Tolvar::SDK
