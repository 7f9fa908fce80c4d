#pragma once

#include <functional>
#include <vector>

#include "engine/canvas/Rect.h"
#include "engine/values/Value.h"
#include "gui/lists/PooledScrollPanelItem.h"

namespace Engine {
class ScrollView;
}

namespace Tolvar::SDK {

/// A virtualised list in a scroll view. Only visible elements have a row object, and rows are reused as they scroll out
/// of view.
class PooledScrollPanel : public Component {
public:
    static void Describe(TypeBuilder<PooledScrollPanel>& type);

    /// The direction in which the list grows.
    enum class ContentDirection { Down, Up, Right, Left };
    /// The side on which the first column is placed. In a horizontal list, Left means the bottom row.
    enum class Side { Left, Center, Right };
    /// Whether to scroll back to the first element or keep the position.
    enum class Scroll { ToStart, Stay };

    /// Sets the elements from any container of types that a Value can hold. The list is cleared when the panel is
    /// disabled, so windows must fill it each time they open.
    template<class L>
    void Set(const L& data, Scroll scroll = Scroll::ToStart) {
        SetData(std::vector<Value>(data.begin(), data.end()), scroll);
    }
    /// Like Set, but elements that remain keep their rows.
    template<class L>
    void Replace(const L& data) {
        ReplaceData(std::vector<Value>(data.begin(), data.end()));
    }
    void Add(const Value& data);
    /// Removes the last element with this data.
    void Remove(const Value& data);
    /// Removes all elements except the fixed ones.
    void Clear();
    /// Returns the data of all elements, with a null value for each fixed element.
    std::vector<Value> GetDataList() const;

    /// Returns the first element whose data is a T that matches `condition`, or -1.
    template<class T>
    int IndexOf(const std::function<bool(const T&)>& condition) const {
        return IndexOf(On(condition));
    }
    void ScrollTo(int element);
    void ScrollTo(const Value& data);
    /// Scrolls to the first element whose data is a T that matches `condition`.
    template<class T>
    void ScrollTo(const std::function<bool(const T&)>& condition) {
        ScrollTo(IndexOf<T>(condition));
    }
    /// An element that is out of view has no row, so looking it up returns null. Forced::Yes scrolls to it first.
    enum class Forced { No, Yes };
    template<class T>
    Ref<IPooledScrollPanelItem> Find(const std::function<bool(const T&)>& condition, Forced forced = Forced::No) {
        return FindRow(On(condition), forced);
    }

    /// Raised when a row is assigned to an element, and when it is released.
    Event<IPooledScrollPanelItem&> OnItemShow, OnItemHide;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    /// An element's grid position: `line` along the scroll direction and `place` across it.
    struct Spot {
        int line, place;
    };
    virtual Spot SpotOf(int element) const { return {element / numColumns, element % numColumns}; }
    virtual int ElementAt(Spot spot) const { return spot.line * numColumns + spot.place; }
    virtual int Lines() const { return (Count() + numColumns - 1) / numColumns; }

    int Count() const { return static_cast<int>(elements.size()); }
    /// Recomputes the layout after the elements have changed.
    void Arrange(Scroll scroll = Scroll::Stay);

    int numColumns = 1;

private:
    using Condition = std::function<bool(const Value&)>;
    struct Element {
        enum State { Hidden, Queued, Shown };

        Value data = {};
        Ref<SceneObject> object = {};  // the row while visible; fixed elements keep theirs
        State state = Hidden;
    };
    struct Range {
        int first = 0, last = -1;

        bool Has(int line) const { return line >= first && line <= last; }
        bool operator==(const Range&) const = default;
    };

    template<class T>
    static Condition On(const std::function<bool(const T&)>& condition) {
        return [&condition](const Value& data) {
            const T* object = dynamic_cast<const T*>(data.Target());
            return object != nullptr && condition(*object);
        };
    }
    /// Returns -1 if no element matches.
    int IndexOf(const Condition& condition) const;
    Ref<IPooledScrollPanelItem> FindRow(const Condition& condition, Forced forced);

    void Empty();
    void SetData(std::vector<Value> data, Scroll scroll);
    void ReplaceData(std::vector<Value> data);
    bool IsFixed(int element) const { return element < static_cast<int>(forcedItems.size()); }

    float Vec2::* Along() const { return IsVertical() ? &Vec2::y : &Vec2::x; }
    bool IsVertical() const { return direction == ContentDirection::Down || direction == ContentDirection::Up; }
    /// Returns whether the list starts at the top or right edge.
    bool StartsAbove() const { return direction == ContentDirection::Down || direction == ContentDirection::Left; }
    float ViewLength() const;
    float ContentLength() const { return static_cast<float>(Lines()) * elementSize.*Along(); }
    /// Returns the distance scrolled from the start of the list.
    float Scrolled() const;
    void SetScrolled(float way);
    Range VisibleLines() const;
    void CheckVisibility();

    void Show(int element);
    void Hide(int element);
    void Place(int element);
    Ref<SceneObject> TakeRow();
    void FreeRow(const Ref<SceneObject>& row);
    Routine<> ShowQueued();

    Ref<ScrollView> scroller;
    Ref<SceneObject> elementPrefab;
    std::vector<Ref<SceneObject>> forcedItems;
    ContentDirection direction = ContentDirection::Down;
    Side align = Side::Center;
    Vec2 viewSizeOffsets;               // extra lines kept before (negative) and after the visible ones
    bool centerOnSmallContent = false;  // centred content can't be scrolled
    float showTimeout = -1;             // seconds between new rows; negative shows all at once

    Vec2 elementSize;
    std::vector<Element> elements;
    Range shown;
    std::vector<Ref<SceneObject>> freeRows;
    RoutineRef<> showing;
};

/// A PooledScrollPanel under the name that data files use for grids.
class PooledScrollGridPanel final : public PooledScrollPanel {
public:
    static void Describe(TypeBuilder<PooledScrollGridPanel>& type) {
        type.Name("PooledScrollGridPanel").Base<PooledScrollPanel>();
    }
};

}  // namespace Tolvar::SDK
