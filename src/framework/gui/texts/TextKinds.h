#pragma once

#include "core/localisation/StringLocale.h"
#include "engine/canvas/Label.h"

namespace Engine {
class Button;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

/// A label for layouts that name this class. It adds no behaviour.
class TextExtended final : public Label {
public:
    static void Describe(TypeBuilder<TextExtended>& type) { type.Base<Label>(); }
};

/// A label that never wraps. It scales its object down so that the text takes at most 90 % of its width.
class AutoSizingText final : public Label {
public:
    static void Describe(TypeBuilder<AutoSizingText>& type) { type.Base<Label>(); }

    void SetText(std::string newText) override;
    void OnEnable() override;

private:
    void Fit();
};

/// Copies the text of one label to another through a pattern, optionally multiplying the number in it.
class TextSlave final : public Component {
public:
    static void Describe(TypeBuilder<TextSlave>& type);

    void Copy();
    void OnUpdate() override;

private:
    Ref<Label> master, slave;
    std::string mask = "{0}";
    bool useMultiplicator = false;
    float multiplicator = 0;

    std::string copied;
};

/// Counts from one whole number to another, then sets the flag "play" of its animator.
class CounterText final : public Component {
public:
    static void Describe(TypeBuilder<CounterText>& type);

    void Set(int count);
    /// Does nothing while the counter is inactive.
    void RunCounter(int from, int target) { Restart(counting, Count(from, target)); }
    /// Counts from the number that the label shows. Logs an error if it shows anything else.
    void RunCounter(int target);

    void OnEnable() override { SetPlaying(false); }

private:
    Routine<> Count(int from, int target);
    void SetPlaying(bool isPlaying);

    std::string pattern = "{0}";
    Ref<StateAnimator> anim;
    Ref<Label> text;
    float step = 0.01f;  // seconds per unit if `time` is 0
    float time = 0.7f;   // seconds for the whole count

    RoutineRef<> counting;
};

/// A label that the player can change in a dialog. It is drawn without markup.
class EditableText final : public Component {
public:
    static void Describe(TypeBuilder<EditableText>& type);

    /// Raised when the player confirms the dialog, but not by SetText.
    Event<const std::string&> OnChangeText;
    const std::string& Text() const { return text->Text(); }
    void SetText(std::string newText) { text->SetText(std::move(newText)); }
    void StartEdit();

    void OnCreate() override;

private:
    void SetPending(const std::string& typed) { pending = typed; }
    void Confirm();

    StringLocale editTitle, cancelButton, confirmButton;
    Ref<Label> text;
    Ref<Button> editButton;

    std::string pending;
};

}  // namespace Tolvar::SDK
