/*
 * Wraps a button, two labels, a reward and a mode switcher into one box that its owner fills. A
 * tap is only passed on through QuestButtonTap, so the owner decides what it does.
 */
#include "offers/videos/UIQuestBox.h"

#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void UIQuestBox::Describe(TypeBuilder<UIQuestBox>& type) {
    type.Base<Component>()
        .Field("questButton", &UIQuestBox::questButton)
        .Field("title", &UIQuestBox::title)
        .Field("description", &UIQuestBox::description)
        .Field("reward", &UIQuestBox::reward)
        .Field("mode", &UIQuestBox::mode)
        .Operation("TapButton", &UIQuestBox::TapButton);
}

void UIQuestBox::OnCreate() {
    if (questButton) questButton->OnClick.Add<&UIQuestBox::TapButton>(this);
}

// The switcher keeps the state as a number, so its modes must follow the order of the enum, from 0
// for NotReady to 3 for Collect.
UIQuestBox::Modes UIQuestBox::Mode() const { return static_cast<Modes>(mode->Mode()); }

void UIQuestBox::SetMode(Modes newMode) { mode->SetMode(newMode); }

Label& UIQuestBox::Title() const { return *title; }

Label& UIQuestBox::Description() const { return *description; }

void UIQuestBox::SetReward(const Shared<Item>& item) {
    constexpr double DefaultGems = 10;
    reward->Init(item ? item : MakeShared<Item>(Item::Gem(), DefaultGems));
}

}  // namespace Tolvar::SDK
