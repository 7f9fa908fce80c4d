/*
 * Implements garbage that is cleared level by level and plants whose harvests and final clearing
 * cost a tool. Both let the player pay part of the price in advance, and both listen to
 * DiggerDiscountCalculator for the discount of their category. Deposits are kept in undiscounted
 * units, so the price still due is the full count less the deposit, reduced by the discount
 * afterwards. Garbage plugs its prices and drops into the collecting sequence of
 * EntityCollectable, while the plant runs a sequence of its own.
 */
#include "gathering/collectables/DiggerEntities.h"

#include "core/data/JSONHelper.h"
#include "engine/math/Rounding.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

// Subtracts the deposit before applying the discount: a count of 10 with 2 deposited and a
// discount of 0.25 leaves 8 * 0.75 = 6. Both factors stop at zero, so neither too large a deposit
// nor a discount above 1 can make a price negative.
double DiscountedCount(double count, double deposited, float discount) {
    return RoundEven(std::max(count - deposited, 0.0) * std::max(1 - discount, 0.0f));
}

/// Returns how much of the undiscounted price `paid` tools are worth.
double UndiscountedCount(double paid, float discount) {
    // The cap keeps the divisor above zero when the effects add up to 1 or more. Below it this
    // reverses the discount: 6 tools paid at 0.25 are worth 6 / 0.75 = 8.
    constexpr float LargestDiscount = 0.99f;
    return RoundEven(paid / (1 - std::min(discount, LargestDiscount)));
}

// A save without the key, or with a negative number, counts as no deposit.
double ReadDeposit(const Shared<JsonObject>& saved) { return std::max(0.0, JSONHelper::Get(saved, "ird", 0.0)); }

}  // namespace

// EntityDiggerGarbage -------------------------------------------------------------------------------------------------

constinit StaticEvent<EntityDiggerGarbage&> EntityDiggerGarbage::OnRemoved;

void EntityDiggerGarbage::GarbageLevel::Describe(TypeBuilder<GarbageLevel>& type) {
    type.Field("Price", &GarbageLevel::Price)
        .Field("Drop", &GarbageLevel::Drop)
        .Field("RandomDrop", &GarbageLevel::RandomDrop)
        .Field("Category", &GarbageLevel::Category)
        .Field("Discount", &GarbageLevel::Discount)
        .Field("IsDiscount", &GarbageLevel::IsDiscount);
}

void EntityDiggerGarbage::Describe(TypeBuilder<EntityDiggerGarbage>& type) {
    type.Name("Tolvar.SDK.Entities.EntityDiggerGarbage")
        .Base<EntityCollectable>()
        .Field("unlockCondition", &EntityDiggerGarbage::unlockCondition)
        .Field("spawnAfterDestroy", &EntityDiggerGarbage::spawnAfterDestroy)
        .Field("levels", &EntityDiggerGarbage::levels);
}

void EntityDiggerGarbage::Init() {
    if (unlockCondition) unlockCondition->Init(Ref<Tracked>(SDK::Player::Current()));
    // Overrides whatever the data file says, so that FinishCollect leaves the garbage in place
    // after the last level.
    autoDestroy = false;
    EntityCollectable::Init();
    const auto map = GetData<ComponentMapObjectData>();
    map->SetDraggable(false);
    // While the condition isn't met, ShowLock returns true, the same answer with which OnTap
    // consumes a tap.
    map->OnSelectFirst.Add<&EntityDiggerGarbage::ShowLock>(this);
    DiggerDiscountCalculator::OnCategoryDiscountChanged.Add<&EntityDiggerGarbage::UpdateDiscount>(this);
}

void EntityDiggerGarbage::Destroy(EntityDestruction destruction) {
    if (IsDestroyed()) return;
    // Keeps the object alive to the end of the method, since listeners and the base class may drop
    // the last other reference.
    const Shared self(this);
    // Read while the view still exists; the successor is placed here once this entity is gone.
    const Vec3 position = ViewObjectWorldPosition();
    if (!destruction.isClearing) OnRemoved.Raise(*this);
    if (unlockCondition) unlockCondition->Unsubscribe();
    DiggerDiscountCalculator::OnCategoryDiscountChanged.Remove<&EntityDiggerGarbage::UpdateDiscount>(this);
    EntityCollectable::Destroy(destruction);
    // Clearing the whole map must not leave new entities behind, so it creates no successor.
    if (spawnAfterDestroy && !destruction.isClearing) {
        Create(spawnAfterDestroy, position, {.controller = Controller()})->ViewObjectCreate();
    }
}

