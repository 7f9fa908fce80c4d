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

/// The component kind that gives entities a position and a footprint on the map.
class ComponentMapObject final : public ComponentControllerOf<ComponentMapObjectSettings, ComponentMapObjectData> {
public:
    static void Describe(TypeBuilder<ComponentMapObject>& type);

    std::string_view NameShort() const override { return "MAP"; }
    std::string_view NameFull() const override { return "Map Object"; }
    std::vector<const Type*> GetRequiredComponents() const override;

    /// These return the record's size in cells, or its box. The result is empty for a record that has no footprint.
    static std::optional<Vec3> GetSize(const EntityData& data);
    static std::optional<Vec3> GetSize(const EntityBase& entity);
    static std::optional<Bounds> GetBounds(const EntityData& data, Vec3 position, bool isFlipped);
    static std::optional<Bounds> GetBounds(const EntityBase& entity, bool isFlipped);
};

class ComponentMapObjectSettings final : public ComponentSettings {
public:
    static void Describe(TypeBuilder<ComponentMapObjectSettings>& type);

    bool IsDynamic = false;  // The entity moves around and occupies no cells.
    bool UseSafety = false;  // Nothing may be placed close to the entity.
    bool Draggable = true;
    bool RaiseWhenDrag = true;
    bool UnclickableByNode = false;
    bool FocusOnTap = true;  // A tap moves the camera to the entity.
    bool SpecifyEntrance = false;
    bool Storeable = false;
    bool Sellable = false;

    int NodeCheckerMask() const { return nodeCheckerMask; }
    void SetNodeCheckerMask(int mask);
    /// Returns the placement rules selected by the mask.
    const std::vector<const INodeChecker*>& GetNodeCheckers() const;
    void ResetCheckers() { nodeCheckers.reset(); }

private:
    int nodeCheckerMask = -1;  // One bit per rule; a negative mask selects all rules.
    mutable std::optional<std::vector<const INodeChecker*>> nodeCheckers;
};

/// An entity's footprint on the map, its entrance and its tap handling.
class ComponentMapObjectData final : public ComponentDataOf<ComponentMapObject, ComponentMapObjectSettings> {
public:
    static void Describe(TypeBuilder<ComponentMapObjectData>& type);

    // Initialised from the folder's settings; they can be changed for each entity.

    bool IsDynamic = false, UseSafety = false, Storeable = false, Sellable = false, RaiseWhenDrag = true;
    bool UnclickableByNode = false, FocusOnTap = true;

    const ComponentMapObjectSettings& Settings() const {
        return usedSettings ? *usedSettings : ComponentDataOf::Settings();
    }
    /// Applies `settings` in place of those of the entity's own folder.
    void UseSettings(const ComponentMapObjectSettings& settings);

    /// Returns null while the entity has no view.
    const Ref<MapObject>& GetMapObject() const { return mapObject; }

    // Size, in cells --------------------------------------------------------------------------------------------------

    /// The size defined in the record.
    Vec3 Size() const { return size; }
    /// The size with the construction tent's height as its y component.
    Vec3 WorldSize() const { return {size.x, TentHeight(), size.z}; }
    float TentHeight() const { return tentHeight.value_or(size.y); }
    Vec3 GetSize(bool applyFlip) const;
    /// The current size on the map, with flipping applied.
    Vec3 MapSize() const { return GetSize(true); }
    void SetMapSize(Vec3 newSize);

    bool IsFlipped() const { return isFlipped; }
    void SetFlipped(bool flipped, bool applyToMap = true);
    bool IsDraggable() const { return isDraggable; }
    void SetDraggable(bool draggable);

    // Taps ------------------------------------------------------------------------------------------------------------

    /// Raised first on a tap. Every listener is called, and any of them can consume the tap by returning true. The
    /// argument says whether the entity belongs to the current player.
    Event<bool(bool)> OnSelectFirst;
    static StaticEvent<bool(ComponentMapObjectData&, bool)> OnSelectFirstGlobal;
    /// Raised if no listener of the events above consumed the tap.
    Event<bool> OnSelectSecond;
    static StaticEvent<ComponentMapObjectData&, bool> OnSelectSecondGlobal;

    /// Handles a tap on the entity and raises the events above.
    void OnObjectSelect();
    /// Whether the entity accepts taps. Callers vote with `IsClickableSet`: the highest priority wins, and the latest
    /// vote breaks a tie. Without votes the entity is clickable.
    bool IsClickable() const { return isClickable; }
    void IsClickableSet(const Ref<const Tracked>& blocker, bool clickable, uint8_t priority);
    void IsClickableReset(const Ref<const Tracked>& blocker);

    // Positions -------------------------------------------------------------------------------------------------------

    bool GotEntrance() const { return Settings().SpecifyEntrance; }
    Vec3 EntrancePosition() const;
    /// The point from which units approach the entrance.
    Vec3 PreEntrancePosition() const;
    static Vec3 EntrancePosition(Vec3 position, Vec3 entrancePosition, bool isFlipped);
    /// Returns a random point on the footprint's border, or `offset` units away from it.
    Vec3 RandomBorderPosition(bool forceFront = false, float offset = 0) const;
    Vec3 RandomInsidePosition() const;
    /// Returns the walkable map nodes around the entity.
    std::vector<Node*> GetAvailiableNodesAround() const;

    // Effects; they do nothing without a view -------------------------------------------------------------------------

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

    Ref<const ComponentMapObjectSettings> usedSettings;
    Ref<MapObject> mapObject;
    std::optional<Vec3> customMapSize;
    bool isFlipped = false, isFlippedDefault = false;
    bool isDraggable = true;
    bool isClickable = true;
    std::vector<ClickableInfo> votes;  // Oldest first.
};

}  // namespace Tolvar::SDK
