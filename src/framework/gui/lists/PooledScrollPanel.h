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

/// A long list in a scroll view. Only the elements that can be seen have a row, which the next one takes over when they
/// are scrolled out of sight; so the length of the list costs nothing.
class PooledScrollPanel : public Component {
public:
    static void Describe(TypeBuilder<PooledScrollPanel>& type);

    /// Where the next elements lie.
    enum class ContentDirection { Down, Up, Right, Left };
    /// On which side the first of several columns lies; of rows, Left is the lower one.
    enum class Side { Left, Center, Right };
    /// Whether the list begins anew at its first element or stays where it is.
    enum class Scroll { ToStart, Stay };

    /// Any list of what a Value holds: references, shared objects, numbers. It is gone once the panel is off, so
    /// windows fill it each time they open.
    template<class L>
    void Set(const L& data, Scroll scroll = Scroll::ToStart) {
        SetData(std::vector<Value>(data.begin(), data.end()), scroll);
    }
    /// The same without new rows for the elements that stay.
    template<class L>
    void Replace(const L& data) {
        ReplaceData(std::vector<Value>(data.begin(), data.end()));
    }
    void Add(const Value& data);
    /// The last element with this data.
    void Remove(const Value& data);
    /// Only the fixed elements stay.
    void Clear();
    /// With a none for each fixed element.
    std::vector<Value> GetDataList() const;

    void ScrollTo(int element);
    void ScrollTo(const Value& data);
    /// The first whose data is a T that fulfils the condition.
    template<class T>
    void ScrollTo(const std::function<bool(const T&)>& condition) {
        ScrollTo(IndexOf(On(condition)));
    }
    /// Its row; none while it can't be seen, unless the list is to be scrolled there.
    enum class Forced { No, Yes };
    template<class T>
    Ref<IPooledScrollPanelItem> Find(const std::function<bool(const T&)>& condition, Forced forced = Forced::No) {
        return Find(IndexOf(On(condition)), forced);
    }

    /// With each row that has got an element, and that has lost it.
    Event<IPooledScrollPanelItem&> OnItemShow, OnItemHide;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    /// Where elements lie: lines one behind the other, as one scrolls, and places side by side in a line.
    struct Spot {
        int line, place;
    };
    virtual Spot SpotOf(int element) const { return {element / numColumns, element % numColumns}; }
    virtual int ElementAt(Spot spot) const { return spot.line * numColumns + spot.place; }
    virtual int Lines() const { return (Count() + numColumns - 1) / numColumns; }

    int Count() const { return static_cast<int>(elements.size()); }
    /// After anything about the elements has changed.
    void Arrange(Scroll scroll = Scroll::Stay);

    int numColumns = 1;

private:
    using Condition = std::function<bool(const Value&)>;
    struct Element {
        enum State { Hidden, Queued, Shown };

        Value data = {};
        Ref<SceneObject> object = {};  // its row while it is shown; a fixed one has its own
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
    /// -1 when there is none.
    int IndexOf(const Condition& condition) const;
    Ref<IPooledScrollPanelItem> Find(int element, Forced forced);

    void Empty();
    void SetData(std::vector<Value> data, Scroll scroll);
    void ReplaceData(std::vector<Value> data);
    bool IsFixed(int element) const { return element < static_cast<int>(forcedItems.size()); }

    float Vec2::* Along() const { return IsVertical() ? &Vec2::y : &Vec2::x; }
    bool IsVertical() const { return direction == ContentDirection::Down || direction == ContentDirection::Up; }
    /// At the upper or right end.
    bool StartsAbove() const { return direction == ContentDirection::Down || direction == ContentDirection::Left; }
    float ViewLength() const;
    float ContentLength() const { return static_cast<float>(Lines()) * elementSize.*Along(); }
    /// How far the beginning of the list is before that of the view.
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
    Vec2 viewSizeOffsets;  // lines more than can be seen, before the first one (below 0) and after the last one
    bool centerOnSmallContent = false;  // which can't be moved then
    float showTimeout = -1;             // from 0 on, new rows come one by one, so many seconds apart

    Vec2 elementSize;
    std::vector<Element> elements;
    Range shown;
    std::vector<Ref<SceneObject>> freeRows;
    RoutineRef<> showing;
};

}  // namespace Tolvar::SDK
