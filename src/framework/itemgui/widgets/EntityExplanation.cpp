/*
 * Chooses what to tell the player about a kind of entity. The constructor looks up the kind's own
 * text, then tries animal links, population and recipes in that order, and the first that applies
 * supplies the caption and its data. InWords turns the result into one string for places without
 * pictures.
 */
#include "itemgui/widgets/EntityExplanation.h"

#include "core/localisation/ExLocalization.h"
#include "engine/text/Utf8.h"
#include "entities/base/EntityData.h"
#include "entities/population/ComponentPopulations.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "entities/shop/ComponentShop.h"
#include "units/animals/EntityAnimal.h"
#include "units/animals/EntityYard.h"

namespace Tolvar::SDK {

EntityExplanation::EntityExplanation(const EntityData& kind, const StringLocale& animalLink,
                                     const StringLocale& yardLink)
    : text(ExLocalization::LocalizeIfAny(kind.Name() + "_info")) {
    const Type& behaviour = kind.GetBehaviour();
    const Ref<ComponentShopData> shop = kind.GetData<ComponentShopData>();
    if (const auto* yard = dynamic_cast<const EntityYard*>(kind.SerializedBahaviour().Get())) {
        related = yard->UnitType();
        caption = animalLink.Get({std::to_string(yard->MaxUnits())});
    } else if (behaviour.Is(Type::Of<EntityAnimal>()) && shop && !shop->ShopPacks().empty()) {
        related = shop->ShopPacks().front().Parent;
        caption = yardLink.Text();
    }
    if (related) return;

    const Ref<ComponentPopulationsData> population = ComponentPopulations::TryGetData(kind);
    // Businesses skip this branch even if they have population data, so that their recipes can be
    // listed. An AddPopulation of 5 gives 5 people housed; with 0, the population limit is used,
    // and if that is 0 too the caption stays empty.
    if (population && !behaviour.Is(Type::Of<EntityBusiness>())) {
        housesPeople = population->AddPopulation > 0;
        people = housesPeople ? population->AddPopulation : population->GetPopulationLimitInfo();
        caption = people > 0 ? Language::Get(housesPeople ? "give_population" : "max_people") : "";
    } else if (const auto jobs = kind.GetData<ComponentJobQueueData>(); jobs && !jobs->RecipeList.empty()) {
        recipes = jobs->RecipeList;
        caption = Language::Get("shop_makes");
    } else if (text.empty()) {
        text = ExLocalization::LocalizeIfAny(EntityDatabase::Instance()->GetCategoryName(kind.Category()) + "_info");
    }
}

std::string EntityExplanation::InWords() const {
    // The kind's own text wins over the caption. If both are empty, the result is an empty string.
    if (!text.empty() || caption.empty()) return text;
    if (related) return caption + " " + ExLocalization::CapitalLocalize(related->Title());
    // For 20 people this appends ": +20" to the caption, whether they are housed or only allowed
    // for.
    if (people > 0) return caption + ": +" + std::to_string(people);
    std::string words = caption;
    for (const Shared<ItemCraftData>& recipe : recipes) {
        words += (recipe == recipes.front() ? " " : ", ") + Utf8::ToLower(Language::Get(recipe->Item.data->Name()));
    }
    return words;
}

}  // namespace Tolvar::SDK
