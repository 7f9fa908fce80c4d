/*
 * Opens the shop on a tap and keeps a badge with the count of new items. Player and window events
 * all lead to Refresh(), which recounts from scratch, so the handlers keep no count of their own.
 * Some also play an animation or switch the mode first.
 */
#include "itemgui/shop/ShopButton.h"

#include "core/runtime/Delay.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "itemgui/shop/ShopWindow.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

constinit Ref<ShopButton> ShopButton::instance;

void ShopButton::Describe(TypeBuilder<ShopButton>& type) {
    type.Name("ShopButton")
        .Base<Component>()
        .Field("modeSwitcher", &ShopButton::modeSwitcher)
        .Field("animator", &ShopButton::animator)
        .Field("newInShopCountText", &ShopButton::newInShopCountText)
        .Field("Button", &ShopButton::button);
}

void ShopButton::OnCreate() {
    instance = this;
    // A button assigned through the field takes precedence over the one found here.
    if (!button) button = Find<Button>();
    button->OnClick.Add<&ShopButton::ShowButtonTap>(this);
    Player::OnActiveChanged.Add<&ShopButton::NoteActivePlayer>(this);
    Player::OnLevelUp.Add<&ShopButton::NoteLevelUp>(this);
    Player::OnAfterLoaded.Add<&ShopButton::NoteLoaded>(this);
    WindowBase::OnOpened.Add<&ShopButton::NoteWindow>(this);
    WindowBase::OnClosed.Add<&ShopButton::NoteWindow>(this);
    Refresh();
}

void ShopButton::ShowButtonTap() { ShopWindow::Show(); }

void ShopButton::NoteActivePlayer(Player& player) {
    if (modeSwitcher) modeSwitcher->SetMode(player.IsCurrent() ? 0 : 1);
    Refresh();
}

void ShopButton::NoteWindow(WindowBase& window) {
    // Runs for both opening and closing. Other windows skip the animation but still cause a
    // recount.
    if (&window == ShopWindow::Instance().Get()) Play("tap");
    Refresh();
}

void ShopButton::NoteLevelUp() {
    Play("hey");
    Refresh();
}

// Deferred, because the same event clears the news report.
void ShopButton::NoteLoaded() { Delay::Call(Bind<&ShopButton::Refresh>(this)); }

void ShopButton::Play(const char* state) const {
    if (animator) animator->Play(state);
}

void ShopButton::Refresh() {
    // The label is optional, and without it there is no badge to reach through its parent.
    if (!newInShopCountText) return;
    // A visit counts as 0, which hides the badge without asking the shop.
    const int count = Player::IsAtHome() ? ShopWindow::GetCountOfNew() : 0;
    newInShopCountText->GetObject().Parent()->SetActive(count > 0);
    newInShopCountText->SetText(std::to_string(count));
}

}  // namespace Tolvar::SDK
