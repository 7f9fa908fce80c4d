#pragma once

#include "core/config/DataManager.h"
#include "core/enums/IEnumDictionary.h"
#include "world/map/Node.h"

namespace Tolvar::SDK {

/// The settings for each kind of ground.
class MapSettings final : public Settings<MapSettings> {
public:
    static void Describe(TypeBuilder<MapSettings>& type);

    struct TagSettings {
        static void Describe(TypeBuilder<TagSettings>& type);
        bool Walkable = true;
        Engine::Color Color;
    };

    /// Returns null for ground that has no settings. Such ground is not walkable and is drawn in magenta.
    static const TagSettings* GetSettings(Node::Tag tag);
    static bool IsWalkable(Node::Tag tag);
    static Color GetColor(Node::Tag tag);

private:
    IEnumDictionary<Node::Tag, TagSettings> tagSettings;
};

}  // namespace Tolvar::SDK