const EntityDiggerGarbage::GarbageLevel& EntityDiggerGarbage::CurrentGarbageLevel() const {
    static const GarbageLevel none;
    // With three levels and no lives left, CurrentLevel() is 3 and the clamp gives index 2, the
    // last level. The empty case is handled first because the clamp's upper bound would be -1.
    return levels.empty() ? none : levels[static_cast<size_t>(std::clamp(CurrentLevel(), 0, LivesMax() - 1))];
}

Shared<Item> EntityDiggerGarbage::Price() const {
    const Ref<ItemData>& tool = CurrentGarbageLevel().Price.data;
    return tool ? MakeShared<Item>(tool, ItemCount()) : nullptr;
}

double EntityDiggerGarbage::ItemCount() const {
    const ItemLight& price = CurrentGarbageLevel().Price;
    return price.data ? DiscountedCount(price.count, depositedCount, Discount()) : 0;
}

ItemList EntityDiggerGarbage::Drop() const {
    const GarbageLevel& level = CurrentGarbageLevel();
    return level.RandomDrop.AddedTo(ItemLight::AsItems(level.Drop));
}

bool EntityDiggerGarbage::CanCollect() const {
    if (!IsCollectable() || Lives() == 0 || CurrentLevel() < 0 || IsAnimating()) return false;
    // When deposit and discount bring the price down to zero, UseItem() is false and no tool has
    // to be in the inventory.
    return !UseItem() || Inventory().ItemCount(ItemRequiredID()) > 0;
}

// Without lives the garbage only waits for its removal, and must not pay its last drop again.
CollectResult EntityDiggerGarbage::Collect(bool forced, Ref<ItemData> tool) {
    return Lives() > 0 ? EntityCollectable::Collect(forced, tool) : CollectResult::UnknownError;
}

// The level's price is a count of its own tool. Another tool, such as a multitool, is taken as the caller asks.
bool EntityDiggerGarbage::CanRemoveItem(int itemId, double count) const {
    return EntityCollectable::CanRemoveItem(itemId, itemId == ItemRequiredID() ? ItemCount() : count);
}

// Replaces the count just as CanRemoveItem does, so the amount checked is the amount taken.
// Collect calls this before it takes the life, while ItemCount() still refers to the level being
// paid for.
void EntityDiggerGarbage::RemoveItem(int itemId, double count, const Ref<SceneObject>& object) {
    EntityCollectable::RemoveItem(itemId, itemId == ItemRequiredID() ? ItemCount() : count, object);
}

void EntityDiggerGarbage::CollectLivesChange() {
    OfferDefaultAnimation();
    EntityCollectable::CollectLivesChange();
}

// Here `value` counts real tools at the discounted price. With a price of 10 and a discount of
// 0.2, 8 tools are due; depositing 4 credits 4 / 0.8 = 5, which leaves (10 - 5) * 0.8 = 4. The
// credit is given only if the inventory could hand over the tools.
void EntityDiggerGarbage::Deposit(double value) {
    if (value > 0 && ItemRequired() && Inventory().RemoveItem(ItemRequiredID(), value, ViewGameObject().Get())) {
        depositedCount += UndiscountedCount(value, Discount());
    }
}

void EntityDiggerGarbage::UpdateDiscount(DiggerCategory category) {
    // Without lives CurrentLevel() equals the number of levels, which would index one past the end
    // below.
    if (Lives() == 0 || CurrentLevel() < 0 || category != Category()) return;
    const auto [discount, isDiscount] = DiggerDiscountCalculator::GetDiscount(category);
    GarbageLevel& level = levels[static_cast<size_t>(CurrentLevel())];
    level.Discount = discount;
    level.IsDiscount = isDiscount;
}

Shared<JsonObject> EntityDiggerGarbage::Serialize() {
    const Shared<JsonObject> saved = EntityCollectable::Serialize();
    saved->Set("ird", depositedCount);
    return saved;
}

// The discount isn't read here, as it depends on the effects that are active now.
void EntityDiggerGarbage::Deserialize(const Shared<JsonObject>& saved) {
    EntityCollectable::Deserialize(saved);
    depositedCount = ReadDeposit(saved);
}

