/*
 * Plans the upkeep and growth of the town: finishing and buying buildings, collecting and making
 * goods, and keeping room in the storages. A planner checks whether a step is possible, reserves
 * its price in the shared supplies where it has one, and then offers a closure that does the taps.
 * PlanBuilding, PlanPurchase and PlanPlot hand over to each other when something else has to come
 * first, and the list `planned` keeps a kind from being bought twice. Work and FindInShop do the
 * tapping that several offers share.
 */
#include <algorithm>

#include "construction/sites/CCConstructionSite.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/building/CCBuildingData.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/population/Population.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityFarm.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/shop/ComponentShop.h"
#include "gathering/collectables/EntityPlant.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/production/UIFeedBase.h"
#include "itemgui/shop/ShopItem.h"
#include "itemgui/shop/ShopWindow.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "land/areas/Area.h"
#include "land/areas/AreaManager.h"
#include "player/profile/Player.h"
#include "try/autoplay/Autoplayer.h"
#include "units/animals/EntityAnimal.h"
#include "units/animals/EntityYard.h"

namespace Try {

using namespace SDK;

namespace {

using Entities = std::vector<Ref<EntityBase>>;

// Where building starts: PlanPurchase uses the first for farms and plants, and the second for all
// other kinds.
constexpr Vec3 FarmSite{-6, 0, -13}, TownSite{-10, 0, 6};

// The name has to be in the database, as the result is dereferenced at once.
const EntityData& Kind(std::string_view name) { return *EntityDatabase::Instance()->Get(name); }
const Entities& Owned(const EntityData& kind) { return PlayerEntities::Current()->GetEntities(kind); }
Ref<ComponentJobQueueData> QueueOf(const EntityBase& entity) { return entity.GetData<ComponentJobQueueData>(); }

template<class T>
bool Is(const EntityBase& entity) {
    // Classes derived from T count too.
    return dynamic_cast<const T*>(&entity) != nullptr;
}

// An entity that has no data for repairs counts as whole.
bool IsBroken(const EntityBase& entity) {
    const auto repair = entity.GetData<ComponentRepairableData>();
    return repair && repair->IsBroken();
}

// Returns the entities that one sweep from `first` can serve: its neighbours of the same kind that satisfy `isDue`.
template<class F>
Entities SweepFrom(const Ref<EntityBase>& first, size_t most, const F& isDue) {
    constexpr float Reach = 5;
    Entities found{first};
    // Apart from farms, only entities with a home are served by sweeping. Others are worked on
    // alone.
    if (!Is<EntityFarm>(*first) && !first->Home()) return found;
    for (const Ref<EntityBase>& other : Owned(first->EntityData())) {
        // The distance is measured from the first entity, not from one neighbour to the next, so a
        // long row is covered only in part.
        const bool isNear = other->Home() == first->Home() && (other->Position() - first->Position()).Length() < Reach;
        // The limit includes the first entity: a limit of 3 allows two neighbours. The first isn't
        // tested with `isDue`, so the caller has to choose one that is due.
        if (found.size() < most && other != first && isNear && other->IsComplete() && isDue(*other))
            found.push_back(other);
    }
    return found;
}

}  // namespace

// Returns null for entities that aren't default ones, for places outside any plot, and for plots
// that are unlocked.
Ref<Area> Autoplayer::ClosedPlotOf(const EntityBase& entity) {
    const Ref<Area> plot = entity.IsDefault() ? AreaManager::FindArea(entity.Position()) : nullptr;
    return plot && !plot->Unlocked() ? plot : nullptr;
}

// Buildings -----------------------------------------------------------------------------------------------------------

void Autoplayer::PlanBuilding(const EntityData& kind) {
    // One obstacle is dealt with at a time: the building has to exist, then its plot has to be
    // open, then the way has to be clear. Only the first entity of the kind is considered.
    if (Owned(kind).empty()) return PlanPurchase(kind);
    if (const Ref<Area> plot = ClosedPlotOf(*Owned(kind).front())) return PlanPlot(*plot);
    if (ClearWayTo(Owned(kind).front()->Position())) PlanFinishing(*Owned(kind).front());
}

// Offers the next step for a construction site, a building with a tent or a broken entity, in this
// order of precedence. Nothing is offered while a timer runs.
void Autoplayer::PlanFinishing(EntityBase& entity) {
    const auto offerTaps = [&](const char* verb, const ItemList& price, std::vector<std::string> buttons) {
        if (!supplies->Reserve(price)) return;
        // The buttons are copied into the closure, because the lists they come from are gone when
        // this function returns.
        Offer(fmt::format("{} {}", verb, entity.ToString()), [this, &entity, buttons] {
            hands.Tap(entity);
            for (const std::string& button : buttons) {
                // Repeats a button until it can't be tapped, at most 4 times. With three needs to
                // deliver, three taps succeed and the fourth ends the loop.
                for (int i = 0; i < 4 && hands.TryTap(button); ++i) {
                }
            }
            hands.Do("wait 1");
        });
    };
    const std::string confirm = "dialog/buttons/confirm", open = Gestures::Labelled("complete");
    if (const Ref<CCConstructionSite> site = CCConstructionSite::Of(entity); site && !site->Repaired()) {
        // No buttons are needed, because the tap on the entity itself opens it.
        if (site->IsReadyForComplete()) return offerTaps("open", {}, {});
        if (site->UnderConstruction() || site->NeededPlayerLevel() > SDK::Player::Current()->Level()) return;
        // Only the rest is reserved: of 10 planks with 6 outstanding, 6. Reserving the full price
        // would hold back goods that have already been delivered.
        const ItemList due =
            Item::Process(site->Price(), [&](Item& item) { item.SetCount(site->Outstanding(item.ID())); });
        offerTaps("supply", due, {"construction/needs/need/deliver", "construction/buttons/build"});
    } else if (const auto tent = CustomComponentsController::GetCustomComponent<CCBuildingData>(entity)) {
        if (tent->IsReadyForComplete() && !tent->IsOpening()) offerTaps("open", tent->Price(), {open});
    } else if (IsBroken(entity)) {
        const auto repair = entity.GetData<ComponentRepairableData>();
        // Repairs are paid in two parts: the start price begins them, and the final price is due
        // once their time is up.
        if (repair->IsRepairing()) {
            if (repair->IsRepairTimeout())
                offerTaps("open", ItemLight::AsItems(repair->RepairingData()->FinalizePrice), {open});
        } else if (!repair->RepairedRequired() || repair->RepairedRequired()->IsUnlocked()) {
            offerTaps("repair", ItemLight::AsItems(repair->RepairingData()->StartPrice), {confirm});
        }
    }
}

// Leaves the shop open with the offer in view, ready to be built from. Throws a Failure if the
// window or the offer doesn't appear.
Ref<SceneObject> Autoplayer::FindInShop(const EntityData& kind) {
    hands.Tap("display/safe/left/shop");
    const Ref<ShopWindow> shop = GUIManager::GetOpened<ShopWindow>();
    if (!shop) throw Failure("The shop hasn't opened");
    const auto path = shop->GetItemPath(EntityDatabase::Instance()->Get(kind.ID())).value();
    hands.Tap(shop->GetCategoryObject(path)->GetObject());
    const Ref<ShopItem> offer = shop->GetItemObject(path);  // This scrolls the list.
    // Gives the list time to settle before the offer is used.
    hands.Do("wait 0.2");
    if (!offer) throw Failure("The shop doesn't show it");
    return &offer->GetObject();
}

void Autoplayer::PlanPurchase(const EntityData& kind) {
    const auto offers = kind.GetData<ComponentShopData>();
    if (!offers || std::ranges::count(planned, &kind) > 0) return;
    // Noted before anything else is planned, because PlanBuilding below may come back to
    // PlanPurchase. The entry also stays if the purchase turns out to be impossible.
    planned.push_back(&kind);
    const Ref<EntityData> parent = offers->GetParent();
    const Ref<EntityYard> yard = parent ? EntityAnimal::FindYard(kind, {}) : nullptr;
    // What lives in a yard needs a finished one first, so the yard's kind is planned instead.
    if (parent && (!yard || !yard->IsComplete())) return PlanBuilding(*parent);
    if (!offers->CanBuy() || !supplies->Reserve({offers->GetPrice()})) return;
    const bool isRural =
        kind.GetBehaviour().Is(Type::Of<EntityFarm>()) || kind.GetBehaviour().Is(Type::Of<EntityPlant>());
    // The number makes each purchase a different offer: with two owned, the text ends in 3.
    Offer(fmt::format("buy {} {}", kind.Name(), Owned(kind).size() + 1),
          [this, &kind, yard, isRural] { hands.Build(*FindInShop(kind), yard, isRural ? FarmSite : TownSite); });
}

void Autoplayer::PlanPopulation() {
    const bool isBuilding = Population::IncompletePopulationInfo().isFilled();
    if (isBuilding) return;
    for (const char* name : {"cottage-blue", "cottage-red", "post-office", "clinic"}) {
        // The first kind that can be bought is the only one planned, even if its price can't be
        // reserved.
        if (Kind(name).GetData<ComponentShopData>()->CanBuy()) return PlanPurchase(Kind(name));
    }
}

// Unfinished buildings are finished, and spare coins go into more production, homes and land.
void Autoplayer::PlanGrowth() {
    for (const auto& entity :
         PlayerEntities::Current()->FindAll([](const EntityBase& each) { return !each.IsComplete(); })) {
        // Default entities are left out, and so are kinds that are already in `planned`.
        if (!entity->IsDefault() && std::ranges::count(planned, &entity->EntityData()) == 0) PlanFinishing(*entity);
    }
    // Half of the spare coins at least have to stay: a price of 100 needs 200.
    const auto canSpare = [this](const Item& price) { return supplies->Spare(Item::CoinID()) >= 2 * price.Count(); };
    // The order is a ranking, since earlier purchases reserve their coins first.
    for (const char* name : {"field", "hen", "cow", "cottage-red", "cottage-blue", "mill", "workshop", "dairy",
                             "bakery", "cafe", "cowshed", "weaver"}) {
        const auto offers = Kind(name).GetData<ComponentShopData>();
        if (offers->CanBuy() && canSpare(*offers->GetPrice())) PlanPurchase(Kind(name));
    }
    for (const Ref<Area>& plot : AreaManager::Instance()->Areas()) {
        const bool isForSale = plot->EnabledForOpen() && !plot->HaveError() && canSpare(*plot->Price().front());
        // A plot whose finish time is set has been started already, so its price no longer
        // matters.
        if (isForSale || plot->UnlockFinishTime().IsSet()) PlanPlot(*plot);
    }
}

// Production ----------------------------------------------------------------------------------------------------------

void Autoplayer::Work(const Entities& entities, const Ref<ItemData>& item) {
    // Entities with a home are reached by a tap on that home. The list must not be empty.
    const Ref<EntityBase> home = entities.front()->Home();
    hands.Tap(home ? *home : *entities.front());
    if (!UIFeedBase::CurrentFeedWindow()) return;  // The tap may have been enough.
    const Ref<SceneObject> basket = UIFeedBase::GetItemObject(nullptr, true);
    // Turns the pages until the item shows, at most 4 times. Without an item there is nothing to
    // look for, and the basket is swept instead.
    for (int page = 0; page < 4 && item && !UIFeedBase::GetItemObject(item); ++page) hands.TryTap("pages/next");
    std::vector<Ref<SceneObject>> views;
    for (const Ref<EntityBase>& entity : entities) views.push_back(entity->ViewGameObject());
    hands.Sweep(item ? UIFeedBase::GetItemObject(item) : basket, views);
}

// The entity has to be an EntityCollectable, or the cast throws.
void Autoplayer::PlanClearing(EntityBase& garbage) {
    const Shared<Item> tool = dynamic_cast<EntityCollectable&>(garbage).Price();
    if (supplies->Reserve({tool}))
        Offer("clear " + garbage.ToString(), [this, &garbage] { Work({&garbage}, nullptr); });
}

void Autoplayer::PlanCollecting() {
    const auto isReady = [this](const EntityBase& entity) {
        const auto queue = QueueOf(entity);
        // The test for a drop has to come before the next line, which reads the first one.
        if (!queue || !queue->GotDrop() || IsBroken(entity) || !IsInReach(entity)) return false;
        const Shared<Item> product = queue->GetDrop().front()->ToItem();
        // Fruit keeps on the tree until it is needed.
        if (Is<EntityPlant>(entity) && supplies->Spare(product->ID()) >= 0) return false;
        // Without room for the product nothing is offered, as collecting would fail.
        return PlayerItems::Current()->CanAddItems({product});
    };
    for (const Ref<EntityBase>& entity : PlayerEntities::Current()->FindAll(isReady)) {
        // The text includes the stock of the product, so collecting at the same place with a
        // changed stock counts as a different offer.
        Offer(fmt::format("collect at {} at {}", entity->ToString(),
                          PlayerItems::Current()->ItemCount(QueueOf(*entity)->GetDrop().front()->id)),
              [=, this] {
                  if (Is<EntityFarm>(*entity) || Is<EntityPlant>(*entity) || entity->Home()) {
                      // Collecting uses up no ingredients, so the number of entities in the sweep
                      // has no limit.
                      return Work(SweepFrom(entity, SIZE_MAX, isReady), nullptr);
                  }
                  hands.Tap(*entity);
              });
    }
}

void Autoplayer::PlanProduction(const Supplies::Shortage& shortage) {
    const Ref<ItemData> item = shortage.item;
    const EntityData& kind = *ComponentJobQueue::GetProducer(item->ID());
    if (kind.GetBehaviour().Is(Type::Of<EntityPlant>())) {
        // The plants that grow are already counted, so a shortage calls for another one.
        if (kind.GetData<ComponentShopData>()->CanBuy()) return PlanPurchase(kind);
        // No further plant can be bought here, so a dead one in reach is cleared.
        const auto isDead = [](const Ref<EntityBase>& plant) {
            return dynamic_cast<EntityPlant&>(*plant).IsDead() && IsInReach(*plant);
        };
        if (const auto dead = std::ranges::find_if(Owned(kind), isDead); dead != Owned(kind).end())
            PlanClearing(**dead);
        return;
    }
    if (Owned(kind).empty()) return PlanPurchase(kind);
    const ItemCraftData& recipe = *ExComponentJobQueue::GetRecipe(Owned(kind).front(), item);
    const bool isCrop = EntityFarm::IsSeedCraft(recipe);
    double batches = shortage.batches;
    for (const ItemLight& ingredient : recipe.Components) {
        const double held = PlayerItems::Current()->ItemCount(ingredient.ID());
        // For crops, one seed is assumed if the item is all spent, so that planting can start
        // again. Other recipes leave one of each seed: with 7 held and 3 per batch, 6 are usable
        // and make 2 batches.
        const double usable = isCrop ? std::max(held, EntityFarm::IsAllSpent(item) ? 1.0 : 0.0)
                                     : held - (EntityFarm::IsSeed(ingredient.data) ? 1 : 0);
        batches = std::min(batches, std::floor(usable / ingredient.count));
    }
    const auto isFree = [isCrop](const EntityBase& entity) {
        const auto queue = QueueOf(entity);
        // Fields and animals take one job at a time. Other producers are free while a slot is: two
        // jobs in three slots leave room.
        const int slots = isCrop || entity.Home() ? 1 : queue->GetQueueSlots();
        return entity.IsComplete() && !queue->GotDrop() && std::cmp_less(queue->GetJobs().size(), slots);
    };
    const auto first = std::ranges::find_if(Owned(kind), [&](const Ref<EntityBase>& each) { return isFree(*each); });
    if (batches < 1 || first == Owned(kind).end()) return;
    // Each worker gets one batch, so the batches that the ingredients allow limit the sweep. The
    // workers are chosen now, while their state is known.
    Offer(fmt::format("make {} {}", shortage.batches, item->Name()),
          [this, item, workers = SweepFrom(*first, static_cast<size_t>(batches), isFree)] { Work(workers, item); });
}

void Autoplayer::Open(const Storage& storage) const {
    hands.Tap("display/barn");
    hands.Tap("store/to-" + storage.StorageName());
}

void Autoplayer::PlanExtension(Storage& storage) {
    constexpr double Margin = 15;
    const ItemList price = storage.UpgradePrice();
    // Extends before the storage is full: one of size 50 qualifies from 35 on. Nothing happens if
    // there is no price.
    if (storage.CurrentAmount() < storage.Size() - Margin || price.empty() || !supplies->Reserve(price)) return;
    Offer(fmt::format("extend the {} from {}", storage.StorageName(), storage.Size()), [this, &storage] {
        Open(storage);
        hands.Tap("store/extend");
        hands.Tap(Gestures::Labelled("storage_extend"));
    });
}

// A full storage makes the player sell their most plentiful spare item, but nothing that an extension needs.
void Autoplayer::PlanSale(Storage& storage, const Supplies& extensions) {
    constexpr double Margin = 4;
    // Sales begin much later than extensions, at 46 for a size of 50.
    if (storage.CurrentAmount() < storage.Size() - Margin) return;
    const auto spare = [&](const Shared<Item>& item) {
        // Pairs compare their first part first, so an item that has weight and that extensions can
        // do without wins over any other. The larger spare amount decides between equals. With 10
        // held, at least 5 have to be spare for the extensions.
        return std::pair(item->Weight() > 0 && extensions.Spare(item->ID()) >= item->Count() / 2,
                         supplies->Spare(item->ID()));
    };
    const Shared<Item> sold = *std::ranges::max_element(storage.GetItems(), {}, spare);
    Offer(fmt::format("sell some of {} {}", sold->Count(), sold->Name()), [this, &storage, id = sold->ID()] {
        Open(storage);
        // A dialogue that begins meanwhile closes the window.
        for (int scrolls = 0; scrolls < 4 && GUIManager::AnyWindowsOpened(); ++scrolls) {
            // The loop's condition guarantees an open window here; without one, back() would have
            // nothing to return.
            for (const Ref<ItemPrefab>& card : WindowBase::Opened().back()->GetObject().FindAllBelow<ItemPrefab>()) {
                // The checks run from left to right, so the sell button is tried only after its
                // card has been tapped. If either tap fails, the search goes on with the next
                // card.
                if (card->EntryID() == id && hands.TryTap(Gestures::PointOf(card->GetObject())) &&
                    hands.TryTap("sale/sell"))
                    return;
            }
            // Scrolls the list before the next pass, since a card outside the view can't be
            // tapped.
            hands.Do("drag 640 220 640 460 0.5");
        }
    });
}

}  // namespace Try
