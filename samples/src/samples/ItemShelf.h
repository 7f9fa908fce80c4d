#pragma once

#include "engine/scene/Component.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {
class GUIList;
class ItemPrefab;
}  // namespace Tolvar::SDK

namespace Samples {

using namespace Engine;

/// Sample: starts a new game and shows a row of item cards. Tapping a card opens its hint or gives the item.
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
