/*
 * Takes an entity's construction site through its first build and its later upgrades, and saves
 * its state. `Init` lists the site and listens for completed builds, while `UpdateData` loads the
 * terms of the next build: price, rewards, duration and player level. When a build completes,
 * `OnBuildComplete` marks it as finished, activates the upgrade if it was one, loads the next
 * terms and pays the rewards of the build just done. `repaired` tells the first build from the
 * upgrades, and `underConstruction` tells a running build from a site that waits.
 */
#include "construction/sites/CCConstructionSite.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/extensions/ExList.h"
#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "entities/building/BuildPrompts.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/shop/ComponentShop.h"
#include "entities/upgrades/ComponentUpgrades.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

void CCConstructionSite::Describe(TypeBuilder<CCConstructionSite>& type) {
    type.Name("CCConstructionSite")
        .Base<CustomComponent>()
        .Field("description", &CCConstructionSite::description)
        .Field("price", &CCConstructionSite::designedPrice)
        .Field("buildRewards", &CCConstructionSite::designedRewards)
        .Field("buildDuration", &CCConstructionSite::buildDuration)
        .Field("neededPlayerLevel", &CCConstructionSite::neededPlayerLevel);
}

Ref<CCConstructionSite> CCConstructionSite::Of(const EntityBase& entity) {
    return CustomComponentsController::GetCustomComponent<CCConstructionSite>(entity);
}

// The time check comes last, because it may find that a build is already over, and by then the
// terms must be loaded and the completion handler attached. A site whose build is running isn't
// listed; `OnBuildComplete` lists it again.
void CCConstructionSite::Init(EntityBase& entity) {
    CustomComponent::Init(entity);
    if (!repaired) entity.SetComplete(false);
    if (!underConstruction) ConstructionSites::Add(*this);
    UpdateData();
    EntityBase::OnComplete.Add<&CCConstructionSite::OnBuildComplete>(this);
    ConstructionSiteBuildingController::CheckTime(entity);
}

void CCConstructionSite::DeInit() {
    CustomComponent::DeInit();
    Detach();
}

void CCConstructionSite::OnRemove() {
    CustomComponent::OnRemove();
    Detach();
}

// Undoes what `Init` set up, and is reached from both `DeInit` and `OnRemove`. The event is static
// and outlives the site, so a handler left on it would be called for a site that is gone.
void CCConstructionSite::Detach() {
    ConstructionSites::Remove(*this);
    Delay::RemoveQueue(this);
    EntityBase::OnComplete.Remove<&CCConstructionSite::OnBuildComplete>(this);
}

// The terms of the next build -----------------------------------------------------------------------------------------

std::string CCConstructionSite::Description() const {
    if (!repaired || !CanBuildMore()) return Language::Get(description);
    return UpgradesData()->NextUpgrade()->Upgrade->GetDescription().Help;
}

// Null without an owner or if the entity has no upgrades. Callers that use the next upgrade ask
// `CanBuildMore` first, which covers both cases for a repaired site.
Ref<ComponentUpgradesData> CCConstructionSite::UpgradesData() const {
    return Owner() ? ComponentUpgradesData::Of(*Owner()) : nullptr;
}

bool CCConstructionSite::CanBuildMore() const {
    return !repaired || (UpgradesData() && UpgradesData()->NextUpgrade() != nullptr);
}

// Level 0 means that the first build isn't done. A finished building without upgrades counts as
// level 1.
int CCConstructionSite::UpgradeLevel() const {
    if (!repaired) return 0;
    return UpgradesData() ? UpgradesData()->UpgradeLevel() : 1;
}

// The higher of the site's own level and the lowest recipe level: a site for level 3 with recipes
// for levels 5 and 8 needs level 5. Without recipes, the site's own level decides.
int CCConstructionSite::NeededPlayerLevel() const {
    const auto& recipes = Owner()->GetData<ComponentJobQueueData>()->RecipeList;
    const auto first = std::ranges::min_element(recipes, {}, [](const auto& recipe) { return recipe->Level; });
    return std::max(neededPlayerLevel, first != recipes.end() ? (*first)->Level : 0);
}

void CCConstructionSite::SetShopPack(int index) {
    shopPackID = index;
    UpdateData();
}

// Replaces all four terms together, or none. They stay as they are without an owner, after the
// last upgrade, or if `shopPackID` is out of range, as its default of -1 is; a first build then
// runs on the terms that the site already has.
void CCConstructionSite::UpdateData() {
    if (!Owner()) return;
    if (repaired) {
        if (!CanBuildMore()) return;
        const ComponentUpgradesData::UpgradePack& pack = *UpgradesData()->NextUpgrade();
        price = UpgradesData()->GetRequiredItems(pack);
        buildRewards = ItemLight::AsItems(pack.Rewards);
        buildDuration = pack.BuildDuration;
        neededPlayerLevel = pack.NeededPlayerLevel;
    } else if (const auto& packs = Owner()->GetData<ComponentShopData>()->ShopPacks();
               ExList::IsInRange(packs, shopPackID)) {
        const EntityBuildData& pack = packs[static_cast<size_t>(shopPackID)];
        price = ItemLight::AsItems(pack.FinalizePrice);
        buildRewards = ItemLight::AsItems(pack.Rewards);
        buildDuration = pack.time;
        neededPlayerLevel = pack.level;
    }
}

