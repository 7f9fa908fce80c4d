#pragma once

#include <map>
#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/objects/Ref.h"
#include "engine/types/Type.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

class DatabaseEntry;
class ItemData;

/// A description of an item. In its key, "{0}" is replaced by the item's name and "{1}" by its producer's name.
struct ItemDescription {
    static void Describe(TypeBuilder<ItemDescription>& type);

    enum class Type : uint8_t { info, info_use };
    using Map = std::map<Type, ItemDescription>;

    std::string Tag;
    Ref<Sprite> Icon;
};

/// Looks up an item's descriptions: its own, else its category's, else the keys "{0}_info" and "{0}_info_use".
class ExItemDescription {
public:
    struct Text {
        std::string text;
        Ref<Sprite> icon;
    };
    /// Raised with an item id to find the item's producer. The last listener's result is used.
    static StaticEvent<Ref<DatabaseEntry>(int)> GetParentEntry;

    static Text GetDecription(const ItemData& data, ItemDescription::Type type);
    static std::string GetDescriptionTag(const ItemData& data, ItemDescription::Type type);
};

}  // namespace Tolvar::SDK
