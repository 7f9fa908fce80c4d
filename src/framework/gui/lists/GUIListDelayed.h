#pragma once

#include "gui/lists/GUIList.h"

namespace Tolvar::SDK {

/// A list that comes in item by item, which spreads the work of many large ones over some frames.
class GUIListDelayed final : public GUIList {
public:
    static void Describe(TypeBuilder<GUIListDelayed>& type);

    /// Replaces all items by so many new ones, each handed over with its number to be filled. Nothing comes while the
    /// list is off.
    void InitPack(int count, const Action<GUIItem&, int>& init);

    void OnDisable() override { Clear(); }

private:
    Routine<> Load(int count, Action<GUIItem&, int> init);

    float presentTime = 0.8f;  // for all together
    RoutineRef<> loading;
};

}  // namespace Tolvar::SDK