// Building ------------------------------------------------------------------------------------------------------------

void CCConstructionSite::OnEndTimeChanged() { ConstructionSiteBuildingController::CheckTime(*Owner()); }

PushNotifications::Messages CCConstructionSite::PushMessage() const {
    return BuildPrompts::NotifyWhenFinished(Owner()->EntityData(), endTime.SecondsLeft());
}

void CCConstructionSite::OnBuildComplete(EntityBase& entity) {
    // The event is raised for other entities too, so the owner is compared. The second test
    // ignores a completion that is reported again after the build has been finished.
    if (Owner() != &entity || (repaired && !underConstruction)) return;
    // The old value tells the two cases apart: false means that this was the first build, true
    // that it was an upgrade. Either way the site is repaired from here on.
    const bool isUpgrade = std::exchange(repaired, true);
    underConstruction = false;
    endTime = {};
    if (isUpgrade && !CanBuildMore()) return;
    // Has to come before `UpdateData`, which would otherwise load the terms of the upgrade just
    // built once more instead of the one after it.
    if (isUpgrade) UpgradesData()->ActivateReplacing(UpgradesData()->NextUpgradeIndex());
    // A copy, because `UpdateData` overwrites `buildRewards` with those of the next upgrade, and
    // the player is owed those of this build.
    const ItemList rewards = buildRewards;
    ConstructionSites::Add(*this);
    UpdateData();
    PlayerItems::Current()->AddItems(rewards, ViewGameObject().Get(), ProcessMethod::NoCheck);
}

// Saving --------------------------------------------------------------------------------------------------------------

namespace {

// Keeps only the id and the count of each item. `ReadSiteItems` relies on the same two keys.
Shared<JsonArray> WriteSiteItems(const ItemList& items) {
    const auto saved = MakeShared<JsonArray>();
    for (const Shared<Item>& item : items) {
        const auto fields = MakeShared<JsonObject>();
        fields->Set("_id", item->ID());
        fields->Set("count", item->Count());
        saved->push_back(fields);
    }
    return saved;
}

ItemList ReadSiteItems(const Shared<JsonObject>& saved, const char* key) {
    ItemList items;
    for (const Value& entry : *JSONHelper::GetList(saved, key)) {
        const Shared<JsonObject> fields = JSONHelper::GetRecord(entry);
        // An entry that lacks its fields becomes an item with `NoID` and a count of 0; the callers
        // pass the list through `KnownItems`.
        items.push_back(
            MakeShared<Item>(JSONHelper::Get(fields, "_id", Item::NoID), JSONHelper::Get(fields, "count", 0.0)));
    }
    return items;
}

}  // namespace

// The terms are saved even for a site with an owner, although `Deserialize` reads them back only
// for one without.
Shared<JsonObject> CCConstructionSite::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    if (Owner()) saved->Set("data", Owner()->EntityData().ID());
    saved->Set("endTime", endTime.End());
    saved->Set("buildDuration", buildDuration);
    saved->Set("price", WriteSiteItems(price));
    saved->Set("depositedItems", WriteSiteItems(depositedItems));
    saved->Set("buildRewards", WriteSiteItems(buildRewards));
    saved->Set("description", description);
    saved->Set("neededPlayerLevel", neededPlayerLevel);
    saved->Set("underConstruction", underConstruction);
    saved->Set("repaired", repaired);
    saved->Set("shopPackID", shopPackID);
    return saved;
}

void CCConstructionSite::Deserialize(const Shared<JsonObject>& saved) {
    endTime = Deadline(JSONHelper::Get<int64_t>(saved, "endTime", 0));
    // A build counts as running only if the flag and the end time are both there. If either is
    // absent, both are cleared, so a loaded site never has an end time without a running build.
    underConstruction = endTime.IsSet() && JSONHelper::Get(saved, "underConstruction", false);
    if (!underConstruction) endTime = {};
    repaired = JSONHelper::Get(saved, "repaired", false);
    shopPackID = JSONHelper::Get(saved, "shopPackID", -1);
    // Read before the owner check, because deliveries are the player's progress and not part of
    // the record's terms.
    depositedItems = KnownItems(ReadSiteItems(saved, "depositedItems"));
    // A site that the entity has from its record keeps the record's terms, which designers may have changed.
    if (Owner()) return;
    price = KnownItems(ReadSiteItems(saved, "price"));
    buildRewards = KnownItems(ReadSiteItems(saved, "buildRewards"));
    buildDuration = JSONHelper::Get(saved, "buildDuration", 0);
    neededPlayerLevel = JSONHelper::Get(saved, "neededPlayerLevel", 0);
    description = JSONHelper::Get<std::string>(saved, "description");
}

}  // namespace Tolvar::SDK
