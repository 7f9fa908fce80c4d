#pragma once

#include <optional>

#include "engine/events/Event.h"
#include "engine/math/Math.h"
#include "entities/components/ComponentController.h"
#include "entities/map/MapObject.h"

namespace Tolvar::SDK {

class ComponentMapObjectData;
class ComponentMapObjectSettings;
class Node;

/// The place that entities take on the map.
class ComponentMapObject final : public ComponentControllerOf<ComponentMapObjectSettings, ComponentMapObjectData> {
public:
    static void Describe(TypeBuilder<ComponentMapObject>& type);

    std::string_view NameShort() const override { return "MAP"; }
    std::string_view NameFull() const override { return "Map Object"; }
    std::vector<const Type*> GetRequiredComponents() const override;

    /// In cells.
    static Vec3 GetSize(const EntityData& data);
    static Bounds GetBounds(const EntityData& data, Vec3 position, bool isFlipped);
};

class ComponentMapObjectSettings final : public ComponentSettings {
public:
    static void Describe(TypeBuilder<ComponentMapObjectSettings>& type);

    bool IsDynamic = false;  // moves about, so it takes no cells
    bool UseSafety = false;  // nothing may stand close to it
    bool Draggable = true;
    bool RaiseWhenDrag = true;
    bool UnclickableByNode = false;
    bool FocusOnTap = true;  // the camera shows what is tapped
    bool SpecifyEntrance = false;
    bool Storeable = false;
    bool Sellable = false;

    int NodeCheckerMask() const { return nodeCheckerMask; }
    void SetNodeCheckerMask(int mask);
    /// The rules about its ground.
    const std::vector<const INodeChecker*>& GetNodeCheckers() const;
    void ResetCheckers() { nodeCheckers.reset(); }

private:
    int nodeCheckerMask = -1;  // one bit for each; negative: all
    mutable std::optional<std::vector<const INodeChecker*>> nodeCheckers;
};

/// How much room an entity takes on the map, where its door is, and what taps on it do.
class ComponentMapObjectData final : public ComponentDataOf<ComponentMapObject, ComponentMapObjectSettings> {
public:
    static void Describe(TypeBuilder<ComponentMapObjectData>& type);

    // Copies of the settings, which may change for this one.

    bool IsDynamic = false, UseSafety = false, Storeable = false, Sellable = false, RaiseWhenDrag = true;
    bool UnclickableByNode = false, FocusOnTap = true;

    /// None without a view.
    const Ref<MapObject>& GetMapObject() const { return mapObject; }

    // Size, in cells --------------------------------------------------------------------------------------------------

    /// That of its record.
    Vec3 Size() const { return size; }
    /// With the height of the tent that hides it while it is built.
    Vec3 WorldSize() const { return {size.x, TentHeight(), size.z}; }
    float TentHeight() const { return tentHeight.value_or(size.y); }
    Vec3 GetSize(bool applyFlip) const;
    /// As it stands.
    Vec3 MapSize() const { return GetSize(true); }
    void SetMapSize(Vec3 newSize);

    bool IsFlipped() const { return isFlipped; }
    void SetFlipped(bool flipped, bool applyToMap = true);
    bool IsDraggable() const { return isDraggable; }
    void SetDraggable(bool draggable);

    // Taps ------------------------------------------------------------------------------------------------------------

    /// Each may take a tap over; all are asked, with whether the entity is the current player's.
    Event<bool(bool)> OnSelectFirst;
    static StaticEvent<bool(ComponentMapObjectData&, bool)> OnSelectFirstGlobal;
    /// Nobody has taken it over.
    Event<bool> OnSelectSecond;
    static StaticEvent<ComponentMapObjectData&, bool> OnSelectSecondGlobal;

    /// What a tap on it does.
    void OnObjectSelect();
    /// Of the votes with the highest priority the last one wins. Without votes it can be tapped.
    bool IsClickable() const { return isClickable; }
    void IsClickableSet(const Ref<const Tracked>& blocker, bool clickable, uint8_t priority);
    void IsClickableReset(const Ref<const Tracked>& blocker);

    // Places ----------------------------------------------------------------------------------------------------------

    bool GotEntrance() const { return Settings().SpecifyEntrance; }
    Vec3 EntrancePosition() const;
    /// From where one goes to the entrance.
    Vec3 PreEntrancePosition() const;
    static Vec3 EntrancePosition(Vec3 position, Vec3 entrancePosition, bool isFlipped);
    /// At its edge, or so far from it.
    Vec3 RandomBorderPosition(bool forceFront = false, float offset = 0) const;
    Vec3 RandomInsidePosition() const;
    /// Where one can walk.
    std::vector<Node*> GetAvailiableNodesAround() const;

    // Effects, while there is a view ----------------------------------------------------------------------------------

    void Pump() const;
    void StartSquash(const Ref<SceneObject>& part = {}) const;
    void StopSquash(const Ref<SceneObject>& part = {}) const;

    void OnInit() override;
    void OnViewEnable(SceneObject& shown) override;
    void OnViewDisable() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    friend class MapObject;

    struct ClickableInfo {
        Ref<const Tracked> blocker;
        bool isClickable;
        uint8_t priority;
    };

    void UpdateClickable();
    void ReadSize(Vec3 saved);
    void ReadPosition(Vec3 saved);

    Vec3 size{1, 0.5f, 1};
    std::optional<float> tentHeight;
    Vec3 entrancePosition, preEntrancePosition;
    bool allowOtherPlayerClicks = false;

    Ref<MapObject> mapObject;
    std::optional<Vec3> customMapSize;
    bool isFlipped = false, isFlippedDefault = false;
    bool isDraggable = true;
    bool isClickable = true;
    std::vector<ClickableInfo> votes;  // in the order of arrival
};

}  // namespace Tolvar::SDK
