#pragma once

#include "gui/windows/WindowBase.h"

namespace Engine {
class Button;
class Label;
class Sprite;
class Toggle;
}  // namespace Engine

namespace Tolvar::SDK {

class DatabaseEntry;
class GUIList;
class Player;
class UILevelUpVideoButton;

/// The level-up window. It shows the rewards and the newly unlocked buildings and recipes.
class UILevelUpInterface final : public WindowBase {
public:
    static void Describe(TypeBuilder<UILevelUpInterface>& type);

    static constexpr int Unset = -1;
    /// Shows the step between two levels. If unset, `to` is the player's level and `from` is the level before it.
    static void Show(int from, int to);
    static void Show(int to = Unset) { Show(Unset, to); }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnOpen() override;
    void OnClose() override;
    void OpenLevelUpWindow(Player& player, int level);
    void ShowRewards();
    void ShowNews();
    void AddNews(const Ref<DatabaseEntry>& entry, const Ref<Sprite>& icon, const std::string& label);

    Ref<Label> levelText;
    Ref<SceneObject> newItemsLayout;
    Ref<Button> takeButton;
    Ref<GUIList> rewardItems, newItemPanel;
    Ref<Toggle> shareToggle;
    Ref<UILevelUpVideoButton> videoButton;  // Optional.

    int fromLevel = Unset, toLevel = Unset;
};

}  // namespace Tolvar::SDK
