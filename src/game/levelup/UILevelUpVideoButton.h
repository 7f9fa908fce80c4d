#pragma once

#include "gui/videos/UIVideoButton.h"

namespace Tolvar::SDK {

/// Gives the rewards of a level a second time after a video.
class UILevelUpVideoButton final : public UIVideoButton {
public:
    static void Describe(TypeBuilder<UILevelUpVideoButton>& type);

    /// Offers the video. Unless `isActiveAfter` is set, the button hides once it has been watched.
    void GetDoubleRewardFromAds(const ItemList& items, bool isActiveAfter);
    /// Shows the items with their counts multiplied by `factor`, and gives them once.
    void DisplayItems(const ItemList& items, Color color, int factor, bool isActiveAfter);

private:
    Ref<GUIList> interfaceRewardList;
};

}  // namespace Tolvar::SDK
