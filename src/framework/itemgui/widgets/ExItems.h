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

    /// Closes all windows and shows the nearest instance of an entity, or a producer of an item. If there is none on
    /// the map, shows it in the shop.
    static void ShowProducerDefault(const Ref<DatabaseEntry>& entry);
};

}  // namespace Tolvar::SDK
