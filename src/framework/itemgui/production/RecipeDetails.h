#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class GUIList;
class ItemCraftData;

/// Tells on the card of a recipe what it takes: so much of each ingredient, of which the player has so much, and time.
class RecipeDetails final : public Component {
public:
    static void Describe(TypeBuilder<RecipeDetails>& type);

    void Show(const ItemCraftData& recipe) const;

private:
    Ref<GUIList> ingredients;  // of ItemPrefab
    Ref<Label> time;
};

}  // namespace Tolvar::SDK
