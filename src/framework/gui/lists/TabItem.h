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

/// A category tab. When one is clicked, the window initialises all its tabs again with the new selection.
class TabItem final : public GUIItem {
public:
    static void Describe(TypeBuilder<TabItem>& type);

    using GUIItem::Init;
    /// `countOfNew` is the number of new entries, which is shown on a badge.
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

    Ref<Image> icon, tabImage;  // the category icon and the tab's background
    Ref<Label> tabName, newText;
    Ref<Button> myButton;
    // Alternative ways to show the selected state.
    Ref<ClipPlayer> anims;
    Ref<StateAnimator> animsNew;
    Ref<ModeSwitcher> switcher;
    bool switchMaterials = true;

    bool selected = false;
    int category = 0;
    Action<int> onClick;
};

}  // namespace Tolvar::SDK
