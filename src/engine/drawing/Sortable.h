#pragma once

#include "engine/scene/Component.h"

namespace Engine {

class SortGroup;

/// The sorting layers from back to front. The default is Objects.
enum class SortingLayer : int8_t {
    Ground = -5,
    AreaOverlay,
    LockTiles,
    Highlight,
    PathMarks,
    Objects,
    Fog,
    Bubbles,
    Interface,
    ItemFlights
};

/// The base of everything that has a position in the drawing order: drawables and sort groups. Overrides of these hooks
/// must call the base.
class Sortable : public Component {
public:
    static void Describe(TypeBuilder<Sortable>& type);

    SortingLayer GetSortingLayer() const { return sortingLayer; }
    void SetSortingLayer(SortingLayer layer);
    /// Higher numbers are drawn over lower ones of the same layer.
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int order);
    /// Returns the nearest active enclosing group, or null.
    const SortGroup* Group() const { return group; }

    void OnFilled() override { SortAnew(); }
    void OnEnable() override { FindGroup(); }
    void OnParentChanged() override { FindGroup(); }

    /// Invalidates the drawing order. Call it when an order or bounds change; changes of transforms, layers and the
    /// tree are detected automatically.
    static void SortAnew() { ++changes; }
    static uint64_t Changes() { return changes; }

private:
    friend class SortGroup;

    void FindGroup();

    static inline uint64_t changes = 0;

    SortingLayer sortingLayer = SortingLayer::Objects;
    int sortingOrder = 0;
    const SortGroup* group = nullptr;
};

}  // namespace Engine
