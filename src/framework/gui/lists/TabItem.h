#pragma once

#include "gui/lists/GUIItem.h"

namespace Engine {
class Button;
class ClipPlayer;
class Image;
class Sprite;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class ModeSwitcher;

/// The tab of a category. The window fills its tabs anew, with another one selected, when one is clicked.
class TabItem final : public GUIItem {
public:
    static void Describe(TypeBuilder<TabItem>& type);

    using GUIItem::Init;
    /// How many things in it are new shows on a badge.
    void Init(Ref<Sprite> newIcon, const std::string& name, bool isSelected, int category,
              const Action<int>& newOnClick, int countOfNew = 0);
    void SetSelected(bool isSelected);
    void SetCountOfNew(int count);
    int CatNo() const { return category; }

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override { onClick = {}; }

private:
    void HandleClick();

    Ref<Image> icon, tabImage;  // the picture on it, and its own
    Ref<Label> tabName, newText;
    Ref<Button> myButton;
    // Each in its own way shows whether it is selected.
    Ref<ClipPlayer> anims;
    Ref<StateAnimator> animsNew;
    Ref<ModeSwitcher> switcher;
    bool switchMaterials = true;

    bool selected = false;
    int category = 0;
    Action<int> onClick;
};

}  // namespace Tolvar::SDK
