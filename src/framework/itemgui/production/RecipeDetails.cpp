/*
 * Fills a recipe card with the formatted production time and one ItemPrefab for each component of
 * the recipe.
 */
#include "itemgui/production/RecipeDetails.h"

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "entities/production/ItemCraftData.h"
#include "gui/lists/GUIList.h"
#include "itemgui/widgets/ItemPrefab.h"

namespace Tolvar::SDK {

void RecipeDetails::Describe(TypeBuilder<RecipeDetails>& type) {
    type.Name("RecipeDetails")
        .Base<Component>()
        .Field("ingredients", &RecipeDetails::ingredients)
        .Field("time", &RecipeDetails::time);
}

void RecipeDetails::Show(const ItemCraftData& recipe) const {
    time->SetText(Language::SecToTime(recipe.Time));
    // The same card can be shown again for another recipe, so the previous ingredients are removed
    // first; otherwise the new ones would be added to them.
    ingredients->Clear();
    for (const ItemLight& component : recipe.Components) {
        ingredients->GetItem<ItemPrefab>()->Init(component.data, component.count, ItemPrefab::Counts::OfNeeded);
    }
}

}  // namespace Tolvar::SDK
