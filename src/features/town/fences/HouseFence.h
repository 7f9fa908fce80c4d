#pragma once

#include <optional>

#include "entities/base/EntityBase.h"
#include "world/map/Node.h"

namespace Engine {
class SpriteView;
}

namespace Tolvar::SDK {

class FenceView;

/// One piece of a fence.
struct FenceTile {
    SDK::Node* Node = nullptr;
    /// The step from the piece toward the house, along x and z.
    Cell Direction;
    Ref<FenceView> View = {};
};

/// The fence of one house.
class HouseFence final : public Counted {
public:
    static void Describe(TypeBuilder<HouseFence>& type);

    HouseFence() = default;
    HouseFence(uint16_t houseId, int fenceId) : HouseId(houseId), FenceID(fenceId) {}

    uint16_t HouseId = 0;
    /// The id of the fence kind's entity record.
    int FenceID = 0;
    /// The pieces that are laid. They aren't saved.
    std::vector<FenceTile> FenceTiles;

    /// A preview isn't paid yet. Until it is, the profile keeps the kind that it has replaced, if any.
    bool IsPreview = false;
    std::optional<int> ReplacedID;
    std::optional<int> OwnedID() const { return IsPreview ? ReplacedID : FenceID; }
};

/// The entity class of fence kinds. Such an entity exists only while the player drags it from the shop.
class EntityFence final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityFence>& type) {
        type.Base<EntityBase>().Field("Coins", &EntityFence::Coins);
    }

    /// The coin bonus in percent.
    int16_t Coins = 0;
};

/// Shows one piece of a fence and reports taps on it.
class FenceView final : public Component, public IMapObject, public IClickable, public IClickChargeable {
public:
    static void Describe(TypeBuilder<FenceView>& type);

    static StaticEvent<FenceView&> OnClick;

    /// The fence that the piece belongs to.
    Ref<HouseFence> Owner;

    /// Shows the door's picture, or an opening if there is none.
    void SetDoor();
    /// Shows the fence's picture, if there is one.
    void SetFence();
    /// Makes the piece tappable. The ground under it stays free.
    void PutOnMap();

    SceneObject& GetObject() const override { return Component::GetObject(); }
    Vec3 GetSize(bool) const override { return {0.1f, 0.1f, 0.1f}; }
    bool IsFlipped() const override { return isFlipped; }
    void SetFlipped(bool flipped) override { isFlipped = flipped; }
    bool IsFlipable() const override { return false; }
    bool IsDynamic() const override { return false; }
    bool UnclickableByNode() const override { return false; }
    bool IsClickable() const override { return true; }
    void OnTap() override { OnClick.Raise(*this); }
    void OnTapCharged() override {}
    void OnDestroy() override;

private:
    void Show(const Ref<Sprite>& picture) const;

    Ref<Sprite> Door, Fence;
    bool isFlipped = false;
};

}  // namespace Tolvar::SDK
