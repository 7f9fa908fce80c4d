#pragma once

#include "engine/types/TypeBuilder.h"
#include "land/overlays/OverlayHandles.h"

namespace Tolvar::SDK {

/// The part of an overlay class that exists once for each class: its ignored areas, and its names for the handles.
template<class Overlay>
class LockOverlayOf : public LockOverlay {
    template<class Handle, const char* const& HandleName>
    class Named final : public Handle {
    public:
        static void Describe(TypeBuilder<Named>& type) {
            type.Name((std::string(Overlay::StoredName) + '+' + HandleName).c_str()).template Base<Handle>();
        }
    };
    static constexpr const char *DefaultName = "Default", *ParticlesName = "Particles", *FadeName = "TileAnimation";

public:
    using Default = Named<ModificationHandle, DefaultName>;
    using Particles = Named<OverlayParticles, ParticlesName>;
    using TileAnimation = Named<OverlayTileAnimation, FadeName>;

    /// Erases the tiles of these cells and keeps them empty while `key` lives. It replaces the cells of the same key.
    static void IgnoredAreaAdd(std::span<const Cell> positions, const Ref<const Tracked>& key, bool animated) {
        ignored.Add(positions, key, animated, instance.Get());
    }
    static void IgnoredAreaRemove(const Ref<const Tracked>& key, bool animated) {
        ignored.Remove(key, animated, instance.Get());
    }

    void OnCreate() override {
        LockOverlay::OnCreate();
        instance = this;
    }

private:
    const IgnoredAreas& Ignored() const override { return ignored; }

    static inline constinit Ref<LockOverlay> instance;
    static inline IgnoredAreas ignored;
};

/// The overlay of `MapLocking`, whose cells the reveal opens.
class MapLockingTilemap final : public LockOverlayOf<MapLockingTilemap> {
public:
    static constexpr const char* StoredName = "Tolvar.SDK.World.Locking.MapLockingTilemap";
    static void Describe(TypeBuilder<MapLockingTilemap>& type) { type.Name(StoredName).Base<LockOverlay>(); }

    void OnStart() override;

private:
    std::optional<NodeFlags> FlagsAt(Cell position) const override;
};

/// The overlay of `AreaLocking`, whose cells follow the purchasable areas.
class AreaTilemap final : public LockOverlayOf<AreaTilemap> {
public:
    static constexpr const char* StoredName = "Tolvar.SDK.World.Locking.AreaTilemap";
    static void Describe(TypeBuilder<AreaTilemap>& type) { type.Name(StoredName).Base<LockOverlay>(); }

    void OnStart() override;

private:
    std::optional<NodeFlags> FlagsAt(Cell position) const override;
    void InitGrid() override;
};

}  // namespace Tolvar::SDK
