#pragma once

#include <map>

#include "engine/scene/SceneObject.h"
#include "gathering/clickers/ClickerGroup.h"
#include "itemgui/widgets/ExItems.h"

namespace Tolvar::SDK {

class ClickerArea;
class EntityClicker;
class ItemData;

/// Holds the scene's clicker groups, puts their clickers on the map and pays for taps on them. A scene has at most one.
class ClickerManager final : public Component {
public:
    static void Describe(TypeBuilder<ClickerManager>& type);

    struct Click {
        ClickerGroup& group;
        // One of these two is set.
        const ClickerObjectInfo* info;
        EntityClicker* entity;
        Ref<SceneObject> object;
    };
    /// Asked before a tap is accepted; all listeners must return true.
    static StaticEvent<bool(const Click&)> OnClicked;

    static const Ref<ClickerManager>& Instance() { return instance; }

    /// The template for descriptions that name none.
    Ref<ClickerObject> DefaultObject;

    // Taps. These pay the group's drop and spend one tap of its budget, or return false if the tap is refused. --------

    bool DoClick(ClickerObject& object);
    bool DoClick(EntityClicker& entity);

    // Activation fills the map with as many clickers as a group's conditions and budget allow. ------------------------

    void Activate();
    void Activate(EntityGroup& group);
    void Activate(PrefabGroup& group);
    /// These activate the group of a record or an entity.
    void Activate(const EntityData& record);
    void Activate(const EntityClicker& entity);
    void ActivateAuto(ClickerGroup& group);
    /// Spawns one object in a random area of the group.
    void ActivateOne(PrefabGroup& group);
    /// Returns whether the group is unlocked. A group that only lacks its quest is activated when that begins.
    bool CheckConditions(ClickerGroup& group);
    static void Deactivate(ClickerGroup& group) { group.Usages = std::max(group.Usages - 1, 0); }

    // Look-ups --------------------------------------------------------------------------------------------------------

    const std::vector<Ref<ClickerArea>>& Areas() const { return areas; }
    /// Returns the area with this index, or null.
    Ref<ClickerArea> operator[](int index) const;
    int GetNextId() { return ++maxId; }

    Ref<EntityGroup> FindGroup(const EntityData& record) const;
    /// Returns the group of class T with this index, or null.
    template<class T = ClickerGroup>
    Ref<T> FindGroup(int index) const {
        for (const Ref<ClickerGroup>& group : allGroups) {
            if (T* found = dynamic_cast<T*>(group.Get()); found != nullptr && found->Index() == index) return found;
        }
        return nullptr;
    }
    /// Returns the spawn areas of the group with this index. A stored link to a missing area is null.
    std::vector<Ref<ClickerArea>> GetSpawner(int index) const;
    int GetMaxCount(const EntityData& record) const;
    /// Returns the indexes of the groups that drop the item, entity groups first. `item` may be null.
    std::vector<int> FindProducer(const Ref<ItemData>& item) const;
    /// Like FindProducer, but prefers the stored table.
    std::vector<int> GetProducer(int itemId) const;

    /// Returns the scene objects of the groups' clickers. With `readyOnly`, entity groups are left out.
    std::vector<Ref<SceneObject>> GetGroupEntities(const std::vector<int>& indexes, bool readyOnly) const;
    /// Does the same for the groups that drop `item`.
    std::vector<Ref<SceneObject>> GetGroupEntities(const ItemData& item, bool readyOnly) const;
    /// Returns the entities of the group that `record` belongs to.
    std::vector<Ref<EntityClicker>> GetGroupEntities(const EntityData& record) const;
    static std::vector<Ref<EntityClicker>> GetGroupEntities(const EntityGroup& group);
    static std::vector<Ref<ClickerObject>> GetGroupEntities(const PrefabGroup& group);

    /// Shows a toast that counts down to the return of the group's next tap. Does nothing if none is spent.
    static Routine<> ShowAppearTimer(Ref<PrefabGroup> group);

    // Design tools call these before they store the scene. What a scene doesn't store is derived when it is loaded. ---

    /// Fills the table "producers" for all items.
    void FindProducers();
    /// Writes the links from records to groups and from groups to areas, and the areas' own settings.
    void StoreLinks();

    void OnCreate() override;
    void OnStart() override;

private:
    struct Producer {
        static void Describe(TypeBuilder<Producer>& type);
        std::vector<int> List;  // The indexes of the groups.
    };
    struct TempLinkElem {
        static void Describe(TypeBuilder<TempLinkElem>& type);
        int GroupId = -1;
        std::vector<int> AreaId;
    };

    void InitGroups();
    void InitAreas();
    void LinkGroups();
    void LinkAreas();
    /// Like FindGroup, but logs a warning if there is no group.
    Ref<EntityGroup> RequireGroup(const EntityData& record) const;
    bool Accept(const Click& click);
    Routine<> RespawnLater(Ref<PrefabGroup> group);
    void TryLaunch();
    void DoClear();
    void AddProducers(ExItems::ProducerSearch& search);

    static constinit Ref<ClickerManager> instance;

    // Read from the data file.
    std::vector<Shared<EntityGroup>> groups;
    std::vector<Shared<PrefabGroup>> temps;
    std::vector<Ref<ClickerArea>> areas;  // Those below this object are added.
    int maxId = -1, maxGroup = 0;         // The highest indexes of areas and groups that have been given out.
    std::vector<Producer> producers;      // By item id.
    std::vector<Ref<EntityData>> groupLinksKeys;
    std::vector<int> groupLinksValues;  // Positions in `groups`.
    std::vector<TempLinkElem> tempsLinksSaved;

    std::vector<Ref<ClickerGroup>> allGroups;
    std::vector<Ref<ClickerGroup>> subscribed;  // The groups that wait for their quest.
    std::vector<std::pair<Ref<EntityData>, Ref<EntityGroup>>> groupLinks;
    std::map<int, std::vector<Ref<ClickerArea>>> group2Areas;  // By group index. A broken link is null.
};

}  // namespace Tolvar::SDK
