/*
 * Keeps a list of elements and gives row objects only to those whose lines are in view. Changes to
 * the list end in Arrange(), which resizes the content, moves the shown rows and calls
 * CheckVisibility(); scrolling and resizing call the latter directly. It compares the visible
 * lines with the last range, hides what left and shows or queues what entered. Show() takes a row
 * from the free list or copies the template, and Hide() gives it back. Rows and event handlers run
 * foreign code in between, so indexes and references into the list may not outlive those calls.
 */
#include "gui/lists/PooledScrollPanel.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/widgets/ScrollView.h"

namespace Tolvar::SDK {

void PooledScrollPanel::Describe(TypeBuilder<PooledScrollPanel>& type) {
    type.Name("PooledScrollPanel")
        .Base<Component>()
        .Field("Scroller", &PooledScrollPanel::scroller)
        .Field("ElementPrefab", &PooledScrollPanel::elementPrefab)
        .Field("ForcedItems", &PooledScrollPanel::forcedItems)
        .Field("Direction", &PooledScrollPanel::direction)
        .Field("Align", &PooledScrollPanel::align)
        .Field("numColumns", &PooledScrollPanel::numColumns)
        .Field("ViewSizeOffsets", &PooledScrollPanel::viewSizeOffsets)
        .Field("CenterOnSmallContent", &PooledScrollPanel::centerOnSmallContent)
        .Field("ShowTimeout", &PooledScrollPanel::showTimeout);
}

void PooledScrollPanel::OnCreate() {
    // A template that is itself in the scene would otherwise be visible as an extra row.
    if (elementPrefab->GetScene()) elementPrefab->SetActive(false);
}

void PooledScrollPanel::OnEnable() {
    scroller->OnMoved.Add<&PooledScrollPanel::CheckVisibility>(this);
    scroller->View().OnResized.Add<&PooledScrollPanel::CheckVisibility>(this);
    Arrange();
}

void PooledScrollPanel::OnDisable() {
    Empty();
    if (!scroller) return;
    scroller->OnMoved.Remove<&PooledScrollPanel::CheckVisibility>(this);
    scroller->View().OnResized.Remove<&PooledScrollPanel::CheckVisibility>(this);
}

// The list ------------------------------------------------------------------------------------------------------------

void PooledScrollPanel::Clear() {
    Empty();
    Arrange();
}

// Hiding comes before clearing, so that rows return to the free list instead of being lost.
// Nothing is arranged here: callers can add elements first, and OnDisable() must not show any
// again.
void PooledScrollPanel::Empty() {
    for (int i = 0; i < Count(); ++i) Hide(i);
    elements.clear();
    for (const Ref<SceneObject>& item : forcedItems) elements.push_back({.object = item});
    shown = {};
}

void PooledScrollPanel::SetData(std::vector<Value> data, Scroll scroll) {
    Empty();
    for (Value& value : data) elements.push_back({.data = std::move(value)});
    Arrange(scroll);
}

// Shown elements whose data recurs are carried over with their row and state, so Arrange() only
// moves them and they get no new OnShow.
void PooledScrollPanel::ReplaceData(std::vector<Value> data) {
    std::vector<Element> kept;
    for (int i = static_cast<int>(forcedItems.size()); i < Count(); ++i) {
        const Element& element = elements[static_cast<size_t>(i)];
        if (element.state == Element::Shown && std::ranges::find(data, element.data) != data.end()) {
            kept.push_back(element);
        } else {
            Hide(i);
        }
    }
    elements.resize(forcedItems.size());
    for (Value& value : data) {
        const auto same = std::ranges::find(kept, value, &Element::data);
        if (same != kept.end()) {
            elements.push_back(std::move(*same));
            // Each kept row may serve one element only, so duplicates in the new data can't share
            // it.
            kept.erase(same);
        } else {
            elements.push_back({.data = std::move(value)});
        }
    }
    // If two shown elements had equal data and the new list has it once, both were kept but one
    // was used. The surplus row is released here.
    for (const Element& twin : kept) FreeRow(twin.object);
    Arrange();
}

void PooledScrollPanel::Add(const Value& data) {
    elements.push_back({.data = data});
    Arrange();
}

void PooledScrollPanel::Remove(const Value& data) {
    // Searching stops at the fixed elements. Without any, it stops at -1, which IsFixed() also
    // accepts.
    for (int i = Count() - 1; !IsFixed(i); --i) {
        if (elements[static_cast<size_t>(i)].data != data) continue;
        Hide(i);
        elements.erase(elements.begin() + i);
        return Arrange();
    }
}

std::vector<Value> PooledScrollPanel::GetDataList() const {
    std::vector<Value> list;
    for (const Element& element : elements) list.push_back(element.data);
    return list;
}

int PooledScrollPanel::IndexOf(const Condition& condition) const {
    const auto found = std::ranges::find_if(elements, condition, &Element::data);
    return found != elements.end() ? static_cast<int>(found - elements.begin()) : -1;
}

Ref<IPooledScrollPanelItem> PooledScrollPanel::FindRow(const Condition& condition, Forced forced) {
    if (const int element = forced == Forced::Yes ? IndexOf(condition) : -1; element >= 0) {
        ScrollTo(element);
        // Scrolling may only have queued the element if there is a show timeout, so it is shown at
        // once. If it already has a row, this does nothing.
        Show(element);
    }
    const auto found = std::ranges::find_if(
        elements, [&](const Element& each) { return each.state == Element::Shown && condition(each.data); });
    return found != elements.end() ? found->object->Find<IPooledScrollPanelItem>() : nullptr;
}

// Scrolling -----------------------------------------------------------------------------------------------------------

float PooledScrollPanel::ViewLength() const { return scroller->View().Size().*Along(); }

// Compares edges, not anchored positions, so the anchors don't matter. In a Down list with a view
// from 0 to 100 and content from -150 to 150, the top edge is 50 past the view's, so 50 has been
// scrolled.
float PooledScrollPanel::Scrolled() const {
    const Rect& content = *scroller->Content();
    const Rectangle own = content.Area(), view = scroller->View().Area();
    const Vec3 place = content.GetObject().LocalPosition();
    const Vec2 low = Vec2{place.x, place.y} + own.position - view.position, high = low + own.size - view.size;
    return StartsAbove() ? high.*Along() : -low.*Along();
}

void PooledScrollPanel::SetScrolled(float way) {
    const float room = ContentLength() - ViewLength();
    // Content of 100 in a view of 300 has a room of -200. Centring gives -100, which puts the
    // list's start 100 inside the view. Small content ignores the requested way.
    way = room > 0 ? std::clamp(way, 0.0f, room) : centerOnSmallContent ? room / 2 : 0;
    Rect& content = *scroller->Content();
    Vec2 position = content.AnchoredPosition();
    // Moves by the difference from the current place. Lists that start at the top or right edge
    // scroll in the positive direction, others in the negative.
    position.*Along() += StartsAbove() ? way - Scrolled() : Scrolled() - way;
    content.SetAnchoredPosition(position);
    // Leftover speed would carry the content away from the new place.
    scroller->SetSpeed({});
}

void PooledScrollPanel::ScrollTo(int element) {
    if (element < 0 || element >= Count()) return;
    SetScrolled(static_cast<float>(SpotOf(element).line) * elementSize.*Along());
    CheckVisibility();
}

void PooledScrollPanel::ScrollTo(const Value& data) {
    ScrollTo(IndexOf([&](const Value& other) { return other == data; }));
}

PooledScrollPanel::Range PooledScrollPanel::VisibleLines() const {
    const int last = Lines() - 1;
    const float length = elementSize.*Along(), view = ViewLength();
    // An empty list gives {0, -1}, a range that contains no line.
    if (ContentLength() <= view) return {0, last};
    const float first = Scrolled() / length;
    const auto line = [&](float place) { return std::clamp(static_cast<int>(std::floor(place)), 0, last); };
    return {line(first + viewSizeOffsets.x), line(first + view / length + viewSizeOffsets.y)};
}

// Rows ----------------------------------------------------------------------------------------------------------------

void PooledScrollPanel::Arrange(Scroll scroll) {
    // Spots are found by dividing by the number of columns, so it must be at least 1 before any
    // are computed.
    numColumns = std::max(numColumns, 1);
    elementSize = Rect::Of(elementPrefab.Get())->Size();
    Rect& content = *scroller->Content();
    Vec2 size = content.Size();
    size.*Along() = ContentLength();
    if (numColumns > 1) {
        const auto across = IsVertical() ? &Vec2::x : &Vec2::y;
        size.*across = elementSize.*across * static_cast<float>(numColumns);
    }
    // The size is set before rows are placed, since their insets are measured from the content's
    // edges.
    content.SetSize(size);
    const bool isCentred = centerOnSmallContent && ContentLength() <= ViewLength();
    if (centerOnSmallContent) scroller->SetEnabled(!isCentred);
    if (isCentred || scroll == Scroll::ToStart) SetScrolled(0);
    for (int i = 0; i < Count(); ++i) {
        if (elements[static_cast<size_t>(i)].state == Element::Shown) Place(i);
    }
    // Elements may have changed while the visible lines stayed the same. The reset keeps
    // CheckVisibility() from returning early.
    shown = {};
    CheckVisibility();
}

void PooledScrollPanel::CheckVisibility() {
    const Range now = VisibleLines();
    if (now == shown) return;
    shown = now;
    // Hiding first frees rows that the elements coming into view can reuse. A queued element that
    // left view loses its place in the queue.
    for (int i = 0; i < Count(); ++i) {
        if (elements[static_cast<size_t>(i)].state != Element::Hidden && !now.Has(SpotOf(i).line)) Hide(i);
    }
    for (int line = now.first; line <= now.last; ++line) {
        for (int place = 0; place < numColumns; ++place) {
            const int i = ElementAt({line, place});
            // The last line may be partly filled, so a spot can lie past the end of the list.
            if (i >= Count() || elements[static_cast<size_t>(i)].state != Element::Hidden) continue;
            if (showTimeout < 0) {
                Show(i);
            } else {
                elements[static_cast<size_t>(i)].state = Element::Queued;
                if (!showing.IsRunning()) showing = Start(ShowQueued());
            }
        }
    }
}

Routine<> PooledScrollPanel::ShowQueued() {
    const auto next = [this] { return std::ranges::find(elements, Element::Queued, &Element::state); };
    while (next() != elements.end()) {
        co_await Seconds(showTimeout);
        // Searches again after the wait, as the queued element may have been hidden or the list
        // replaced meanwhile.
        if (next() != elements.end()) Show(static_cast<int>(next() - elements.begin()));
    }
}

void PooledScrollPanel::Show(int element) {
    Element& which = elements[static_cast<size_t>(element)];
    if (which.state == Element::Shown) return;
    // Set before any row code runs, so that a nested call for this element returns early.
    which.state = Element::Shown;
    if (!IsFixed(element)) which.object = TakeRow();
    Place(element);
    // The copy stays valid if the row's callbacks change the list, which could leave `which`
    // dangling.
    const Ref<SceneObject> object = which.object;
    object->SetActive(true);
    if (IsFixed(element)) return;
    const Ref<IPooledScrollPanelItem> row = object->Find<IPooledScrollPanelItem>();
    row->SetData(which.data);
    row->OnShow();
    // The row may have replaced its data, or changed the list, while it was being filled.
    if (const auto own = std::ranges::find(elements, object, &Element::object); own != elements.end()) {
        own->data = row->Data();
    }
    OnItemShow.Raise(*row);
}

void PooledScrollPanel::Hide(int element) {
    Element& which = elements[static_cast<size_t>(element)];
    const bool wasShown = which.state == Element::Shown;
    which.state = Element::Hidden;
    // Queued elements have no row to release.
    if (!wasShown || !which.object) return;
    if (IsFixed(element)) return which.object->SetActive(false);
    FreeRow(std::exchange(which.object, nullptr));
}

void PooledScrollPanel::Place(int element) {
    // Indexed by ContentDirection, so both must keep the same order.
    constexpr Edge Starts[] = {Edge::Top, Edge::Bottom, Edge::Left, Edge::Right};
    const Spot spot = SpotOf(element);
    Rect& rect = *Rect::Of(elements[static_cast<size_t>(element)].object.Get());
    const float length = elementSize.*Along();
    rect.SetInset(Starts[static_cast<int>(direction)], static_cast<float>(spot.line) * length, length);
    if (numColumns == 1) return;  // the cross-axis position comes from the template
    const float breadth = IsVertical() ? elementSize.x : elementSize.y;
    // Center counts as Left in a vertical list and as Right in a horizontal one.
    const Edge first = IsVertical() ? (align == Side::Right ? Edge::Right : Edge::Left)
                                    : (align == Side::Left ? Edge::Bottom : Edge::Top);
    rect.SetInset(first, static_cast<float>(spot.place) * breadth, breadth);
}

Ref<SceneObject> PooledScrollPanel::TakeRow() {
    if (freeRows.empty()) return &elementPrefab->Copy(&scroller->Content()->GetObject());
    const Ref<SceneObject> row = freeRows.back();
    freeRows.pop_back();
    return row;
}

// OnHide and the event still see the row's data, which is then dropped. The row joins the free
// list last, so a handler can't take it half released.
void PooledScrollPanel::FreeRow(const Ref<SceneObject>& object) {
    const Ref<IPooledScrollPanelItem> row = object->Find<IPooledScrollPanelItem>();
    row->OnHide();
    OnItemHide.Raise(*row);
    row->SetData({});
    object->SetActive(false);
    freeRows.push_back(object);
}

}  // namespace Tolvar::SDK
