/*
 * Fills a list from a routine that pauses after each item, spreading the pack over roughly
 * presentTime.
 */
#include "gui/lists/GUIListDelayed.h"

namespace Tolvar::SDK {

void GUIListDelayed::Describe(TypeBuilder<GUIListDelayed>& type) {
    type.Name("GUIListDelayed").Base<GUIList>().Field("presentTime", &GUIListDelayed::presentTime);
}

void GUIListDelayed::InitPack(int count, const Action<GUIItem&, int>& init) {
    Clear();
    Restart(loading, Load(count, init));
}

// Takes `init` by value, because the routine outlives the call to InitPack.
Routine<> GUIListDelayed::Load(int count, Action<GUIItem&, int> init) {
    for (int i = 0; i < count; ++i) {
        init(*GetItem(i), i);
        // Eight items in 0.8 seconds means 0.1 seconds each; a count of 0 never reaches this
        // division.
        co_await Seconds(presentTime / static_cast<float>(count));
    }
}

}  // namespace Tolvar::SDK
