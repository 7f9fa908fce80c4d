#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Button;
class Label;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class ModeSwitcher;
class Player;
class WindowBase;

/// Opens the shop and shows the number of new items. In another player's town it leads the player home.
class ShopButton final : public Component {
public:
    static void Describe(TypeBuilder<ShopButton>& type);

    static const Ref<ShopButton>& Instance() { return instance; }
    void ShowButtonTap();

    void OnCreate() override;

private:
    void NoteActivePlayer(Player& player);
    void NoteWindow(WindowBase& window);
    void NoteLevelUp();
    void NoteLoaded();
    void Play(const char* state) const;
    void Refresh();

    static constinit Ref<ShopButton> instance;

    Ref<ModeSwitcher> modeSwitcher;  // Modes: at home, visiting.
    Ref<StateAnimator> animator;     // Has the states "tap" and "hey".
    Ref<Label> newInShopCountText;   // Its parent object is the badge.
    Ref<Button> button;
};

}  // namespace Tolvar::SDK
