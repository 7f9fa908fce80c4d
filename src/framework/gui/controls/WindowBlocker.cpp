/*
 * Hangs a veto on the window's CanOpen event while the condition is locked, and takes it off once
 * TryOpen finds the condition met. Init runs at the start if a profile is already loaded, and
 * again after each load of the current profile.
 */
#include "gui/controls/WindowBlocker.h"

#include "core/runtime/Messages.h"
#include "gui/windows/GUIManager.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void WindowBlocker::Describe(TypeBuilder<WindowBlocker>& type) {
    type.Base<Component>()
        .Field("condition", &WindowBlocker::condition)
        .Field("windowType", &WindowBlocker::windowType)
        .Field("useCustomMessage", &WindowBlocker::useCustomMessage)
        .Field("messageTag", &WindowBlocker::messageTag);
}

void WindowBlocker::OnStart() {
    if (Player::Active() && Player::Active()->IsLoaded()) Init();
    Player::OnAfterLoaded.Add<&WindowBlocker::OnPlayerLoaded>(this);
}

void WindowBlocker::Init() {
    if (!window && windowType != nullptr) window = GUIManager::GetWindow(*windowType);
    if (!condition || !window) return;
    condition->Init(nullptr);
    if (!condition->IsUnlocked()) window->CanOpen.Add<&WindowBlocker::TryOpen>(this);
}

void WindowBlocker::Deinit() {
    if (window) window->CanOpen.Remove<&WindowBlocker::TryOpen>(this);
    if (condition) condition->Unsubscribe();
}

bool WindowBlocker::TryOpen() {
    if (!Player::IsAtHome()) return true;
    // The condition is told to show its own message only if no custom one is set, so the player
    // doesn't get two.
    if (condition->IsUnlocked(!useCustomMessage)) {
        Deinit();
        return true;
    }
    if (useCustomMessage) Messages::Show(messageTag.Text());
    return false;
}

void WindowBlocker::OnPlayerLoaded(Player& player) {
    // Removing the old handler first keeps TryOpen from being subscribed twice when a profile
    // loads again.
    Deinit();
    if (Player::Current() == &player) Init();
}

}  // namespace Tolvar::SDK
