#pragma once

#include "gui/lists/GUIList.h"

namespace Tolvar::SDK {

/// A list that adds its items one at a time, to spread the cost over several frames.
class GUIListDelayed final : public GUIList {
public:
    static void Describe(TypeBuilder<GUIListDelayed>& type);

    /// Replaces the items with `count` new ones, calling `init` with each item and its index. No items are added while
    /// the list is inactive.
    void InitPack(int count, const Action<GUIItem&, int>& init);

    void OnDisable() override { Clear(); }

private:
    Routine<> Load(int count, Action<GUIItem&, int> init);

    float presentTime = 0.8f;  // seconds for the whole list
    RoutineRef<> loading;
};

}  // namespace Tolvar::SDK
