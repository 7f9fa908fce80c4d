#pragma once

#include "core/data/StringHashed.h"
#include "engine/events/Subscriptions.h"
#include "town/fences/HouseFence.h"

namespace Tolvar::SDK {

/// Keeps and saves the fences of the player's houses. It lays their pieces again whenever something changes on the map
/// that they may have to avoid, and puts a fence into storage when its house is removed.
class HouseFenceBuilder final : public Component {
public:
    static void Describe(TypeBuilder<HouseFenceBuilder>& type);
    static const Ref<HouseFenceBuilder>& Instance() { return instance; }

    static constexpr int AnyKind = -1;

    /// Return the entity that a map object shows, or whose footprint covers a node. Both may return null.
    static Ref<EntityBase> EntityOf(const IMapObject* object);
    static Ref<EntityBase> EntityOn(const Node* node) {
        return node != nullptr ? EntityOf(node->GetObject()) : nullptr;
    }

    /// Lays a fence of the record `kind` around `house`, in place of any that is laid there.
    Shared<HouseFence> AddFence(const EntityData& kind, const EntityBase& house);
    /// Like AddFence, but the fence isn't saved until its `IsPreview` is cleared.
    Shared<HouseFence> AddPreview(const EntityData& kind, const EntityBase& house);
    /// Removes a preview and brings back the fence that it has replaced.
    void UndoPreview(HouseFence& preview);
    /// Lays the fence of `house` again, or all fences if it is null.
    void ReBuild(const Ref<EntityBase>& house = {});

    Shared<HouseFence> GetFenceByHouseID(int houseId) const;
    /// Returns whether the house has a fence whose pieces are laid.
    bool FenceExists(int houseId, int kindId = AnyKind) const;
    /// Returns the id of the house whose fence has a piece on `node`, if any.
    std::optional<int> CheckNodeHasFence(const Node& node) const;
    bool FenceAvailible(const Node& node, int houseId) const;
    /// Returns the coin bonus of the house's fence as a fraction, or 0 without a fence.
    float GetCoinBonus(int houseId) const;

    const Ref<HouseFence>& SelectedFence() const { return selectedFence; }
    /// Selects and highlights a fence.
    void SelectFence(HouseFence& fence);
    void DeselectFence() { selectedFence = nullptr; }
    /// These delete the selected fence or that of a house, without putting it into storage.
    void DeleteFence();
    void DeleteFence(int houseId);

    Value Serialize() const;
    void Deserialize(const Value& section);

    void OnCreate() override;
    void OnDestroy() override;

private:
    void ReBuildSoon();
    void BuildFence(HouseFence& fence);
    FenceView& PlacePiece(const Template& look, const FenceTile& tile);
    static void ClearPieces(HouseFence& fence);
    void FollowDrag(const IMapObject& dragged);
    void StoreFenceOf(const EntityBase& house);
    bool IsDecoration(const EntityBase& entity) const;

    static inline constinit Ref<HouseFenceBuilder> instance;

    StringHashed decorationCategory = "decorations";
    std::vector<Shared<HouseFence>> initFences;  // for a profile without a fence section

    std::vector<Shared<HouseFence>> fences;
    Ref<HouseFence> selectedFence;
    std::optional<Vec3> draggedPosition;  // where the dragged house was at the last step
    bool ownsSaveKey = false;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
