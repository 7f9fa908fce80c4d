#pragma once

#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "gui/lists/GUIList.h"
#include "itemgui/production/UIFeedBase.h"
#include "itemgui/TestItemGui.h"
#include "itemgui/widgets/DragItemPrefab.h"

namespace Tolvar::SDK {

/// A town with fields and a bakery, and the parts of a production panel.
class TestPanel : public TestItemGui {
public:
    explicit TestPanel(const std::string& records = Producers, void (*registerTypes)() = RegisterItemGuiTypes)
        : TestItemGui(records, registerTypes) {
        Part<Image>("#icon");
        parts["#card"] = &Add<DragItemPrefab>(R"({"Image": "#icon"})");
        Fill(Part<GUIList>("#list"), R"({"prefab": "#card"})");
    }

    /// Creates an entity and its view.
    template<class T = EntityProducer>
    T& Build(std::string_view record, Vec3 position = {}) {
        EntityBase& made = Make(record, position);
        Step(3);
        return dynamic_cast<T&>(made);
    }
    static ComponentJobQueueData& JobsOf(const EntityBase& entity) { return *entity.GetData<ComponentJobQueueData>(); }
    static double Count(std::string_view item) { return Items().ItemCount(Record(item)->ID()); }
    static const Ref<ItemData>& Record(std::string_view item) { return TestItems::Record(item); }

    /// Passes the pointer over `entity` during a drag. Returns whether the panel applied the drag to it.
    static bool PassOver(UIFeedBase& panel, const EntityBase& entity, int recipeId) {
        struct Access : UIFeedBase {
            using UIFeedBase::DragHandle;
        };
        return (panel.*&Access::DragHandle)(*entity.ViewGameObject(), recipeId);
    }

    /// Drags a card over the entities and lets it go.
    static void SweepOver(UIFeedBase& panel, int recipeId, const std::vector<const EntityBase*>& entities) {
        DragItemPrefab::OnDragStart.Raise(recipeId);
        for (const EntityBase* entity : entities) PassOver(panel, *entity, recipeId);
        DragItemPrefab::OnDragEnd.Raise(recipeId, false);
    }

    /// Formats the panel's cards as "bread, axe". A basket is shown as "-".
    std::string Cards() const {
        std::string names;
        for (const Ref<DragItemPrefab>& card : static_cast<GUIList&>(*parts.at("#list")).Items<DragItemPrefab>()) {
            names += (names.empty() ? "" : ", ") + (card->Entry() ? card->Entry()->Name() : "-");
        }
        return names;
    }

private:
    static constexpr const char* Producers = R"({
        "factories/": {
            "settings": {"category": "factories", "behaviour": "EntityProducer"},
            "bakery": {"id": 1, "view": "views/house", "components": {"JOB": {
                "recipeList": [{"item": "items#bread", "components": ["items#wood 2"], "time": 60}],
                "queueSlotsBasic": 2, "queueSlotsMax": 4}}}
        },
        "fields/": {
            "settings": {"category": "fields"},
            "field": {"id": 6, "view": "views/house", "behaviour": {"type": "EntityFarm"}, "components": {"JOB": {
                "recipeList": [{"item": "items#candy", "components": ["items#wood 2"], "time": 10}],
                "queueSlotsBasic": 1, "queueSlotsMax": 1}}}
        }
    })";
};

}  // namespace Tolvar::SDK
