#pragma once

#include "core/config/SceneData.h"
#include "entities/components/ComponentsManager.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/Types.h"
#include "items/TestItems.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {

/// A player with an empty town, a few kinds of entities and the items of TestItems.
class TestEntities : public TestItems, public TestPlayer {
public:
    static constexpr const char* Records = R"({
        "buildings/": {
            "settings": {"category": "buildings"},
            "house": {"id": 1, "view": "views/house"},
            "mill": {"id": 2, "view": "views/house"}
        },
        "nature/": {
            "settings": {"category": "nature"},
            "tree": {"id": 5, "view": "views/tree"},
            "hole": {"id": 6}
        }
    })";

    /// `records` replaces the default records above. `registerOthers` registers the classes that they name and any
    /// test-only components.
    explicit TestEntities(const std::string& records = Records, void (*registerOthers)() = nullptr)
        : TestPlayer({}, Prepare(*this, records, registerOthers)) {
        Fill(SceneObject::Create("scene").Add<SceneData>(), R"({"key": "town"})");
    }

    static PlayerEntities& Registry() { return *PlayerEntities::Current(); }
    static const Ref<EntityData>& Record(std::string_view name) {
        return EntityDatabase::Instance()->Get(EntityDatabase::Instance()->Get(name)->ID());
    }
    /// Creates an entity. Its view appears two frames later, or when ViewObjectCreate is called.
    static EntityBase& Make(std::string_view record, Vec3 position = {}, const EntityCreation& creation = {}) {
        return *EntityBase::Create(Record(record), position, creation);
    }

private:
    using Register = void (*)();

    // Runs before the player is created, because profile components look up the entity component kinds.
    static Register Prepare(const TestItems& content, const std::string& records, Register registerOthers) {
        content.Write("DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["items", "entities"]})");
        content.Write("entities.json", R"({"type": "Tolvar.SDK.EntityDatabase", "records": )" + records + "}");
        content.Write("views/house.json", R"({"object": {"name": "house", "children": [{"name": "walls"}]}})");
        content.Write("views/builder.json", R"({"object": {"key": "root", "components": [
            {"type": "BuilderTentViewController", "container": "#tents", "tentPrefabs": ["#small", "#square", "#long"]}],
            "children": [{"key": "tents"},
                {"key": "small", "active": false, "components": [{"type": "TentPrefabController"}]},
                {"key": "square", "active": false, "components": [{"type": "TentPrefabController", "defaultSize": [2, 1, 2]}]},
                {"key": "long", "active": false, "components": [{"type": "AnimatorEventReciever", "key": "events"},
                    {"type": "TentPrefabController", "defaultSize": [3, 1, 1], "eventReceiver": "#events"}]}]}})");
        content.Write("views/tree.json", R"({"object": {"name": "tree"}})");
        others = registerOthers;
        return [] {
            RegisterEntityTypes();
            if (others != nullptr) others();
        };
    }

    static inline Register others = nullptr;
};

}  // namespace Tolvar::SDK
