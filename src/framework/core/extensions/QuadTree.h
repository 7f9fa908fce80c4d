#pragma once

#include <algorithm>
#include <concepts>
#include <utility>
#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK {

template<class T>
concept IHasRectangle = requires(const T& item) {
    { item.Rect() } -> std::convertible_to<Rectangle>;
};

/// A spatial index of rectangles. Each item is kept in the smallest node that contains it.
template<IHasRectangle T>
class QuadTree {
public:
    static constexpr size_t MAX_OBJECTS_PER_NODE = 2;

    explicit QuadTree(const Rectangle& area) : rect(area) {}

    const Rectangle& QuadRect() const { return rect; }
    /// Returns the items of this node alone.
    const std::vector<T>& Objects() const { return objects; }
    /// Returns no nodes or four: top left, top right, bottom left and bottom right, where the top has the smaller y.
    const std::vector<QuadTree>& Children() const { return children; }
    int Count() const {
        int count = static_cast<int>(objects.size());
        for (const QuadTree& child : children) count += child.Count();
        return count;
    }

    /// Ignores an item that lies outside the tree.
    void Insert(T item) {
        if (rect.Overlaps(item.Rect())) Place(std::move(item));
    }
    void Delete(const T& item) {
        if (const auto found = std::ranges::find(objects, item); found != objects.end()) {
            objects.erase(found);
        } else {
            for (QuadTree& child : children) child.Delete(item);
        }
        if (std::ranges::all_of(children, [](const QuadTree& child) { return child.Count() == 0; })) children.clear();
    }
    void Clear() { *this = QuadTree(rect); }

    /// Appends the items that overlap `area`; touching doesn't count.
    void GetObjects(const Rectangle& area, std::vector<T>& results) const {
        if (ContainsRect(area, rect)) return GetAllObjects(results);
        if (!area.Overlaps(rect)) return;
        for (const T& item : objects) {
            if (area.Overlaps(item.Rect())) results.push_back(item);
        }
        for (const QuadTree& child : children) child.GetObjects(area, results);
    }
    void GetAllObjects(std::vector<T>& results) const {
        results.insert(results.end(), objects.begin(), objects.end());
        for (const QuadTree& child : children) child.GetAllObjects(results);
    }

    /// A rectangle that reaches the container's far edge isn't contained.
    static bool ContainsRect(const Rectangle& container, const Rectangle& child) {
        return container.Contains(child.position) && container.Contains(child.position + child.size);
    }

private:
    void Place(T item) {
        if (children.empty() && objects.size() >= MAX_OBJECTS_PER_NODE) Split();
        for (QuadTree& child : children) {
            if (ContainsRect(child.rect, item.Rect())) return child.Place(std::move(item));
        }
        objects.push_back(std::move(item));
    }
    void Split() {
        const Vec2 half = rect.size / 2;
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
            children.emplace_back(Rectangle{rect.position + half * corner, half});
        }
        for (T& item : std::exchange(objects, {})) Place(std::move(item));
    }

    Rectangle rect;
    std::vector<T> objects;
    std::vector<QuadTree> children;
};

}  // namespace Tolvar::SDK
