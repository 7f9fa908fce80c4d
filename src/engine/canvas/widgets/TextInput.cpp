/*
 * Edits a UTF-8 string and draws its caret and selection over a label. Typed text passes through
 * Write and Fitting, and text changes end in Replace, which moves the caret, refreshes the display
 * and raises OnChanged. The static `focused` names the one field that is subscribed to keyboard
 * input, so TakeFocus and LoseFocus must stay mirror images. Show is the single entry to the
 * display: it hands the text to the label first, because the caret stops that ShowMarks places its
 * quads by are read from that label.
 */
#include "engine/canvas/widgets/TextInput.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/input/Pointers.h"
#include "engine/text/Utf8.h"

namespace Engine {

/// The caret and the selection, over the label of the field that has the focus.
class TextMarks final : public Graphic {
public:
    // Caret and selection share the graphic's colour and differ in opacity, 1 and 0.25.
    struct Mark {
        Rectangle place;
        float opacity;
    };

    void Set(std::vector<Mark> newMarks) {
        marks = std::move(newMarks);
        MarkMesh();
    }

protected:
    void Build(GraphicMesh& mesh, const Rectangle&) override {
        for (const Mark& mark : marks) mesh.AddQuad(mark.place, {}, ToColor8(GetColor().WithAlpha(mark.opacity)));
    }

private:
    std::vector<Mark> marks;
};

void TextInput::Describe(TypeBuilder<TextInput>& type) {
    type.Name("TextInput")
        .Base<Component>()
        .Field("text", &TextInput::text)
        .Field("label", &TextInput::label)
        .Field("placeholder", &TextInput::placeholder)
        .Field("kind", &TextInput::kind)
        .Field("limit", &TextInput::limit)
        .Operation("SetText", &TextInput::SetText);
}

// The text ------------------------------------------------------------------------------------------------------------

void TextInput::SetText(const std::string& newText) { Replace({0, text.size()}, Fitting(newText, 0)); }

// Replaces the selection with `typed`.
void TextInput::Write(const std::string& typed) {
    const Range selection = Selection();
    const std::string_view selected = std::string_view(text).substr(selection.begin, selection.end - selection.begin);
    // The selected part makes room for its replacement: with a limit of 10 and a full text of
    // which 3 units are selected, 7 are taken and 3 may be written.
    const std::string fitting = Fitting(typed, Utf8::Length16(text) - Utf8::Length16(selected));
    // Input that is filtered out entirely leaves the selection alone instead of deleting it.
    if (!fitting.empty()) Replace(selection, fitting);
}

std::string TextInput::Fitting(std::string_view typed, size_t taken) const {
    std::string fitting;
    for (size_t at = 0; at < typed.size();) {
        char32_t letter = Utf8::Next(typed, at);
        // A line break pasted into a one-line field becomes a space. In a digits field that space
        // is then dropped.
        if (letter == '\t' || (letter == '\n' && kind != Kind::Lines)) letter = ' ';
        const bool isDigit = letter >= '0' && letter <= '9';
        const bool isWritten = letter >= ' ' || letter == '\n';
        if (kind == Kind::Digits ? isDigit : isWritten) Utf8::Append(fitting, letter);
    }
    if (limit <= 0) return fitting;
    const auto most = static_cast<size_t>(limit);
    // The minimum keeps the unsigned subtraction from wrapping when the text is already over the
    // limit: with 5 allowed and 8 taken, nothing fits.
    return std::string(Utf8::Cut16(fitting, 0, most - std::min(taken, most)));
}

void TextInput::Replace(Range range, std::string_view by) {
    const std::string before = text;
    text.replace(range.begin, range.end - range.begin, by);
    // Caret and label are up to date before listeners hear of the change. Replacing a selection by
    // identical text moves the caret but raises nothing.
    MoveCaret(range.begin + by.size(), false);
    if (text != before) OnChanged.Raise(text);
}

// Steps back over UTF-8 continuation bytes (10xxxxxx) to the start of a letter: behind a two-byte
// letter at the start of the text, 2 becomes 0. At 0 it stays put.
size_t TextInput::Before(size_t place) const {
    if (place > 0) --place;
    while (place > 0 && (text[place] & 0xC0) == 0x80) --place;
    return place;
}

size_t TextInput::Behind(size_t place) const {
    if (place < text.size()) Utf8::Next(text, place);
    return place;
}

void TextInput::Edit(EditKey key, bool isSelecting) {
    const Range selection = Selection();
    // A plain arrow key collapses a selection to its edge without a further step: with 2 to 5
    // selected, Left goes to 2 and Right to 5.
    const bool isLeaving = !isSelecting && !selection.IsEmpty();
    switch (key) {
        case EditKey::Erase:
            Replace(selection.IsEmpty() ? Range{Before(caret), caret} : selection, {});
            break;
        case EditKey::Delete:
            Replace(selection.IsEmpty() ? Range{caret, Behind(caret)} : selection, {});
            break;
        case EditKey::Left:
            MoveCaret(isLeaving ? selection.begin : Before(caret), isSelecting);
            break;
        case EditKey::Right:
            MoveCaret(isLeaving ? selection.end : Behind(caret), isSelecting);
            break;
        case EditKey::Up:
            MoveCaret(BesideCaret({0, 1}), isSelecting);
            break;
        case EditKey::Down:
            MoveCaret(BesideCaret({0, -1}), isSelecting);
            break;
        case EditKey::Home:
            // The height is unchanged and the nearest line takes priority, so the far target picks
            // the first stop of the same line.
            MoveCaret(BesideCaret({-1000, 0}), isSelecting);
            break;
        case EditKey::End:
            MoveCaret(BesideCaret({1000, 0}), isSelecting);
            break;
        case EditKey::Enter:
            if (kind == Kind::Lines) return Write("\n");
            // The focus goes first, so a listener that gives it to a field, even this one, isn't
            // overruled.
            LoseFocus();
            OnSubmit.Raise();
            break;
        case EditKey::SelectAll:
            // Set before MoveCaret, which leaves the anchor alone while selecting and shows the
            // result.
            anchor = 0;
            MoveCaret(text.size(), true);
            break;
        case EditKey::Copy:
        case EditKey::Cut:
            if (selection.IsEmpty()) break;
            Device::Current().SetClipboard(text.substr(selection.begin, selection.end - selection.begin));
            if (key == EditKey::Cut) Replace(selection, {});
            break;
        case EditKey::Paste:
            Write(Device::Current().Clipboard());
            break;
    }
}

// The caret -----------------------------------------------------------------------------------------------------------

void TextInput::MoveCaret(size_t place, bool isSelecting) {
    caret = place;
    if (!isSelecting) anchor = caret;
    Show();
}

std::vector<CaretStop> TextInput::Stops() const {
    // The callers take a minimum or an end of this list, so it must not be empty.
    return label ? label->CaretStops(Rect::Of(&label->GetObject())->Area()) : std::vector<CaretStop>(1);
}

Vec2 TextInput::CaretPoint(const std::vector<CaretStop>& stops) const {
    // Needs a stop at or behind the caret, so the label must already hold the current text.
    return std::ranges::find_if(stops, [&](const CaretStop& stop) { return stop.source >= caret; })->position;
}

size_t TextInput::NearestTo(Vec2 point) const {
    const auto distance = [&](const CaretStop& stop) {  // the nearest line takes priority
        const Vec2 away = stop.position - point;
        return std::pair(std::abs(away.y), std::abs(away.x));
    };
    return std::ranges::min(Stops(), {}, distance).source;
}

size_t TextInput::BesideCaret(Vec2 letters) const {
    return label ? NearestTo(CaretPoint(Stops()) + letters * label->FontSize()) : caret;
}

size_t TextInput::UnderFinger(const PointerEvent& event) const {
    if (!label) return text.size();
    // Players aim at the middle of a letter, not at the baseline.
    return NearestTo(event.PositionOn(label->GetObject()) - Vec2{0, label->FontSize() * 0.35f});
}

void TextInput::OnPointerDown(PointerEvent& event) {
    TakeFocus();
    MoveCaret(UnderFinger(event), false);
}

// The anchor stays where the press put it, so the drag selects from there.
void TextInput::OnDrag(PointerEvent& event) { MoveCaret(UnderFinger(event), true); }

// The focus -----------------------------------------------------------------------------------------------------------

void TextInput::TakeFocus() {
    if (focused == this) return;
    // Must precede the assignment below, because LoseFocus does nothing for a field that isn't
    // `focused`.
    if (focused) focused->LoseFocus();
    focused = this;
    Input::OnTyped.Add<&TextInput::Write>(this);
    Input::OnEdit.Add<&TextInput::Edit>(this);
    Pointers::OnPressBegins.Add<&TextInput::LoseFocus>(this);
    // A window that focuses its field when it opens is laid out later.
    if (label) Rect::Of(&label->GetObject())->OnResized.Add<&TextInput::Show>(this);
    Show();
}

void TextInput::LoseFocus() {
    if (focused != this) return;
    // Cleared before Show, which then removes the marks instead of drawing them.
    focused = nullptr;
    Input::OnTyped.Remove<&TextInput::Write>(this);
    Input::OnEdit.Remove<&TextInput::Edit>(this);
    Pointers::OnPressBegins.Remove<&TextInput::LoseFocus>(this);
    if (label) Rect::Of(&label->GetObject())->OnResized.Remove<&TextInput::Show>(this);
    Show();
}

// Display -------------------------------------------------------------------------------------------------------------

void TextInput::Show() {
    if (placeholder) placeholder->SetEnabled(text.empty());
    if (!label) return;
    // Typed markup characters are shown literally.
    label->SetMarkup(false);
    label->SetText(text);
    if (focused == this) {
        ShowMarks();
    } else {
        if (marks) marks->GetObject().Destroy();
        marks = nullptr;
        // A shift still waiting for its frame would otherwise move the label after it has been put
        // back.
        scrolling.Stop();
        Shift({});
    }
}

void TextInput::ShowMarks() {
    const Rect& area = *Rect::Of(&label->GetObject());
    if (!marks) {
        marks = &SceneObject::Create("marks", &label->GetObject()).Add<TextMarks>();
        marks->SetTakesTouches(false);
        marks->SetColor(label->GetColor());
        Rect& over = *marks->Find<Rect>();  // in the label's own space
        // The same pivot and fully stretched anchors let caret stops serve as mark positions
        // without conversion.
        over.SetPivot(area.Pivot());
        over.SetAnchors({0, 0}, {1, 1});
        over.SetSizeAgainstAnchors({});
        over.SetAnchoredPosition({});
    }
    const std::vector<CaretStop> stops = Stops();
    const float size = label->FontSize(), below = size * 0.25f;
    const Vec2 point = CaretPoint(stops);
    // At font size 20 the caret is 2 wide and reaches from 5 below the baseline to 19 above.
    std::vector<TextMarks::Mark> shown{{{{point.x - 1, point.y - below}, {2, size * 1.2f}}, 1}};
    const Range selection = Selection();
    for (size_t i = 0; i + 1 < stops.size(); ++i) {
        const Vec2 left = stops[i].position, right = stops[i + 1].position;
        // Each quad spans the gap from one stop to the next. A pair at different heights crosses a
        // line break and gets none.
        if (stops[i].source < selection.begin || stops[i].source >= selection.end || left.y != right.y) continue;
        shown.push_back({{{left.x, left.y - below}, {right.x - left.x, size * 1.2f}}, 0.25f});
    }
    marks->Set(std::move(shown));

    // If the text is larger than its label, scroll to the caret.
    struct Stretch {
        float low, high;
    };
    const auto follow = [](float now, Stretch written, Stretch wanted, Stretch room) {
        if (written.high - written.low <= room.high - room.low) return 0.0f;
        // In a room from 0 to 100 with text from 0 to 250, a caret at 180 to 181 turns a shift of
        // 0 into -81, just enough to show it. The second clamp, here -150 to 0, prevents empty
        // space beyond either end of the text.
        now = Clamp(now, room.low - wanted.low, room.high - wanted.high);
        return Clamp(now, room.high - written.high, room.low - written.low);
    };
    const auto [left, right] = std::ranges::minmax(stops, {}, [](const CaretStop& stop) { return stop.position.x; });
    const Rectangle& room = area.Area();
    const Vec2 scroll{
        follow(shift.x, {left.position.x, right.position.x + 1}, {point.x, point.x + 1}, {room.Left(), room.Right()}),
        follow(shift.y, {stops.back().position.y - below, stops.front().position.y + size},
               {point.y - below, point.y + size}, {room.Bottom(), room.Top()})};
    Restart(scrolling, ShiftWhenBuilt(scroll));
}

// The canvas builds no text that it takes for hidden, so a long text must be built before its label leaves the field.
Routine<> TextInput::ShiftWhenBuilt(Vec2 newShift) {
    co_await Frame();
    Shift(newShift);
}

void TextInput::Shift(Vec2 newShift) {
    if (shift == newShift) return;
    Rect& rect = *Rect::Of(&label->GetObject());
    // Applies just the difference from the last shift, so the label's own position survives and a
    // shift of zero restores it.
    rect.SetAnchoredPosition(rect.AnchoredPosition() + newShift - shift);
    shift = newShift;
}

}  // namespace Engine
