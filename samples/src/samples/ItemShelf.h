#pragma once

#include "engine/scene/Component.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {
class GUIList;
class ItemPrefab;
}  // namespace Tolvar::SDK

namespace Samples {

using namespace Engine;

/// A row of items on cards, in a new game. A tap on one tells about it, or hands it out.
class ItemShelf final : public Component {
public:
    static void Describe(TypeBuilder<ItemShelf>& type);

    void OnStart() override { Start(Fill()); }

private:
    Routine<> Fill();
    static void Give(Tolvar::SDK::ItemPrefab& card, const Tolvar::SDK::ItemLight& item);

    Ref<Tolvar::SDK::GUIList> list;
    std::vector<Tolvar::SDK::ItemLight> items;
    bool gives = false;
};

}  // namespace Samples
