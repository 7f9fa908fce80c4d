#pragma once

#include <deque>

#include "characters/dialogue/AnimatedDialogueActor.h"
#include "engine/graphs/DialogueTree.h"
#include "engine/input/PointerEvent.h"
#include "gui/binding/BDItem.h"
#include "gui/binding/BDValues.h"
#include "gui/lists/GUIItem.h"
#include "gui/lists/IBindableViewModel.h"

namespace Tolvar::SDK {

class BindTextAnimated;
class GUIList;

/// The button of one option of a choice.
class DialogueOption final : public GUIItem, public IViewModel {
public:
    static void Describe(TypeBuilder<DialogueOption>& type);

    /// The key of the option's text.
    BDString Text;
    /// Has no record if the option is free.
    BDItem Price;
    BDBool NeedsVideo;
    BDAction Choose;
};

/// Shows dialogues: the actors' portraits, a line that types itself out, and the options of a choice. A tap completes
/// the line or goes on. It takes an option's price or shows its video before it reports the choice.
///
/// If several dialogues run at once, their lines are shown in the order in which they arrive.
class DialoguePresenter final : public Component, public IDialoguePresenter, public IPointerClick, public IViewModel {
public:
    static void Describe(TypeBuilder<DialoguePresenter>& type);

    /// The speaker's name and the line, both translated.
    BDString Speaker, Line;
    BDColor SpeakerColor;
    /// Whether a tap would go on to the next line.
    BDBool CanContinue;

    void OnDialogueStarted(DialogueTree& dialogue) override;
    void OnDialogueEnded(DialogueTree& dialogue) override;
    /// Returns a copy of the template in `actorFolder` that has this name.
    Ref<IDialogueActor> ProvideActor(std::string_view actorName) override;
    void ShowStatement(const DialogueStatement& statement) override;
    void ShowChoice(const DialogueChoice& choice) override;
    void ApplyActorState(const DialogueActorState& state) override;

    void OnPointerClick(PointerEvent&) override { Advance(); }
    /// Does what a tap does: it skips the actors' moves, completes the line, or goes on.
    void Advance();

    void OnCreate() override;
    void OnDestroy() override { prompts.clear(); }

private:
    /// A line or a choice that waits for the player.
    struct Prompt : Counted {
        Ref<const GraphNode> node;
        std::string speaker;
        DialogueStatement statement;
        std::optional<DialogueChoice> choice;
    };

    void SetOpen(bool isOpen);
    void Enqueue(const Shared<Prompt>& prompt);
    void ShowFirstPrompt();
    void ShowOptions(Prompt& prompt);
    /// Removes `prompt` and continues its dialogue, with `option` if it is a choice.
    void Answer(Prompt& prompt, int option = 0);
    void UpdateCanContinue();
    void UpdateActors(DialogueTree& dialogue);

    Ref<SceneObject> screen;  // active while a dialogue runs
    Ref<SceneObject> stage;   // the parent of the actors
    Ref<BindTextAnimated> typist;
    Ref<GUIList> options;
    std::string actorFolder, videoTag = "dialogue", paymentTag = "dialogue", advanceSound;
    std::vector<std::string> remainingUIParts;
    Color inactiveTint{0.7f, 0.7f, 0.75f, 1};

    std::vector<Ref<DialogueTree>> dialogues;
    std::deque<Shared<Prompt>> prompts;  // The first one is shown.
    Ref<Prompt> shown;
    std::vector<Ref<AnimatedDialogueActor>> actors;
};

}  // namespace Tolvar::SDK
