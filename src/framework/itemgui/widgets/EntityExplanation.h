#pragma once

#include <string>
#include <vector>

#include "core/Core.h"
#include "core/localisation/StringLocale.h"
#include "entities/production/ItemCraftData.h"

namespace Tolvar::SDK {

class EntityData;

/// What the player is told about a kind of entity, wherever it is tapped. The shop adds pictures to it.
struct EntityExplanation {
    /// `animalLink` and `yardLink` introduce the animal of a yard and the yard of an animal.
    explicit EntityExplanation(const EntityData& kind, const StringLocale& animalLink = "shop_animal_link",
                               const StringLocale& yardLink = "shop_yard_link");

    /// The kind's own text, "NAME_info". For a kind without any other purpose, its category's text replaces a missing
    /// one.
    std::string text;
    /// What `recipes`, `related` or `people` mean, such as "Makes:". It is empty if there are none of them.
    std::string caption;
    std::vector<Shared<ItemCraftData>> recipes;
    Ref<EntityData> related;  // the yard of an animal, or the animal of a yard
    int people = 0;           // the people that it houses, or for whom it makes room
    bool housesPeople = false;

    /// Returns all of it in words: the kind's own text, or else the caption with what it introduces.
    std::string InWords() const;
};

}  // namespace Tolvar::SDK
