/*
 * Serves a pet's timed present and its daily reward. The first window only hands over the present
 * or shows the progress window. In the daily window, a tapped card raises a static event,
 * OnItemSelected passes the card's index to the state, and the state's events lead back to
 * ShowPick. The state thus holds the pick, and the cards mirror it. Both take buttons go through
 * Take, and OnRewardTaken closes the window.
 */
#include "characters/pets/UICompanionRewards.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "engine/assets/Template.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/lists/GUIList.h"
#include "gui/videos/UIVideoButton.h"
#include "gui/windows/GUIController.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"
#include "presentation/tweeners/Tweener.h"
#include "units/appearance/CharacterPrefabs.h"
#include "units/appearance/MobPrefabPool.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

// UICompanionRewards --------------------------------------------------------------------------------------------------

void UICompanionRewards::Describe(TypeBuilder<UICompanionRewards>& type) {
    type.Name("Tolvar.SDK.GUI.Companion.UICompanionRewards")
        .Base<CompanionWindowBase<RewardState>>()
        .Field("useCustomProgressTag", &UICompanionRewards::useCustomProgressTag)
        .Field("customProgressTag", &UICompanionRewards::customProgressTag);
}

// The router treats the false result as no window opened, so it doesn't make this one current.
bool UICompanionRewards::Open(EntityCompanion& pet) {
    if (!CompanionWindowBase::Open(pet)) return false;
    if (state->IsReady()) {
        if (!state->TryTake()) PlayerItems::Current()->StorageRequestUpgrade(state->Rewards());
    } else {
        GUIController::ShowProgress(&pet, {.finishTime = state->ReadyTime(),
                                           .seconds = state->Timeout(),
                                           .name = Language::Get(useCustomProgressTag ? customProgressTag : pet.Name()),
                                           .speedUp = Bind<&RewardState::SpeedUp>(state.Get())});
    }
    return false;
}

// SelectableItemPrefab ------------------------------------------------------------------------------------------------

constinit StaticEvent<SelectableItemPrefab&> SelectableItemPrefab::OnSelected;

void SelectableItemPrefab::Describe(TypeBuilder<SelectableItemPrefab>& type) {
    type.Name("Tolvar.SDK.GUI.Companion.SelectableItemPrefab")
        .Base<ItemPrefab>()
        .Field("tweeners", &SelectableItemPrefab::tweeners)
        .Field("switcher", &SelectableItemPrefab::switcher);
}

// The mode is applied on every call, but the animation plays only on a change. ShowPick calls this
// for all cards at each refresh, and without the check every unselected card would replay its
// reverse animation.
void SelectableItemPrefab::SetSelected(bool value) {
    const bool isChanged = std::exchange(isSelected, value) != value;
    if (switcher) {
        switcher->ResetMode();
        switcher->SetMode(value ? 1 : 0);
    }
    if (isChanged) Tween(value);
}

// Each tweener is first put at the end it starts from, so the animation runs its whole length even
// if the previous one was cut short.
void SelectableItemPrefab::Tween(bool forward) const {
    for (const Ref<Tweener>& tweener : tweeners) {
        tweener->SetEnabled(true);
        if (forward) {
            tweener->ResetToBeginning();
            tweener->PlayForward();
        } else {
            tweener->SetToFinished();
            tweener->PlayReverse();
        }
    }
}

// An inactive card drops the tap before the base sees it. The event is static and shared by all
// cards, so a listener must check whether the card is its own.
void SelectableItemPrefab::OnPointerClick(PointerEvent& event) {
    if (!IsActive()) return;
    ItemPrefab::OnPointerClick(event);
    OnSelected.Raise(*this);
}

// UICompanionDailyRewards ---------------------------------------------------------------------------------------------

void UICompanionDailyRewards::Describe(TypeBuilder<UICompanionDailyRewards>& type) {
    type.Name("UICompanionDailyRewards")
        .Base<CompanionWindowBase<DailyRewardState>>()
        .Field("rewardList", &UICompanionDailyRewards::rewardList)
        .Field("selectedReward", &UICompanionDailyRewards::selectedReward)
        .Field("switcher", &UICompanionDailyRewards::switcher)
        .Field("timerText", &UICompanionDailyRewards::timerText)
        .Field("takeButton", &UICompanionDailyRewards::takeButton)
        .Field("doubleButton", &UICompanionDailyRewards::doubleButton)
        .Field("mobIcon", &UICompanionDailyRewards::mobIcon)
        .Field("mobPool", &UICompanionDailyRewards::mobPool);
}

