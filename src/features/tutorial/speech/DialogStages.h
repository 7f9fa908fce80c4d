#pragma once

#include "core/localisation/StringLocale.h"
#include "progression/stages/TutorialStage.h"
#include "tutorial/speech/UITutorialInterface.h"
#include "units/appearance/CharacterPrefabs.h"

namespace Tolvar::SDK {

class TutorialPrefab;

/// Speaks one line, in a bubble over the speaker or in the speech window, and by default waits for Next.
class TutorialStageDialog final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialStageDialog>& type);

    StringLocale text;
    /// The arguments of the localised line.
    std::vector<std::string> data;
    /// Shows no button and doesn't wait.
    bool hideNextButton = false;
    TutorialPosition position = TutorialPosition::OverHead;
    bool doNotWait = false;
    bool closeOnAnyClick = false;
    bool followBubbleDialog = true;
    CharacterPrefabs::DisplayCharacter speakerCharacter;

    struct Line {
        StringLocale text = {};
        bool hideNextButton = false;
        TutorialPosition position = TutorialPosition::OverHead;
        bool doNotWait = false;
        Ref<EntityData> speaker = {};
    };
    TutorialStageDialog& Init(const Line& line);

    Ref<Template> SpeakerPrefab() const;
    int GetCost() const override { return Waits() ? 1 : 0; }
    std::string Autoname() const override { return text.IsAssigned() ? "Dialog: " + text.Tag() : ""; }

private:
    void Begin() override;
    void End() override;

    bool Waits() const { return !hideNextButton && !doNotWait; }
    /// If a window is open, this changes `position` from OverHead to TopLeft for good.
    bool CanShowBubble();
    void ShowBubble(const Ref<EntityBase>& target);
    void ShowInterface(const Ref<EntityBase>& target);
    /// Returns a callback that completes the stage, unless it has ended by then.
    Action<> Completion();
};

/// Closes the speech window and the bubbles.
class TutorialStageDialogClose final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialStageDialogClose>& type);

    /// Also closes the bubbles of other tutorials, and a speech that was shown in this frame.
    bool forced = false;

    bool Weak() const { return !forced; }
    void SetWeak(bool weak) { forced = !weak; }

private:
    void Begin() override;
};

namespace ExTutorialStageDialog {

/// Appends a stage that speaks `line`, or one that closes the speech if the line has no text.
TutorialStage& AddDialog(TutorialPrefab& branch, const TutorialStageDialog::Line& line);

}  // namespace ExTutorialStageDialog

}  // namespace Tolvar::SDK
