#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

/// A badge showing the number of new items that the shop sells in this scene. It is hidden if there are none, and in
/// other players' towns.
class NewShopItemsIndicator final : public Component {
public:
    static void Describe(TypeBuilder<NewShopItemsIndicator>& type);

    void OnCreate() override;

private:
    void Refresh();

    Ref<Label> count;
    std::string pattern = "{0}";
};

}  // namespace Tolvar::SDK
