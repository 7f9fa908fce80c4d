#pragma once

#include <optional>
#include <vector>

#include "core/facades/Facade.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// An unlocked area of the map.
struct OpenZone {
    int index = -1;
    /// The area's box in world space.
    Bounds border;
    bool isFrozen = false;
};

/// Knows which parts of the map the player has unlocked. The calls are those of OpenLand.
class IOpenLand {
public:
    virtual ~IOpenLand() = default;
    virtual bool IsOpen(Vec3 point) const = 0;
    virtual std::vector<OpenZone> OpenZones() const = 0;
    virtual std::optional<Vec3> GetVisiblePoint(std::optional<int> areaIndex) const = 0;
    virtual std::optional<Vec3> StartPoint() const = 0;
    virtual Ref<Component> ClosedAreaAt(Vec3 point) const = 0;
    virtual void ShowHighlight(const Ref<Component>& area) = 0;
};

/// Answers questions about unlocked land. Without a provider, the whole map is open and has no areas.
class OpenLand : public Facade<IOpenLand> {
public:
    /// Returns whether the world position `point` is in an unlocked area or in no area at all.
    static bool IsOpen(Vec3 point) { return !provider || provider->IsOpen(point); }
    static std::vector<OpenZone> OpenZones() { return provider ? provider->OpenZones() : std::vector<OpenZone>(); }
    /// Returns a random visible point in the given area. By default the area is a random unlocked one, or any if all
    /// are locked. Returns nothing if there is no such area.
    static std::optional<Vec3> GetVisiblePoint(std::optional<int> areaIndex = {}) {
        return provider ? provider->GetVisiblePoint(areaIndex) : std::nullopt;
    }
    /// Returns where the player's avatar starts, if the scene defines it.
    static std::optional<Vec3> StartPoint() { return provider ? provider->StartPoint() : std::nullopt; }

    /// Returns the area at `point` if it is an ordinary locked area that the player may unlock now, otherwise null.
    static Ref<Component> ClosedAreaAt(Vec3 point) { return provider ? provider->ClosedAreaAt(point) : nullptr; }
    /// Highlights an area that ClosedAreaAt returned. Null hides the highlight.
    static void ShowHighlight(const Ref<Component>& area) {
        if (provider) provider->ShowHighlight(area);
    }
};

}  // namespace Tolvar::SDK
