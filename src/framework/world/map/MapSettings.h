#pragma once

#include <map>

#include "core/config/DataManager.h"
#include "world/map/Node.h"

namespace Tolvar::SDK {

/// What designers say of each kind of ground.
class MapSettings final : public Settings<MapSettings> {
public:
    static void Describe(TypeBuilder<MapSettings>& type);

    struct TagSettings {
        static void Describe(TypeBuilder<TagSettings>& type);
        bool Walkable = true;
        Engine::Color Color;
    };

    /// Null for ground of which they say nothing. Nobody walks there, and it is magenta.
    static const TagSettings* GetSettings(Node::Tag tag);
    static bool IsWalkable(Node::Tag tag);
    static Color GetColor(Node::Tag tag);

private:
    std::map<Node::Tag, TagSettings> tagSettings;
};

}  // namespace Tolvar::SDK
