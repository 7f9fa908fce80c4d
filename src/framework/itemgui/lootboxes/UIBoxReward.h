#pragma once

#include "gui/binding/BDValues.h"
#include "itemgui/widgets/ItemPrefabCustom.h"

namespace Engine {
class ClipPlayer;
}

namespace Tolvar::SDK {

class AttractedParticles;
class GUIList;

/// A reward of a UIBoxReward. It stays hidden until the first particle hits it, and then counts up.
class UIBoxRewardItem final : public ItemPrefabCustom {
public:
    static void Describe(TypeBuilder<UIBoxRewardItem>& type);

    void Hit(double actualCount);
    void LastHit(double actualCount) { ShowHit(actualCount); }

    void OnEnable() override;

private:
    void ShowHit(double count);

    double visibleCount = 1;
};

/// A panel with a box. The first tap opens the box and lets its rewards fly out; the next one takes them.
class UIBoxReward final : public Component, public IPointerClick {
public:
    static void Describe(TypeBuilder<UIBoxReward>& type);

    enum class WindowState { Idle, Opening, Open };
    BDEnum<WindowState> State;

    /// Starts the show. `takeAction` runs when the panel has been hidden again.
    void Init(const ItemList& rewards, Action<> takeAction);

    void OnPointerClick(PointerEvent&) override { isTapped = true; }

private:
    Routine<> Cycle(ItemList rewards, Action<> takeAction);
    Routine<> Reveal(ItemList rewards);
    Routine<> WaitForTap();

    Ref<AttractedParticles> particles;
    Ref<StateAnimator> boxAnimation;  // has the flag "isOpen"
    Ref<ClipPlayer> windowAnimation;  // has the clips "Show" and "Hide"
    Ref<GUIList> items;

    bool isTapped = false;
    int flights = 0;
};

}  // namespace Tolvar::SDK
