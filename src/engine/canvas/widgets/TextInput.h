#pragma once

#include "engine/canvas/Label.h"
#include "engine/input/InputSource.h"
#include "engine/input/PointerEvent.h"

namespace Engine {

class TextMarks;

/// A text entry field. Pressing it gives it the keyboard focus until the next press elsewhere.
class TextInput final : public Component, public IPointerPress, public IPointerDrag {
public:
    enum class Kind { Line, Lines, Digits };

    static void Describe(TypeBuilder<TextInput>& type);

    const std::string& Text() const { return text; }
    /// Sets the text, applying the same filter and length limit as for typed input.
    void SetText(const std::string& newText);
    /// Raised with the new text, whether the player or code changed it.
    Event<const std::string&> OnChanged;
    /// Raised when the player presses Enter in a field of one line.
    Event<> OnSubmit;
    /// Shown while the field is empty.
    Ref<Label> Placeholder() const { return placeholder; }

    /// The field that has the focus.
    static Ref<TextInput> Focused() { return focused; }
    void TakeFocus();
    void LoseFocus();

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent&) override {}
    void OnDrag(PointerEvent& event) override;

    void OnEnable() override { Show(); }
    void OnDisable() override { LoseFocus(); }
    void OnFilled() override { caret = anchor = text.size(); }

private:
    struct Range {
        size_t begin, end;
        bool IsEmpty() const { return begin == end; }
    };

    // Text positions are byte offsets.

    Range Selection() const { return {std::min(caret, anchor), std::max(caret, anchor)}; }
    std::string Fitting(std::string_view typed, size_t taken) const;
    void Write(const std::string& typed);
    void Edit(EditKey key, bool isSelecting);
    void Replace(Range range, std::string_view by);
    void MoveCaret(size_t place, bool isSelecting);
    size_t Before(size_t place) const;
    size_t Behind(size_t place) const;
    std::vector<CaretStop> Stops() const;
    Vec2 CaretPoint(const std::vector<CaretStop>& stops) const;
    /// Returns the text position nearest to a point on one of the label's baselines.
    size_t NearestTo(Vec2 point) const;
    size_t BesideCaret(Vec2 letters) const;
    size_t UnderFinger(const PointerEvent& event) const;

    void Show();
    void ShowMarks();
    void Shift(Vec2 newShift);
    Routine<> ShiftWhenBuilt(Vec2 newShift);

    std::string text;
    Ref<Label> label, placeholder;
    Kind kind = Kind::Line;
    int limit = 0;  // in UTF-16 code units; 0 means unlimited

    static inline Ref<TextInput> focused;
    size_t caret = 0, anchor = 0;  // what lies between them is selected
    Ref<TextMarks> marks;
    Vec2 shift;  // scrolls the label to keep the caret visible
    RoutineRef<> scrolling;
};

}  // namespace Engine
