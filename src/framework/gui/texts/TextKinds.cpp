/*
 * Puts behaviour on top of plain labels: shrinking a line to its width, mirroring another label,
 * counting up or down, and editing in a dialog. The classes work independently, and what they
 * produce reaches the screen through a label's SetText. Mirroring polls its source every update,
 * counting runs as a coroutine, and editing holds the typed text back until the player confirms.
 */
#include "gui/texts/TextKinds.h"

#include "engine/animation/StateAnimator.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "engine/math/Rounding.h"
#include "engine/text/Format.h"
#include "engine/text/NumberText.h"
#include "engine/time/Time.h"
#include "gui/windows/GUIController.h"

namespace Tolvar::SDK {

// The second fit uses the width that the layout has settled on by the next frame.
void AutoSizingText::SetText(std::string newText) {
    // Without wrapping, PreferredWidth is the width of the text on one line, which Fit needs.
    SetOverflow({.wraps = false, .cuts = false});
    Label::SetText(std::move(newText));
    Fit();
    Delay::Call(Action<>(Bind<&AutoSizingText::Fit>(this)));
}

// Covers a text from the layout's file, and one that was set while the label was hidden and had no size yet.
void AutoSizingText::OnEnable() {
    Label::OnEnable();
    SetText(Text());
}

void AutoSizingText::Fit() {
    // The call that SetText delays can arrive after the label has died.
    if (IsDead()) return;
    const float room = 0.9f * Find<Rect>()->Size().x, width = PreferredWidth();
    // For a width of 200 the room is 180, so a text 240 wide gets a scale of 0.75. A shorter text
    // gets 1 again, which undoes an earlier shrinking.
    const float scale = room > 0 && width > room ? room / width : 1;  // there is no room before the first layout
    GetObject().SetLocalScale({scale, scale, 1});
}

void TextSlave::Describe(TypeBuilder<TextSlave>& type) {
    type.Base<Component>()
        .Field("master", &TextSlave::master)
        .Field("slave", &TextSlave::slave)
        .Field("mask", &TextSlave::mask)
        .Field("useMultiplicator", &TextSlave::useMultiplicator)
        .Field("multiplicator", &TextSlave::multiplicator);
}

void TextSlave::OnUpdate() {
    // Comparing with the raw text of the last copy avoids setting the slave anew in each update.
    if (master && slave && master->Text() != copied) Copy();
}

// Needs both labels; OnUpdate checks them before the call.
void TextSlave::Copy() {
    std::string shown = copied = master->Text();
    if (useMultiplicator) {
        // Only digits survive, so "1,250" with a multiplicator of 1.5 becomes 1250 and then 1875.
        // A text that yields no number counts as 0.
        std::erase_if(shown, [](char c) { return c < '0' || c > '9'; });
        shown = std::to_string(RoundToInt(static_cast<float>(ParseInteger<int>(shown).value_or(0)) * multiplicator));
    }
    slave->SetText(Format(mask, {shown}));
}

void CounterText::Describe(TypeBuilder<CounterText>& type) {
    type.Base<Component>()
        .Field("pattern", &CounterText::pattern)
        .Field("anim", &CounterText::anim)
        .Field("text", &CounterText::text)
        .Field("step", &CounterText::step)
        .Field("time", &CounterText::time);
}

void CounterText::Set(int count) { text->SetText(Format(pattern, {count})); }

void CounterText::SetPlaying(bool isPlaying) {
    if (anim) anim->SetBool("play", isPlaying);
}

void CounterText::RunCounter(int target) {
    if (!IsActiveAndEnabled()) return;
    // Stops the running count first, so that the new one starts from the number shown now. If that
    // text can't be parsed, the label stays as it is.
    counting.Stop();
    const std::optional<int> from = ParseInteger<int>(text->Text());
    if (!from) return Log::Error("{}: can't count from \"{}\"", ToString(), text->Text());
    RunCounter(*from, target);
}

Routine<> CounterText::Count(int from, int target) {
    SetPlaying(false);
    // The subtraction is done in double, so distant int values can't overflow.
    const double distance = std::abs(static_cast<double>(target) - from), direction = target > from ? 1 : -1;
    const double stepTime = distance > 0 && time > 0 ? time / distance : step;
    double lastStep = Time::Now();
    for (double done = 0; done < distance && stepTime > 0;) {
        // Advances by the time that really passed, but by at least one unit. From 0 to 100 in 0.7
        // s a unit takes 0.007 s, so a pass after 0.021 s adds 3.
        done = std::min(done + RoundEven(std::max((Time::Now() - lastStep) / stepTime, 1.0)), distance);
        lastStep = Time::Now();
        Set(static_cast<int>(from + direction * done));
        co_await Seconds(stepTime);
    }
    Set(target);
    SetPlaying(true);
}

void EditableText::Describe(TypeBuilder<EditableText>& type) {
    type.Base<Component>()
        .Field("editTitle", &EditableText::editTitle)
        .Field("cancelButton", &EditableText::cancelButton)
        .Field("confirmButton", &EditableText::confirmButton)
        .Field("text", &EditableText::text)
        .Field("editButton", &EditableText::editButton)
        .Operation("StartEdit", &EditableText::StartEdit);
}

void EditableText::OnCreate() {
    text->SetMarkup(false);
    if (editButton) editButton->OnClick.Add<&EditableText::StartEdit>(this);
}

void EditableText::StartEdit() {
    // Confirming without typing thus sets the current text again.
    pending = Text();
    GUIController::ShowDialog(
        editTitle.Text(), {GUIController::AddTextInput("", Bind<&EditableText::SetPending>(this)),
                           GUIController::AddButtonRed(cancelButton.Text(), {}),
                           GUIController::AddButtonDefault(confirmButton.Text(), Bind<&EditableText::Confirm>(this))});
}

void EditableText::Confirm() {
    if (!text) return;
    // The label changes before the event, so listeners already read the new text from it.
    SetText(pending);
    OnChangeText.Raise(pending);
}

}  // namespace Tolvar::SDK
