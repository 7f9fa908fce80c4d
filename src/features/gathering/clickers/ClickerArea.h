#pragma once

#include <optional>

#include "engine/scene/SceneObject.h"
#include "gathering/clickers/ClickerGroup.h"

namespace Tolvar::SDK {

/// Spawns the objects of one or more clicker groups, one every few seconds, until it is full.
class ClickerArea final : public Component {
public:
    static void Describe(TypeBuilder<ClickerArea>& type);

    struct SpawnBox {
        static void Describe(TypeBuilder<SpawnBox>& type);

        Vec3 center, size;  // In world space.
    };

    /// Where this area spawns the objects of one group.
    struct ClickerGroup {
        static void Describe(TypeBuilder<ClickerGroup>& type);

        int GroupIndex = -1;
        /// If there are any boxes, the settings below are ignored.
        std::vector<SpawnBox> Colliders;
        /// Spawn at a visible point of the open land, instead of anywhere in a random open map area.
        bool SpawnOnVisiblePoint = false;
        /// The index of a map area that is never used, or -1.
        int DisabledArea = -1;
        Ref<ClickerArea> Owner = {};

        /// Returns the object group that `GroupIndex` names, or null while the area has no manager.
        Ref<PrefabGroup> Group() const;
        void SetGroup(const Ref<PrefabGroup>& group) { GroupIndex = group ? group->Index() : -1; }
        /// Chooses the box for the next object. Returns nothing if there is no suitable open land.
        std::optional<Bounds> GetCollider() const;
    };

    /// The form in which design tools store a ClickerGroup.
    struct Savedata {
        static void Describe(TypeBuilder<Savedata>& type);

        int GroupIndex = -1;
        std::vector<SpawnBox> Colliders;
        int DisabledArea = -1;
        bool GotDisabledArea = false, SpawnOnVisiblePoint = false;
    };

    const std::vector<ClickerGroup>& Groups() const { return groups; }
    /// Writes the groups to "groupIndexes". Design tools call it before they store the scene.
    void StoreGroups();

    const Ref<ClickerManager>& Owner() const { return owner; }
    /// Also takes an index from the manager if the area has none, and restores the stored groups if there are any.
    void SetOwner(ClickerManager& manager);
    int Index() const { return index; }
    /// Returns the number of objects that are waiting for a tap.
    int Count() const { return static_cast<int>(objects.size()); }
    bool Serves(int groupIndex) const;

    /// Spawns one object of the group now, or starts to fill the area with all groups that were ever activated.
    void Activate(int groupIndex, bool onlyOne);
    /// Frees the place of a collected object.
    void Deactivate(ClickerObject& object);
    /// Removes all objects without an effect.
    void Clear();

private:
    /// One kind of object that may be spawned.
    struct ParsedInfo {
        ClickerGroup settings;
        Ref<PrefabGroup> group;
        ClickerObjectInfo info;
    };

    void AddCandidates(int groupIndex);
    bool IsFull() const { return Count() >= maxCount; }
    Routine<> Fill();
    bool TrySpawn(const ParsedInfo& candidate);
    Vec3 FindSpot(const Bounds& box) const;

    // Read from the data file.
    int index = -1;
    int maxCount = 5;
    std::vector<ClickerGroup> groups;
    std::vector<Savedata> groupIndexes;

    Ref<ClickerManager> owner;
    std::vector<ParsedInfo> candidates;
    std::vector<Ref<ClickerObject>> objects;
    RoutineRef<> activationRoutine;
};

}  // namespace Tolvar::SDK
