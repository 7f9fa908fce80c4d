/*
 * Runs the collecting of a map object that has a number of lives, from the tool check to the
 * removal. Collect hands out the drop, takes the tool, asks listeners for an animation and takes a
 * life. FinishCollect then plays the held-back inventory effects and removes an entity without
 * lives, at once or, through CompleteCollection, when the animation has ended. Derived classes
 * supply price, drop and number of lives, and can replace single steps. The events are static, so
 * a listener hears from all collectables.
 */
#include "gathering/collectables/EntityCollectable.h"

#include "core/data/JSONHelper.h"
#include "engine/drawing/Sprite.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/views/ComponentAnimator.h"
#include "gui/toasts/SoaringText.h"
#include "items/inventory/ItemsHelpers.h"
#include "player/profile/Player.h"
#include "presentation/tweeners/TweenScale.h"

namespace Tolvar::SDK {

// Constant initialization makes these events ready before any dynamic initializer runs, so static
// objects in other source files can subscribe early.
constinit StaticEvent<bool(EntityCollectable&, bool)> EntityCollectable::OnCollect;
constinit StaticEvent<EntityCollectable::CollectAnimation(EntityCollectable&)> EntityCollectable::OnCollectAnimation;
constinit StaticEvent<EntityCollectable&> EntityCollectable::OnCollected;

void EntityCollectable::Describe(TypeBuilder<EntityCollectable>& type) {
    type.Name("Tolvar.SDK.Entities.EntityCollectable")
        .Base<EntityBase>()
        .Field("allowSpecialTools", &EntityCollectable::allowSpecialTools)
        .Field("freeItemIcon", &EntityCollectable::freeItemIcon)
        .Field("collectAllAtOnce", &EntityCollectable::collectAllAtOnce)
        .Field("AutoDestroy", &EntityCollectable::autoDestroy);
}

void EntityCollectable::Init() {
    EntityBase::Init();
    // LivesMax() is virtual, so what it depends on must be in place before Init.
    lives = LivesMax();
    GetData<ComponentMapObjectData>()->OnSelectFirst.Add<&EntityCollectable::OnTap>(this);
}

// The game may have ended after the last life was taken, but before the successor appeared.
void EntityCollectable::Start() {
    // An entity whose maximum is zero never had a life to lose, so it isn't treated as used up.
    if (lives > 0 || LivesMax() == 0 || !HasSuccessor()) return;
    // Destroy may take the successor's position from the view, so the view has to exist first.
    ViewObjectCreate();
    DestroySelf();
}

// Consumes the tap while the player's level is too low for the tool.
bool EntityCollectable::OnTap() {
    const Ref<ItemData> tool = ItemRequired();
    if (!UseItem() || !tool || SDK::Player::Current()->Level() >= tool->Level()) return false;
    SoaringText::Show(tool->Level(), 1);
    return true;
}

// The tool ------------------------------------------------------------------------------------------------------------

Ref<ItemData> EntityCollectable::ItemRequired() const { return Item::Get(ItemRequiredID()); }

// Without a price there is no tool, which callers see as NoID.
int EntityCollectable::ItemRequiredID() const {
    const Shared<Item> price = Price();
    return price ? price->ID() : Item::NoID;
}

PlayerItems& EntityCollectable::Inventory() const { return *ItemsHelpers::Items(Player()); }

bool EntityCollectable::CanRemoveItem(int itemId, double count) const {
    return Inventory().CanRemoveItem(itemId, count);
}

void EntityCollectable::RemoveItem(int itemId, double count, const Ref<SceneObject>& object) {
    // A price that a discount or deposit has reduced to zero leaves nothing to remove.
    if (count > 0) Inventory().RemoveItem(itemId, count, object.Get());
}

// Collecting ----------------------------------------------------------------------------------------------------------

bool EntityCollectable::CanCollect() const {
    return !IsAnimating() && (!UseItem() || !ItemRequired() || Inventory().CanRemoveItem(*Price()));
}

// The order matters: the tool is checked first but taken only after the drop has been stored, so a
// refusal costs the player nothing. The life goes after the payment, because price and drop may
// depend on the lives left.
CollectResult EntityCollectable::Collect(bool forced, Ref<ItemData> tool) {
    if (IsAnimating() || IsDestroyed()) return CollectResult::UnknownError;
    const Shared self(this);  // A listener may destroy the entity.
    if (!tool) tool = ItemRequired();
    // The count of the price applies to the entity's own tool only. Any other tool is used up one
    // at a time.
    const double count = tool == ItemRequired() ? ItemCount() : 1;
    const bool takesTool = !forced && tool && UseItem();
    if (takesTool && !CanRemoveItem(tool->ID(), count)) return CollectResult::RequiredItemError;

    // Collects the visible effects of adding the drop instead of playing them now. FinishCollect
    // plays them, after the animation if there is one.
    PlayerItems::EffectDelayBegin();
    const bool isForced = forced || tool || !UseItem();
    // If a listener refuses, TryCollect isn't called and no drop is added. The caller gets
    // StorageError in both cases.
    const bool isPaid = OnCollect.AllOr(true, *this, isForced) && TryCollect(isForced);
    const Effects stack = PlayerItems::EffectDelayEnd();
    if (!isPaid) return CollectResult::StorageError;
    if (takesTool) RemoveItem(tool->ID(), count, ViewGameObject());

    CollectAnimation animation;
    // Empty answers are skipped; if several listeners offer an animation, the last one is used.
    const auto keep = [&](const CollectAnimation& answer) {
        if (answer) animation = answer;
    };
    OnCollectAnimation.Each(keep, *this);
    if (animation) currentAnimation = Player()->Start(CompleteCollection(this, animation, stack));
    CollectLivesChange();
    OnCollected.Raise(*this);
    // From here on a save omits the entity, so a restart during the animation doesn't bring it back. An entity with a
    // successor must stay in the save, or else neither would exist after the restart.
    if (lives == 0 && !HasSuccessor()) SetTemporary(true);
    // With an animation running, CompleteCollection makes this call later instead.
    if (!IsAnimating()) FinishCollect(stack);
    return CollectResult::Success;
}

// An empty drop counts as success. An unforced call uses Reject, so the inventory can refuse the
// drop; a forced one skips that check.
bool EntityCollectable::TryCollect(bool forced) {
    const ItemList drop = Drop();
    return drop.empty() ||
           Inventory().AddItems(drop, ViewGameObject().Get(), forced ? ProcessMethod::NoCheck : ProcessMethod::Reject,
                                DisplayType::Drop);
}

void EntityCollectable::CollectLivesChange() {
    // The count is unsigned, so taking a life at 0 would wrap round to 255.
    if (lives > 0) --lives;
}

// Takes its arguments by value, because the coroutine outlives the locals of Collect, and holds
// the entity by Ref, because it may be gone when the wait ends.
Routine<> EntityCollectable::CompleteCollection(Ref<EntityCollectable> collectable, CollectAnimation animation,
                                                Effects stack) {
    const RoutineRef<> playing = collectable->Player()->Start(animation());
    // Always wait, because Collect has yet to take the life.
    if (playing.IsRunning()) {
        co_await playing;
    } else {
        co_await Frame();
    }
    if (!collectable || collectable->IsDestroyed()) co_return;
    // Cleared first, so that listeners of the completion event don't find a finished animation
    // still recorded.
    collectable->currentAnimation = {};
    collectable->FinishCollect(stack);
}

void EntityCollectable::FinishCollect(const Effects& stack) {
    // Points the held-back changes at the view as it is now, after the animation.
    for (PlayerItems::OnItemUpdateStack& change : *stack) change.Object = ViewGameObject();
    PlayerItems::EffectDelayExecute(stack);
    OnCollecAnimationComplete.Raise();
    if (lives == 0 && autoDestroy) DestroySelf();
}

// The view outlives the entity: removeView = false leaves it on the map, where it swells by a
// tenth and then shrinks. Its own destruction is delayed by the same 0.8 seconds. The reference is
// fetched before Destroy, while the entity can still be asked for it.
void EntityCollectable::DestroySelf() {
    constexpr float SecondsOfShrinking = 0.8f;
    const Ref<SceneObject> object = ViewGameObject();
    Destroy({.removeView = false});
    if (!object) return;
    TweenScaleMulti::Begin(*object, SecondsOfShrinking, object->LocalScale(), {{1, 1, 1}, {1.1f, 1.1f, 1.1f}, {}});
    object->Destroy(SecondsOfShrinking);
}

// The default animation -----------------------------------------------------------------------------------------------

void EntityCollectable::OfferDefaultAnimation() {
    // Steps back if anyone else already answers the event, and is thereby not added twice.
    if (OnCollectAnimation.IsEmpty()) OnCollectAnimation.Add<&EntityCollectable::DefaultCollectAnimation>();
}

EntityCollectable::CollectAnimation EntityCollectable::DefaultCollectAnimation(EntityCollectable& collectable) {
    // The lambda runs later, from CompleteCollection, so it captures a Ref and not the reference
    // parameter.
    return CollectAnimation(&collectable, [collected = Ref(&collectable)] { return WaitForAnimator(collected); });
}

Routine<> EntityCollectable::WaitForAnimator(Ref<EntityCollectable> collectable) {
    constexpr uint8_t Priority = 5;
    constexpr float SecondsBeforeEnd = 0.6f;
    // Withdraws the offer as soon as it is used. The event is shared, so the default would
    // otherwise go on answering for other collectables.
    OnCollectAnimation.Remove<&EntityCollectable::DefaultCollectAnimation>();
    const Ref<ComponentMapObjectData> map = collectable->GetData<ComponentMapObjectData>();
    const Ref<ComponentAnimatorData> anims = collectable->GetData<ComponentAnimatorData>();
    map->IsClickableSet(collectable, false, Priority);
    co_await Frame();
    // Ends the wait early: with 2 seconds of animation left it lasts 1.4. Both components are
    // tested again after the waits, as they may have vanished meanwhile.
    if (anims) co_await Seconds(anims->TimeTillAnimationEnd() - SecondsBeforeEnd);
    if (map) map->IsClickableReset(collectable);
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> EntityCollectable::Serialize() {
    const Shared<JsonObject> saved = EntityBase::Serialize();
    saved->Set("lv", int{lives});
    return saved;
}

void EntityCollectable::Deserialize(const Shared<JsonObject>& saved) {
    EntityBase::Deserialize(saved);
    // A save without the key gives full lives. The value is clamped as an int before narrowing, so
    // 300 becomes the maximum and not 44, and a maximum lowered from 5 to 3 turns a saved 5 into
    // 3.
    lives = static_cast<uint8_t>(std::clamp<int>(JSONHelper::Get<int>(saved, "lv", LivesMax()), 0, LivesMax()));
}

// EntityFixedCollectable ----------------------------------------------------------------------------------------------

void EntityFixedCollectable::Describe(TypeBuilder<EntityFixedCollectable>& type) {
    type.Base<EntityCollectable>()
        .Field("useItem", &EntityFixedCollectable::useItem)
        .Field("itemRequired", &EntityFixedCollectable::itemRequired)
        .Field("itemCount", &EntityFixedCollectable::itemCount)
        .Field("livesMax", &EntityFixedCollectable::livesMax)
        .Field("DroppedItems", &EntityFixedCollectable::droppedItems);
}

Shared<Item> EntityFixedCollectable::Price() const {
    // An item with an ID below 1 counts as no tool, the same as a missing one.
    return itemRequired && itemRequired->ID() >= 1 ? MakeShared<Item>(itemRequired, itemCount) : nullptr;
}

}  // namespace Tolvar::SDK