// EntityDiggerPlant ---------------------------------------------------------------------------------------------------

void EntityDiggerPlant::Describe(TypeBuilder<EntityDiggerPlant>& type) {
    type.Name("Tolvar.SDK.Entities.EntityDiggerPlant")
        .Base<EntityPlant>()
        .Field("destroyItemRequired", &EntityDiggerPlant::destroyItemRequired)
        .Field("DestroyItemCount", &EntityDiggerPlant::destroyItemCount)
        .Field("category", &EntityDiggerPlant::category);
}

void EntityDiggerPlant::Init() {
    EntityPlant::Init();
    DiggerDiscountCalculator::OnCategoryDiscountChanged.Add<&EntityDiggerPlant::UpdateDiscount>(this);
}

void EntityDiggerPlant::Deinit() {
    DiggerDiscountCalculator::OnCategoryDiscountChanged.Remove<&EntityDiggerPlant::UpdateDiscount>(this);
}

void EntityDiggerPlant::UpdateDiscount(DiggerCategory changed) {
    if (changed == category) discount = DiggerDiscountCalculator::GetDiscount(category);
}

// The price of EntityPlant is the full one; deposit and discount are applied to a new item, and a
// null price stays null.
Shared<Item> EntityDiggerPlant::UsePrice() const {
    const Shared<Item> full = EntityPlant::Price();
    return full ? MakeShared<Item>(full->Data(), DiscountedCount(full->Count(), depositedCount, Discount())) : nullptr;
}

// Only the deposit lowers this price: 5 tools with 2 deposited leave 3. Discount() is 0 for a dead
// plant, so Deposit credits tools one for one here.
Shared<Item> EntityDiggerPlant::DestroyPrice() const {
    if (!destroyItemRequired) return nullptr;
    return MakeShared<Item>(destroyItemRequired, std::max(destroyItemCount - depositedCount, 0.0));
}

double EntityDiggerPlant::ItemCount() const {
    const Shared<Item> price = Price();
    return price ? price->Count() : 0;
}

bool EntityDiggerPlant::CanCollect() const {
    return IsDead() && !IsAnimating() && (!UseItem() || Inventory().ItemCount(ItemRequiredID()) > 0);
}

CollectResult EntityDiggerPlant::Collect(bool forced, Ref<ItemData> tool) {
    if (!Jobs() || IsDestroyed()) return CollectResult::UnknownError;
    const Shared self(this);
    // The count is fixed first, because the last harvest kills the plant, which changes the price.
    if (!tool) tool = ItemRequired();
    // The plant's own tool costs the remaining price, any other tool a single piece.
    const double count = tool == ItemRequired() ? ItemCount() : 1;
    const bool takesTool = !forced && tool && UseItem();
    if (takesTool && !CanRemoveItem(tool->ID(), count)) return CollectResult::RequiredItemError;

    // Remembered before the harvest, which may itself kill the plant. Otherwise the last harvest
    // would also clear the plant below, without the clearing price having been paid.
    const bool isCleared = IsDead();
    if (!(isCleared ? TryCollect(false) : Jobs()->ClaimDrop())) return CollectResult::UnknownError;
    // The tool is taken only after the drop was handed over, so a failed attempt costs nothing.
    if (takesTool) RemoveItem(tool->ID(), count, ViewGameObject());
    // A deposit counts towards one harvest or one clearing; the next price starts from its full
    // count.
    depositedCount = 0;
    if (isCleared) Destroy();
    return CollectResult::Success;
}

// Credits at the rate that applies now: at a discount of 0.5, 3 tools on a living plant count as
// 6.
void EntityDiggerPlant::Deposit(double value) {
    if (value > 0 && ItemRequired() && Inventory().RemoveItem(ItemRequiredID(), value, ViewGameObject().Get())) {
        depositedCount += UndiscountedCount(value, Discount());
    }
}

Shared<JsonObject> EntityDiggerPlant::Serialize() {
    const Shared<JsonObject> saved = EntityPlant::Serialize();
    saved->Set("ird", depositedCount);
    return saved;
}

void EntityDiggerPlant::Deserialize(const Shared<JsonObject>& saved) {
    EntityPlant::Deserialize(saved);
    depositedCount = ReadDeposit(saved);
}

}  // namespace Tolvar::SDK
