/*
 * Binds the fields of the two kinds of collection lootbox to the names that the type system uses
 * for them. The box with an animated picture names the plain one as its base and adds only its
 * template.
 */
#include "collections/lootboxes/CollectionLootbox.h"

#include "engine/assets/Template.h"
#include "engine/drawing/Sprite.h"

namespace Tolvar::SDK {

void CollectionLootbox::Describe(TypeBuilder<CollectionLootbox>& type) {
    // The strings are keys in their own right: renaming a member doesn't rename its key, so a key
    // that is changed here no longer matches data that was written with the old one.
    type.Name("Tolvar.SDK.Collections.Lootbox.CollectionLootbox")
        .Field("lootboxId", &CollectionLootbox::lootboxId)
        .Field("description", &CollectionLootbox::description)
        .Field("useAdditonalDescription", &CollectionLootbox::useAdditonalDescription)
        .Field("canBeBought", &CollectionLootbox::canBeBought)
        .Field("isFree", &CollectionLootbox::isFree)
        .Field("canBeRerolled", &CollectionLootbox::canBeRerolled)
        .Field("price", &CollectionLootbox::price)
        .Field("rerollPrice", &CollectionLootbox::rerollPrice)
        .Field("adsTag", &CollectionLootbox::adsTag)
        .Field("adsReRollTag", &CollectionLootbox::adsReRollTag)
        .Field("buyAdditional", &CollectionLootbox::buyAdditional)
        .Field("icon", &CollectionLootbox::icon);
}

void CollectionLootboxWithSkeleton::Describe(TypeBuilder<CollectionLootboxWithSkeleton>& type) {
    type.Name("Tolvar.SDK.Collections.Lootbox.CollectionLootboxWithSkeleton")
        .Base<CollectionLootbox>()
        .Field("skeletonGraphic", &CollectionLootboxWithSkeleton::skeletonGraphic);
}

}  // namespace Tolvar::SDK
