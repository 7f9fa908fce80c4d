/*
 * Keeps the mask that takes utility groups out of all group matching, and tests a tile against a
 * mask.
 */
#include "world/tiles/TileExSettings.h"

namespace Tolvar::SDK {

void TileExSettings::GroupInfo::Describe(TypeBuilder<GroupInfo>& type) {
    type.Field("Name", &GroupInfo::Name)
        .Field("Color", &GroupInfo::Color)
        .Field("IsUtilityTag", &GroupInfo::IsUtilityTag);
}

void TileExSettings::Describe(TypeBuilder<TileExSettings>& type) {
    type.Name("Tolvar.SDK.Tilemaps.TileExSettings").Base<Asset>().Field("Groups", &TileExSettings::Groups);
}

bool TileExSettings::SharesGroup(int groupMask, const Asset* other) {
    // Refuses an empty mask, and also one with bit 31 set, which is negative as a signed number.
    if (groupMask < 1) return false;
    const auto* grouped = dynamic_cast<const IGroupTile*>(other);
    return grouped != nullptr && CheckGroupMask(groupMask, grouped->GroupMask());
}

void TileExSettings::UpdateUtilityMask() {
    utilityMask = 0;
    for (size_t i = 0; i < Groups.size(); ++i) {
        // Indices 32 apart share a bit, so a utility tag on group 32 also mutes group 0.
        if (Groups[i].IsUtilityTag) utilityMask |= BitOfGroup(static_cast<int>(i));
    }
    UpdateStaticData();
}

}  // namespace Tolvar::SDK
