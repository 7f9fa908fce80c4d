#include "engine/drawing/DrawList.h"

#include <algorithm>
#include <compare>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Drawable.h"
#include "engine/drawing/SortGroup.h"
#include "engine/math/Rounding.h"

namespace Engine {

namespace {

/// The sort key of a drawable; lower keys are drawn first.
struct Key {
    SortingLayer layer;
    int order, queue, nearness;

    auto operator<=>(const Key&) const = default;
};

struct Entry {
    Key key;  // of the outermost group, if it is in one
    Drawable* drawable;
};

Key KeyOf(const Sortable& sortable, int queue, Vec3 axis) {
    // Depth is rounded, so that objects on one map diagonal tie and are ordered by the tree.
    constexpr float StepsPerUnit = 1000;
    const Matrix4& world = sortable.GetObject().ToWorld();
    const float depth = Dot(axis, {world.m[12], world.m[13], world.m[14]});
    return {sortable.GetSortingLayer(), sortable.SortingOrder(), queue, -RoundToInt(depth * StepsPerUnit)};
}

/// Orders drawables with equal keys: members of one group, or those at the same depth.
class TieBreak {
public:
    explicit TieBreak(Vec3 newAxis) : axis(newAxis) {}

    bool operator()(const Drawable* first, const Drawable* second) const {
        // Find the two siblings to compare: the drawables themselves or groups that enclose them.
        const Sortable *a = first, *b = second;
        while (b->Group() != a->Group()) {
            b = b->Group();
            if (b != nullptr) continue;
            a = a->Group();
            b = second;
        }
        if (first->Group() != nullptr || second->Group() != nullptr) {
            const Key keyOfA = KeyOf(*a, a == first ? first->Queue() : 0, axis);
            const Key keyOfB = KeyOf(*b, b == second ? second->Queue() : 0, axis);
            if (keyOfA != keyOfB) return keyOfA < keyOfB;
        }
        if (&a->GetObject() != &b->GetObject()) return a->GetObject().IsBefore(b->GetObject());
        const auto components = a->GetObject().Components();
        return std::ranges::find(components, a) < std::ranges::find(components, b);
    }

private:
    Vec3 axis;
};

// The test is conservative for perspective cameras: it never culls anything visible.
bool IsSeen(const Bounds& box, const Matrix4& sight) {
    const auto& m = sight.m;
    const auto reach = [&](int row) {
        return (std::abs(m[row]) * box.size.x + std::abs(m[row + 4]) * box.size.y + std::abs(m[row + 8]) * box.size.z) /
               2;
    };
    const Vec3 middle = sight.Point(box.center);
    const float edge = m[3] * box.center.x + m[7] * box.center.y + m[11] * box.center.z + m[15] + reach(3);
    return std::abs(middle.x) <= edge + reach(0) && std::abs(middle.y) <= edge + reach(1) &&
           std::abs(middle.z) <= edge + reach(2);
}

}  // namespace

std::span<Drawable* const> DrawList::For(const Camera& camera) {
    const uint64_t changesNow = SceneObject::ChangesOfAll() + Sortable::Changes();
    if (changes == changesNow && sight == camera.ViewProjection()) return drawables;
    changes = changesNow;
    sight = camera.ViewProjection();

    const Vec3 axis = camera.SortAxis();
    static std::vector<Entry> entries;  // kept from frame to frame, so that none allocates
    entries.clear();
    for (Drawable* drawable : Drawable::All()) {
        if (!camera.Sees(drawable->GetObject().Layer()) || !IsSeen(drawable->WorldBounds(), sight)) continue;
        const SortGroup* outermost = drawable->Group();
        while (outermost != nullptr && outermost->Group() != nullptr) outermost = outermost->Group();
        entries.push_back(
            {outermost != nullptr ? KeyOf(*outermost, 0, axis) : KeyOf(*drawable, drawable->Queue(), axis), drawable});
    }
    std::ranges::sort(entries, [tieBreak = TieBreak(axis)](const Entry& a, const Entry& b) {
        const auto order = a.key <=> b.key;
        return order != 0 ? order < 0 : tieBreak(a.drawable, b.drawable);
    });
    drawables.resize(entries.size());
    std::ranges::transform(entries, drawables.begin(), &Entry::drawable);
    return drawables;
}

}  // namespace Engine
