/*
 * Connects an entity to its job queue: it takes the price of a recipe, adds the job and later
 * hands the drops to the player. The components are looked up in `PlayerOnLoaded`, so `jobs` is
 * null until the player is loaded, and the state methods report nothing in work or ready until
 * then. `StartJob` pays from the inventory or through `Payment`, and both ways end in `AddJob`.
 * `TryCollect` claims drops, gathers the inventory changes and shows them as one effect.
 */
#include "entities/production/EntityProducer.h"

#include "engine/input/PressGuard.h"
#include "engine/log/Log.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/ExtraDrop.h"
#include "entities/repair/ComponentRepairable.h"
#include "items/inventory/ItemsHelpers.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

constinit StaticEvent<bool(EntityProducer&)> EntityProducer::OnTryCollect;
constinit StaticEvent<EntityProducer&> EntityProducer::OnReady, EntityProducer::OnCollect, EntityProducer::OnIdle,
    EntityProducer::OnStart, EntityProducer::OnBonusEnd;

void EntityProducer::Describe(TypeBuilder<EntityProducer>& type) {
    type.Name("Tolvar.SDK.Entities.EntityProducer")
        .Base<EntityBase>()
        .Field("extraDropMode", &EntityProducer::mode)
        .Field("extraDrop", &EntityProducer::extraDropData)
        .Field("extraDropChance", &EntityProducer::extraDropChance);
}

void EntityProducer::Init() {
    EntityBase::Init();
    if (SDK::Player::Current()->IsLoaded()) {
        PlayerOnLoaded();
    } else {
        SDK::Player::OnAfterLoaded.Add<&EntityProducer::NotePlayerLoaded>(this);
    }
}

void EntityProducer::NotePlayerLoaded() {
    // Removing the listener keeps a later load from running the setup again, which would subscribe
    // the handlers twice.
    SDK::Player::OnAfterLoaded.Remove<&EntityProducer::NotePlayerLoaded>(this);
    PlayerOnLoaded();
}

void EntityProducer::PlayerOnLoaded() {
    jobs = GetData<ComponentJobQueueData>();
    map = GetData<ComponentMapObjectData>();
    repairableData = GetData<ComponentRepairableData>();
    // The queue is required here, whereas `repairableData` may be null for an entity that can't
    // break.
    jobs->OnBonusEnd.Add<&EntityProducer::NoteBonusEnd>(this);
    jobs->OnProduceBegin.Add<&EntityProducer::NoteBegin>(this);
    jobs->OnProduceFinish.Add<&EntityProducer::NoteFinish>(this);
    jobs->OnDropUpdate.Add<&EntityProducer::UpdateFocusOnTap>(this);
    // Drops may have been there before the listener was added.
    UpdateFocusOnTap();
}

// While the player collects, the view stays, so that the next building doesn't move away from under the finger.
void EntityProducer::UpdateFocusOnTap() {
    // Computed from the settings each time, so the original choice returns once tapping no longer
    // collects.
    if (map) map->FocusOnTap = map->Settings().FocusOnTap && !IsCollectedByTap();
}

// Raises the state events again, because bubbles are recreated with each view.
void EntityProducer::OnViewEnable() {
    if (IsReady()) OnReady.Raise(*this);
    if (IsIdle()) OnIdle.Raise(*this);
}

// Starting jobs -------------------------------------------------------------------------------------------------------

bool EntityProducer::CanStart(const Ref<ItemCraftData>& recipe) const {
    return recipe && ItemsHelpers::Items(Player())->CanRemoveItems(recipe->Price()) &&
           !(repairableData && repairableData->IsBroken());
}

bool EntityProducer::StartJob(const Ref<ItemCraftData>& recipe, bool ignoreComponents) {
    // Checked before any payment, so that nothing is taken for a job that has no room.
    if (!jobs || jobs->IsFull()) return false;
    if (!recipe) {
        Log::Error("Recipe is null for {}", Name());
        return false;
    }
    // `RemoveComponents` can be overridden to waive the price, as `EntityFarm` does for free
    // seeds.
    if (!ignoreComponents && !RemoveComponents(*recipe)) {
        // Copy the recipe's values: while the dialog is open, upgrades may change it and other jobs may fill the queue.
        const ItemList price = recipe->Price();
        const auto start = [this, time = recipe->Time, product = recipe->Item, price] {
            // Runs after the payment. If the queue has filled up meanwhile, the price is given
            // back to the inventory instead.
            if (!jobs->IsFull()) return AddJob(time, product);
            ItemsHelpers::Items(Player())->AddItems(price, ViewGameObject().Get(), ProcessMethod::NoCheck);
        };
        Payment::Pay(price, Action(this, start), {}, EntityData().Settings().PaymentTag, ViewGameObject().Get());
        // False means that no job was added yet; the payment may still add one later.
        return false;
    }
    AddJob(recipe->Time, recipe->Item);
    return true;
}

