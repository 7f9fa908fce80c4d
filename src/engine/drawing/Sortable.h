#pragma once

#include "engine/scene/Component.h"

namespace Engine {

class SortGroup;

/// The layers of a picture, from below. What nobody has placed is among the map's objects.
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

/// Has a place in the order of drawing: something drawn, or a group that counts as one.
/// An heir that overrides one of the hooks here calls it too.
class Sortable : public Component {
public:
    static void Describe(TypeBuilder<Sortable>& type);

    SortingLayer GetSortingLayer() const { return sortingLayer; }
    void SetSortingLayer(SortingLayer layer);
    /// Higher numbers are drawn over lower ones of the same layer.
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int order);
    /// The nearest active group that it is in; null when it stands for itself.
    const SortGroup* Group() const { return group; }

    void OnFilled() override { SortAnew(); }
    void OnEnable() override { FindGroup(); }
    void OnParentChanged() override { FindGroup(); }

    /// Due whenever an order or the bounds of something drawn have changed. Moves, layers and the tree are noticed
    /// without it.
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
