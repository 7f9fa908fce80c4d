#pragma once

#include <string>
#include <vector>

#include "core/database/DatabaseEntry.h"
#include "engine/events/Event.h"

namespace Engine {
class SceneObject;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityData;
class ItemData;

/// Shows the player where to get a missing item or entity.
class ExItems {
public:
    /// The kinds of source, as bits.
    enum class ProducerType {
        Entity = 1,
        Clicker = 2,
        SpawnZone = 4,
        EntitiesWithTasks = 16,
        Achievement = 32,
        Clearable = 64,
        Everything = 119
    };

    struct Producer {
        Ref<SceneObject> Object;
        ProducerType Type;
        Ref<Sprite> Icon = {};
    };
    struct ProducerSearch {
        int itemId;
        ProducerType types;
        /// Listeners append their sources of the wanted types.
        std::vector<Producer> found = {};
        /// A listener may set a localised text to show in place of the default one if nothing is found.
        std::string notFoundMessage = {};
    };
    /// Raised when no building on the map produces an item, so that features can add sources such as clickers.
    static StaticEvent<ProducerSearch&> OnFindProducers;

    /// Returns the records that have a recipe for the item.
    static std::vector<Ref<EntityData>> GetProducerTypes(const Ref<ItemData>& item);
    /// Returns the marked entities and the producers on the map or, if there are none, all other sources.
    static std::vector<Producer> GetProducers(const Ref<ItemData>& item, ProducerType types);

    /// Shows the nearest source of the item. If there is none, shows a producer in the shop, or else a message.
    static void ShowProducerDefault(const Ref<ItemData>& item, ProducerType types);
    /// Closes all windows and, in the next frame, shows a source of an item or the nearest entity of a record.
    static void ShowProducerDefault(const Ref<DatabaseEntry>& entry);
};

}  // namespace Tolvar::SDK
