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

/// A text about an item. In its key, "{0}" stands for the item's name and "{1}" for that of who makes it.
struct ItemDescription {
    static void Describe(TypeBuilder<ItemDescription>& type);

    enum class Type : uint8_t { info, info_use };
    using Map = std::map<Type, ItemDescription>;

    std::string Tag;
    Ref<Sprite> Icon;
};

/// What the player reads about an item: what itself says, or else its folder, or else "{0}_info" and "{0}_info_use".
class ExItemDescription {
public:
    struct Text {
        std::string text;
        Ref<Sprite> icon;
    };
    /// Who makes it, by its id; the last answer counts.
    static StaticEvent<Ref<DatabaseEntry>(int)> GetParentEntry;

    static Text GetDecription(const ItemData& data, ItemDescription::Type type);
    static std::string GetDescriptionTag(const ItemData& data, ItemDescription::Type type);
};

}  // namespace Tolvar::SDK
