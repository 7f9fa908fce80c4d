#pragma once

#include "entities/base/EntityBase.h"
#include "items/inventory/PlayerItems.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

enum class CollectResult { Success, StorageError, RequiredItemError, UnknownError };

/// An entity that the player clears away, such as a stump or a rock. Each collection takes one of its lives, may
/// consume a tool, and pays its drop.
class EntityCollectable : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityCollectable>& type);

    /// Asked before a collection; all listeners must return true. The flag is true if the drop ignores the capacity of
    /// the storage.
    static StaticEvent<bool(EntityCollectable&, bool)> OnCollect;
    /// Starts the animation of a collection when it is called.
    using CollectAnimation = Action<Routine<>()>;
    /// Asked for the animation of a collection. The last answer that isn't empty is used.
    static StaticEvent<CollectAnimation(EntityCollectable&)> OnCollectAnimation;
    /// Raised for every successful collection, before its animation ends.
    static StaticEvent<EntityCollectable&> OnCollected;
    /// Raised when a collection has finished, after its animation if it had one.
    Event<> OnCollecAnimationComplete;

    /// Whether the explorer may use a special tool in place of the required one.
    bool allowSpecialTools = true;
    /// The icon that panels show if no tool is needed.
    const Ref<Sprite>& FreeItemIcon() const { return freeItemIcon; }
    /// Whether one harvest takes a whole drop instead of one unit.
    bool CollectAllAtOnce() const { return collectAllAtOnce; }

    // Price and drop --------------------------------------------------------------------------------------------------

    /// Returns the tool and how many of it one collection takes, or null if there is no tool.
    virtual Shared<Item> Price() const = 0;
    Ref<ItemData> ItemRequired() const;
    /// Returns `Item::NoID` if there is no tool.
    int ItemRequiredID() const;
    virtual double ItemCount() const = 0;
    /// Whether a collection consumes the tool.
    virtual bool UseItem() const = 0;
    /// Returns what one collection pays. Random parts are drawn anew in every call.
    virtual ItemList Drop() const = 0;

    // Lives -----------------------------------------------------------------------------------------------------------

    /// Returns the number of collections that are left.
    uint8_t Lives() const { return lives; }
    virtual uint8_t LivesMax() const = 0;
    virtual void SetLives(uint8_t liveCount) { lives = liveCount; }
    void ForceLivesRemove() { SetLives(0); }

    // Collecting ------------------------------------------------------------------------------------------------------

    virtual bool IsCollectable() const { return true; }
    bool IsAnimating() const { return currentAnimation.IsRunning(); }
    /// Whether the player has the tool and no animation is running.
    virtual bool CanCollect() const;
    /// Pays the drop and takes the tool and a life. A `forced` collection takes no tool. `tool` defaults to the
    /// required one; of any other tool, one is taken. A failure changes nothing.
    virtual CollectResult Collect(bool forced = false, Ref<ItemData> tool = {});
    /// Destroys the entity and lets its view shrink away.
    virtual void DestroySelf();

    void Start() override;
    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void Init() override;

    PlayerItems& Inventory() const;
    /// Returns whether `DestroySelf` puts another entity in this one's place.
    virtual bool HasSuccessor() const { return false; }
    virtual bool CanRemoveItem(int itemId, double count) const;
    virtual void RemoveItem(int itemId, double count, const Ref<SceneObject>& object);
    /// Adds the drop to the inventory. Returns false if it doesn't fit, which `forced` rules out.
    virtual bool TryCollect(bool forced);
    /// Takes one life.
    virtual void CollectLivesChange();
    /// Makes the next collection wait for the collectable's own animator, unless the scene provides animations.
    static void OfferDefaultAnimation();

    uint8_t lives = 0;
    /// Whether the entity destroys itself when a collection leaves it without lives.
    bool autoDestroy = true;

private:
    using Effects = Shared<PlayerItems::EffectStack>;

    bool OnTap();
    static Routine<> CompleteCollection(Ref<EntityCollectable> collectable, CollectAnimation animation, Effects stack);
    void FinishCollect(const Effects& stack);
    static CollectAnimation DefaultCollectAnimation(EntityCollectable& collectable);
    static Routine<> WaitForAnimator(Ref<EntityCollectable> collectable);

    Ref<Sprite> freeItemIcon;
    bool collectAllAtOnce = false;

    RoutineRef<> currentAnimation;
};

/// A collectable whose tool, lives and drop are fixed in its record. It is the base of garbage and of plants.
class EntityFixedCollectable : public EntityCollectable {
public:
    static void Describe(TypeBuilder<EntityFixedCollectable>& type);

    Shared<Item> Price() const override;
    double ItemCount() const override { return itemCount; }
    bool UseItem() const override { return useItem; }
    ItemList Drop() const override { return ItemLight::AsItems(droppedItems); }
    uint8_t LivesMax() const override { return livesMax; }

protected:
    EntityFixedCollectable() = default;

private:
    bool useItem = true;
    Ref<ItemData> itemRequired;
    double itemCount = 1;
    uint8_t livesMax = 1;
    std::vector<ItemLight> droppedItems;
};

}  // namespace Tolvar::SDK
