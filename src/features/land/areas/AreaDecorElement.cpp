/*
 * Switches a scene object on or off by counting the states of the areas it depends on. The events
 * subscribed to on creation all lead to Check, which takes no arguments and counts afresh. Holds
 * judges the positive rule, and Check inverts the answer for a negative mode.
 */
#include "land/areas/AreaDecorElement.h"

#include <cstdlib>

#include "engine/types/TypeBuilder.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void AreaDecorElement::Describe(TypeBuilder<AreaDecorElement>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaDecorElement")
        .Base<Component>()
        .Field("Dependencies", &AreaDecorElement::Dependencies)
        .Field("Mode", &AreaDecorElement::Mode);
}

void AreaDecorElement::OnCreate() {
    for (const Ref<Area>& area : Dependencies) {
        if (!area) continue;
        area->OnUnlocked.Add<&AreaDecorElement::Check>(this);
        area->OnTimerStatus.Add<&AreaDecorElement::Check>(this);
    }
    Player::OnLevelUp.Add<&AreaDecorElement::Check>(this);
}

void AreaDecorElement::Check() {
    const int mode = static_cast<int>(Mode);
    // With HideWhenAnyClosed, which is -4, and two of three areas open, rule 4 holds because 2 <
    // 3. But mode >= 0 is false, so the object is hidden.
    GetObject().SetActive(Holds(ShowMode{std::abs(mode)}) == (mode >= 0));
}

bool AreaDecorElement::Holds(ShowMode rule) const {
    int all = 0, open = 0, openable = 0;
    for (const Ref<Area>& area : Dependencies) {
        if (!area) continue;
        ++all;
        open += area->Unlocked();
        openable += area->EnabledForOpen();
    }
    // Null entries were not counted. With no areas at all the counts are 0, so rules 1, 4 and 5
    // fail and the other listed ones hold.
    switch (rule) {
        case ShowMode::ShowWhenClosed:
        case ShowMode::ShowWhenAllClosed:
            return open == 0;
        case ShowMode::ShowWhenOpenable:
        case ShowMode::ShowWhenAnyOpenable:
            return openable > 0;
        case ShowMode::ShowAlways:
            return true;
        case ShowMode::ShowWhenAnyClosed:
            return open < all;
        case ShowMode::ShowWhenAllOpenable:
            return openable == all;
        case ShowMode::ShowWhenAllSameUnlockedState:
            return open == 0 || open == all;
        default:
            return false;
    }
}

}  // namespace Tolvar::SDK
