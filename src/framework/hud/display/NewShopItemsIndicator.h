#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

/// A badge with the number of new things in the shop. It is off while there are none, and in the towns of others.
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
