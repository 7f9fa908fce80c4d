/*
 * Registers the ground settings as fields of an asset and answers lookups by tag, with fallbacks
 * for tags that have no entry.
 */
#include "world/map/MapSettings.h"

namespace Tolvar::SDK {

void MapSettings::TagSettings::Describe(TypeBuilder<TagSettings>& type) {
    type.Field("Walkable", &TagSettings::Walkable).Field("Color", &TagSettings::Color);
}

void MapSettings::Describe(TypeBuilder<MapSettings>& type) {
    type.Name("Tolvar.SDK.World.MapSettings").Base<Asset>().Field("tagSettings", &MapSettings::tagSettings);
}

// The result points into the shared dictionary, so it is not a copy to keep.
const MapSettings::TagSettings* MapSettings::GetSettings(Node::Tag tag) {
    const auto& all = Instance().tagSettings;
    const auto found = all.find(tag);
    return found != all.end() ? &found->second : nullptr;
}

bool MapSettings::IsWalkable(Node::Tag tag) {
    const TagSettings* settings = GetSettings(tag);
    // An entry is walkable by default, whereas a missing entry is not.
    return settings != nullptr && settings->Walkable;
}

Color MapSettings::GetColor(Node::Tag tag) {
    const TagSettings* settings = GetSettings(tag);
    return settings != nullptr ? settings->Color : Engine::Color{1, 0, 1, 1};
}

}  // namespace Tolvar::SDK
