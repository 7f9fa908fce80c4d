#pragma once

#include "core/config/DataManager.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK {

/// A tile that belongs to tile groups. Rule tiles treat a neighbour of a shared group like themselves.
class IGroupTile {
public:
    virtual ~IGroupTile() = default;
    /// One bit for each entry of `TileExSettings::Groups`.
    virtual int GroupMask() const = 0;
};

/// Names the tile groups. The group at index i has the bit 1 << (i mod 32).
class TileExSettings final : public Settings<TileExSettings> {
public:
    struct GroupInfo {
        static void Describe(TypeBuilder<GroupInfo>& type);

        std::string Name = "Group Name";
        Engine::Color Color = {};
        /// A utility group only marks tiles, and never makes them match.
        bool IsUtilityTag = false;
    };

    static void Describe(TypeBuilder<TileExSettings>& type);

    /// Returns whether the masks share a group that is not a utility group. The shared bits are compared as a signed
    /// number, so bit 31 never matches. Nothing matches until the settings have been loaded.
    static bool CheckGroupMask(int maskLeft, int maskRight) { return (maskLeft & maskRight & cachedTagMask) > 0; }
    /// Returns whether `other` is a group tile that matches `groupMask`.
    static bool SharesGroup(int groupMask, const Asset* other);
    static int BitOfGroup(int index) { return static_cast<int>(1u << (static_cast<unsigned>(index) % 32)); }
    /// Start-up hook that loads and applies the settings.
    static void InitStaticData() { Instance().UpdateStaticData(); }

    int UtilityMask() const { return utilityMask; }
    /// Recomputes the utility mask from `Groups` and applies it.
    void UpdateUtilityMask();
    void UpdateStaticData() const { cachedTagMask = ~utilityMask; }

    void OnLoaded() override { UpdateUtilityMask(); }
    void OnUnloaded() override { cachedTagMask = 0; }

    std::vector<GroupInfo> Groups;

private:
    static inline int cachedTagMask = 0;

    int utilityMask = 0;
};

}  // namespace Tolvar::SDK
