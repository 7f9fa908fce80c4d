#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class GUIList;
class ItemCraftData;

/// Shows a recipe's production time and ingredients on its card, with the owned and required amounts.
class RecipeDetails final : public Component {
public:
    static void Describe(TypeBuilder<RecipeDetails>& type);

    void Show(const ItemCraftData& recipe) const;

private:
    Ref<GUIList> ingredients;  // A list of `ItemPrefab`.
    Ref<Label> time;
};

}  // namespace Tolvar::SDK
