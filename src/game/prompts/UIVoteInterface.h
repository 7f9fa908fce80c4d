#pragma once

#include "core/runtime/Condition.h"
#include "gui/windows/WindowBase.h"

namespace Engine {
class Button;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class Player;

/// Asks the player to rate the game, at most once for each profile, a while after `showCondition` has come true.
class UIVoteInterface final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIVoteInterface>& type);
    /// Opens the window as soon as the screen is free.
    static void Show();

    bool IsVoteAvailable() const { return showCondition && showCondition->IsTrue(); }
    /// Starts the delay, if the window is due.
    void ShowVoteInterface();
    void ShowStore();

    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnOpen() override;
    void OnClose() override;
    void OnPlayerLoaded(Player& player);
    void OnPlayerUnload();
    Value Serialize(Player&) const;
    void Deserialize(Player& player, const Value& saved);

    Ref<Label> hintText;
    Ref<Button> reportButton, voteButton;
    bool showStoreOnClose = true;  // Every way of closing opens the store page.
    Shared<ICondition> showCondition;
    int maxShowCount = -1;  // A saved `showCount` of at least this ends the asking. Below 1 there is no limit.
    int64_t showDelay = 5;  // seconds

    bool didVote = false;  // The window has been queued.
    bool shownToday = false, shownStore = false, isObserving = false;
    int showCount = 0;  // It only travels through the save.
};

}  // namespace Tolvar::SDK