bool EntityProducer::StartJob(const Ref<ItemData>& item) {
    if (!item) {
        Log::Error("Item does not exists");
        return false;
    }
    // An item without a recipe gives null here, which the called overload logs and refuses.
    return jobs && StartJob(jobs->GetRecipe(item));
}

bool EntityProducer::StartJob() {
    const Ref<ItemCraftData> recipe = jobs && !jobs->RecipeList.empty() ? jobs->RecipeList.front().Get() : nullptr;
    // `CanStart` comes first so that missing components end the attempt quietly. `StartJob` alone
    // would turn to `Payment`, which doesn't suit the automatic starts of `EntityHouse`.
    return CanStart(recipe) && StartJob(recipe);
}

bool EntityProducer::RemoveComponents(const ItemCraftData& recipe) {
    return ItemsHelpers::Items(Player())->RemoveItems(recipe.Price(), ViewGameObject().Get());
}

void EntityProducer::AddJob(int recipeTime, const ItemLight& product) {
    map->Pump();
    // Callers make sure that the queue has room, because a refused job would go unnoticed here and
    // `OnStartJob` would be raised regardless.
    jobs->AddJob(recipeTime, product.ID(), product.count);
    OnStartJob.Raise();
}

// State ---------------------------------------------------------------------------------------------------------------

bool EntityProducer::IsReady() const { return jobs && jobs->GotDrop(); }
bool EntityProducer::IsWorking() const { return jobs && jobs->GotJob(); }
bool EntityProducer::IsIdle() const { return !IsWorking() && !IsReady(); }

bool EntityProducer::DropIsFull() const {
    // Unclaimed drops take up slots as well: with 3 slots, 1 job and 2 drops are full. Three jobs
    // without a drop are not, since nothing can be collected.
    return IsReady() && std::cmp_greater_equal(jobs->GetJobs().size() + jobs->GetDrop().size(), jobs->GetQueueSlots());
}

// Returns a copy of the list, so it can be walked while claims change the queue. Before loading it
// is empty.
std::vector<Shared<EntityDrop>> EntityProducer::GetDrop() const {
    return jobs ? jobs->GetDrop() : std::vector<Shared<EntityDrop>>();
}

// Collecting ----------------------------------------------------------------------------------------------------------

bool EntityProducer::TryCollect(const Ref<EntityDrop>& drop, bool one) {
    if (!IsReady() || !OnTryCollect.AnyOr(true, *this)) return false;
    // Must be paired with `EffectDelayEnd`, so there is no return between the two. Inventory
    // changes in between are held back and shown together.
    PlayerItems::EffectDelayBegin();
    const bool isClaimed = drop ? jobs->ClaimDrop(*drop, {.one = one, .byType = true}) : jobs->ClaimDropAll();
    // Given before the delay ends, so that the extra items fly along with the collected ones.
    if (isClaimed) AddExtraDrop();
    // Even a refused claim may have stored some of the items.
    ShowCollected(PlayerItems::EffectDelayEnd());
    if (!isClaimed) return false;
    if (!IsReady()) PressGuard::EndTaps();  // The second tap of a double click would open the panel.
    map->Pump();
    OnCollect.Raise(*this);
    OnIdle.Raise(*this);
    return true;
}

void EntityProducer::AddExtraDrop() { ExtraDrop{mode, extraDropData, extraDropChance}.Give(*this); }

// The items fly from the bubble that was tapped.
void EntityProducer::ShowCollected(const Shared<PlayerItems::EffectStack>& stack) {
    if (const Ref<BubbleNode> node = Bubbles::GetBubbleNode(*this)) {
        // Without a bubble the changes keep their own source, and the effects still run.
        for (PlayerItems::OnItemUpdateStack& change : *stack) change.Object = &node->GetObject();
    }
    PlayerItems::EffectDelayExecute(stack);
}

}  // namespace Tolvar::SDK