// A missing pick counts before readiness: a state that is ready but has no selection still gives
// Default.
UICompanionDailyRewards::RewardMode UICompanionDailyRewards::GetRewardMode() const {
    if (!state || !state->IsSelected()) return RewardMode::Default;
    return state->IsReady() ? RewardMode::Ready : RewardMode::Selected;
}

void UICompanionDailyRewards::OnOpen() {
    CompanionWindowBase::OnOpen();
    lastShown = state;
    SetMob();
    if (doubleButton) doubleButton->Init(Bind<&UICompanionDailyRewards::TakeDoubledReward>(this));
    rewardList->Clear();
    for (const Shared<Item>& item : state->Rewards()) rewardList->GetItem<SelectableItemPrefab>()->Init(item);
    switcher->ResetMode();
    // The events below report only later changes, so the current pick is shown once directly.
    ShowPick();

    subscriptions.Add<&UICompanionDailyRewards::TakeReward>(takeButton->OnClick, this);
    subscriptions.Add<&UICompanionDailyRewards::OnClockTick>(Clocks::OnTick, this);
    subscriptions.Add<&UICompanionDailyRewards::OnItemSelected>(SelectableItemPrefab::OnSelected, this);
    subscriptions.Add<&UICompanionDailyRewards::ShowPick>(DailyRewardState::OnSelected, this);
    subscriptions.Add<&UICompanionDailyRewards::ShowPick>(DailyRewardState::OnReady, this);
    subscriptions.Add<&UICompanionDailyRewards::OnRewardTaken>(DailyRewardState::OnTaken, this);
}

// Without mobPool no character is looked up, so the figure is null and the icon is shown. A figure
// therefore implies that mobPool is set, which the call of its Init relies on.
void UICompanionDailyRewards::SetMob() const {
    const Ref<CharacterPrefabs> characters = mobPool ? CharacterPrefabs::Instance() : nullptr;
    const auto* const character = characters ? characters->GetCharacter(companion->EntityData()) : nullptr;
    const Ref<Template> figure = character != nullptr ? character->StaticPrefab : nullptr;
    if (figure) {
        mobPool->Init(figure);
    } else if (mobPool) {
        // The pool may still hold the figure of a pet that was shown earlier.
        mobPool->Deinit();
    }
    if (!mobIcon) return;
    mobIcon->GetObject().SetActive(!figure);
    mobIcon->SetSprite(companion->EntityData().Icon());
}

void UICompanionDailyRewards::ShowPick() {
    if (!state) return;
    int position = 0;
    for (const auto& card : rewardList->Items<SelectableItemPrefab>()) {
        // OnOpen adds the cards in the order of the state's rewards, so positions match
        // SelectedIndex. With index 2 and four cards, only the third is selected.
        card->SetSelected(position++ == state->SelectedIndex());
    }
    if (state->IsSelected()) selectedReward->Init(state->SelectedReward());
    OnClockTick();
}

// Also called at the end of ShowPick, so a new pick changes the mode without waiting for the next
// tick.
void UICompanionDailyRewards::OnClockTick() {
    switcher->SetMode(GetRewardMode());
    timerText->SetText(Language::SecToTime(Player::TimeTillDateChange()));
}

// A card from another list isn't found and is ignored. The highlight isn't changed here but in
// ShowPick, once the state reports the selection.
void UICompanionDailyRewards::OnItemSelected(SelectableItemPrefab& card) {
    const auto cards = rewardList->Items<SelectableItemPrefab>();
    const auto found = std::ranges::find(cards, &card, &Ref<SelectableItemPrefab>::Get);
    if (found != cards.end()) state->TrySelect(static_cast<int>(found - cards.begin()));
}

// The window may have been closed while the video was playing, so this doesn't rely on `state`.
void UICompanionDailyRewards::Take(int multiplier) {
    const Ref<DailyRewardState> shown = lastShown;
    if (!shown || !shown->IsSelected() || shown->TryTake(multiplier)) return;
    const Shared<Item> pick = shown->SelectedReward();
    // The multiplied amount must fit: a pick of 5 taken twofold needs room for 10. If there is
    // room, the attempt failed for another reason and no upgrade is requested.
    if (!PlayerItems::Current()->CanAddItem(pick->ID(), pick->Count() * multiplier)) {
        PlayerItems::Current()->StorageRequestUpgrade(pick->ID());
    }
}

void UICompanionDailyRewards::OnRewardTaken(const DailyRewardState& taken) {
    // The event is shared by the states of all pets, so the one taken is compared by address with
    // the one shown here.
    if (state != &taken) return;
    if (const Ref<GameCamera>& camera = GameCamera::Instance()) {
        camera->Show(companion->Position());
        camera->Zoom(ZoomLevel::Close);
    }
    Close();
}

}  // namespace Tolvar::SDK
