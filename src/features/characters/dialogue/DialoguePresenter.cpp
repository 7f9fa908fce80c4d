/*
 * Runs the dialogue screen from the first started dialogue until the last one ends. Statements and
 * choices become prompts in one queue, and ShowFirstPrompt shows the front one after dropping
 * those whose graph node has stopped. A tap or a chosen option leads to Answer, which removes the
 * prompt, shows the next and only then calls back into the dialogue. Actors are built on demand,
 * kept by name while the screen is open, and reordered and tinted together after each state
 * change.
 */
#include "characters/dialogue/DialoguePresenter.h"

#include "characters/dialogue/ChoiceConditions.h"
#include "core/facades/AdsTolvar.h"
#include "core/localisation/Language.h"
#include "core/runtime/AudioController.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Template.h"
#include "engine/canvas/Image.h"
#include "engine/log/Log.h"
#include "gui/binding/BindTextAnimated.h"
#include "gui/lists/GUIList.h"
#include "gui/videos/WatchVideo.h"
#include "gui/windows/GUIManager.h"
#include "items/payment/Payment.h"
#include "world/camera/GameCamera.h"
#include "world/queue/QueueConditionEvent.h"

namespace Tolvar::SDK {

namespace {

bool OptionNeedsVideo(const DialogueChoice::Option& option) {
    // An option without a condition gives a null pointer here and so needs no video.
    const auto* const rule = dynamic_cast<const AdRequired*>(option.condition.Get());
    return rule != nullptr && rule->IsAdRequired();
}

Shared<Item> PriceOfOption(const DialogueChoice::Option& option) {
    const auto* const rule = dynamic_cast<const ItemRequired*>(option.condition.Get());
    // A count of zero or less makes the option free, just like a missing condition.
    return rule != nullptr && rule->IsItemRequired() ? rule->GetPrice() : nullptr;
}

}  // namespace

void DialogueOption::Describe(TypeBuilder<DialogueOption>& type) {
    type.Base<GUIItem>()
        .Property("Text", &DialogueOption::Text)
        .Property("Price", &DialogueOption::Price)
        .Property("NeedsVideo", &DialogueOption::NeedsVideo)
        .Property("Choose", &DialogueOption::Choose);
}

void DialoguePresenter::Describe(TypeBuilder<DialoguePresenter>& type) {
    type.Base<Component>()
        .Field("screen", &DialoguePresenter::screen)
        .Field("stage", &DialoguePresenter::stage)
        .Field("typist", &DialoguePresenter::typist)
        .Field("options", &DialoguePresenter::options)
        .Field("actorFolder", &DialoguePresenter::actorFolder)
        .Field("videoTag", &DialoguePresenter::videoTag)
        .Field("paymentTag", &DialoguePresenter::paymentTag)
        .Field("advanceSound", &DialoguePresenter::advanceSound)
        .Field("remainingUIParts", &DialoguePresenter::remainingUIParts)
        .Field("inactiveTint", &DialoguePresenter::inactiveTint)
        .Operation("Advance", &DialoguePresenter::Advance)
        .Property("Speaker", &DialoguePresenter::Speaker)
        .Property("Line", &DialoguePresenter::Line)
        .Property("SpeakerColor", &DialoguePresenter::SpeakerColor)
        .Property("CanContinue", &DialoguePresenter::CanContinue);
}

void DialoguePresenter::OnCreate() {
    DialogueTree::SetPresenter(this);
    if (typist) typist->AnimationFinished.OnChanged.Add<&DialoguePresenter::UpdateCanContinue>(this);
}

// Opening and closing -------------------------------------------------------------------------------------------------

void DialoguePresenter::OnDialogueStarted(DialogueTree& dialogue) {
    dialogues.emplace_back(&dialogue);
    // Only the first dialogue opens the screen. Opening it again for a second one would wipe the
    // line that is being shown.
    if (dialogues.size() == 1) SetOpen(true);
}

void DialoguePresenter::OnDialogueEnded(DialogueTree& dialogue) {
    std::erase(dialogues, Ref(&dialogue));
    // The ended dialogue's prompts are dropped here, because their nodes no longer run. A prompt
    // of another dialogue can then move up.
    ShowFirstPrompt();
    if (dialogues.empty()) SetOpen(false);
}

void DialoguePresenter::SetOpen(bool isOpen) {
    if (isOpen) {
        GUIManager::CloseAllWindows();
        GUIManager::UIHideAll(this, remainingUIParts);
        // Map events block the interface, but the player needs this screen and the payment dialogs above it.
        GameCamera::Allow(this, Restrictions::UI);
        // Without this, the last line of the previous dialogue would still be there when the
        // screen opens.
        Speaker.SetValue("");
        Line.SetValue("");
    } else {
        GUIManager::UIReset(this);
        GameCamera::Disallow(this);
        // They must be gone at once, or a dialogue that starts in this frame would still find them.
        for (const Ref<AnimatedDialogueActor>& actor : std::exchange(actors, {})) {
            if (actor) actor->GetObject().DestroyNow();
        }
    }
    QueueConditionEvent::SetBusy(*this, isOpen);
    if (screen) screen->SetActive(isOpen);
}

// Actors --------------------------------------------------------------------------------------------------------------

Ref<IDialogueActor> DialoguePresenter::ProvideActor(std::string_view actorName) {
    // This search relies on the object's name, which is set below when the actor is built. Asking
    // twice for one name therefore gives the same actor.
    const auto known = std::ranges::find_if(actors, [&](const auto& actor) { return actor->Name() == actorName; });
    if (known != actors.end()) return *known;

    const Ref<Template> portrait = Assets::Get<Template>(fmt::format("{}/{}", actorFolder, actorName));
    if (!portrait) return nullptr;
    SceneObject& object = portrait->Build(stage.Get());
    object.SetName(std::string(actorName));
    const Ref<AnimatedDialogueActor> actor = actors.emplace_back(&object.FindOrAdd<AnimatedDialogueActor>());
    // Visibility is cleared before activation because OnEnable sends the stored flag to the
    // animator, and that flag starts as true. The actor appears once ApplyActorState says so.
    actor->SetVisible(false);
    object.SetActive(true);
    return actor;
}

void DialoguePresenter::ApplyActorState(const DialogueActorState& state) {
    if (!state.actor) return;
    if (state.expression.HasChanged()) state.actor->SetExpression(state.expression.Get());
    if (auto* const placed = dynamic_cast<IDialogueActorWithPosition*>(state.actor.Get())) {
        placed->SetVisible(state.visible.Get());
        if (state.position.WasSet())
            placed->SetPosition(Shared(dynamic_cast<IDialogueActorPosition*>(state.position.Get().Get())));
    }
    // With several dialogues running, the one started last decides which actors are tinted as
    // inactive.
    if (!dialogues.empty()) UpdateActors(*dialogues.back());
}

// Some nodes deactivate the other actors without a message, so all of them are updated together.
void DialoguePresenter::UpdateActors(DialogueTree& dialogue) {
    // A stable sort keeps actors of equal order as they were, so they don't swap places between
    // updates. Orders 2, 0, 2 for A, B, C give B, A, C.
    std::ranges::stable_sort(actors, {}, [](const auto& actor) { return actor->Position()->Values().Order; });
    for (int i = 0; const Ref<AnimatedDialogueActor>& actor : actors) {
        actor->GetObject().SetSiblingIndex(i++);
        if (!actor->IsVisible()) continue;
        const Color tint = dialogue.StateOf(actor).active.Get() ? Color{1, 1, 1, 1} : inactiveTint;
        for (const Ref<Image>& part : actor->GetObject().FindAllBelow<Image>(Search::All)) part->SetColor(tint);
    }
}

// Lines and choices ---------------------------------------------------------------------------------------------------

void DialoguePresenter::ShowStatement(const DialogueStatement& statement) {
    const auto prompt = MakeShared<Prompt>();
    prompt->node = statement.node;
    prompt->statement = statement;
    if (statement.actor) {
        // A name set in the dialogue's own state wins and is used as it is. Otherwise the actor's
        // name serves as a translation key.
        prompt->speaker = dynamic_cast<DialogueTree&>(statement.node->GetGraph()).StateOf(statement.actor).name.Get();
        if (prompt->speaker.empty()) prompt->speaker = Language::Get(statement.actor->ActorName());
    }
    Enqueue(prompt);
}

void DialoguePresenter::ShowChoice(const DialogueChoice& choice) {
    const auto prompt = MakeShared<Prompt>();
    // A choice carries no node, so the owner of its callback is used. If that is not a graph node,
    // the result is null and ShowFirstPrompt drops the prompt.
    prompt->node = dynamic_cast<const GraphNode*>(choice.onChosen.AsHandler().Owner());
    prompt->choice = choice;
    Enqueue(prompt);
}

void DialoguePresenter::Enqueue(const Shared<Prompt>& prompt) {
    prompts.push_back(prompt);
    ShowFirstPrompt();
}

void DialoguePresenter::ShowFirstPrompt() {
    std::erase_if(prompts, [](const Shared<Prompt>& prompt) { return !prompt->node || !prompt->node->IsRunning(); });
    const Ref<Prompt> first = prompts.empty() ? nullptr : prompts.front().Get();
    // Stores the new front and compares it with the old one. If it is unchanged, the text and
    // buttons stay untouched, so a newly queued prompt does not disturb the current one.
    if (std::exchange(shown, first) == first) return;

    // The buttons go whatever comes next. A statement with empty text leaves the previous speaker
    // and line on screen but still waits for the player.
    if (options) options->Clear();
    if (first && first->choice) {
        ShowOptions(*first);
    } else if (first && !first->statement.text.empty()) {
        Speaker.SetValue(first->speaker);
        if (first->statement.actor) SpeakerColor.SetValue(first->statement.actor->DialogueColor());
        Line.SetValue(Language::Get(first->statement.text));
    }
    UpdateCanContinue();
}

void DialoguePresenter::ShowOptions(Prompt& prompt) {
    // Works on a copy, so the prompt keeps its full list of options.
    std::vector<DialogueChoice::Option> offered = prompt.choice->options;
    // Without a video, its option is left out. If that left nothing to choose, those options are free instead.
    const bool hasVideo = AdsTolvar::RewardVideoReady(videoTag);
    // With no video ready, a free A and a video option B leave only A. If both need a video, both
    // stay, and `needsVideo` is false for each below.
    if (!hasVideo && !std::ranges::all_of(offered, OptionNeedsVideo)) std::erase_if(offered, OptionNeedsVideo);

    for (int i = 0; const DialogueChoice::Option& option : offered) {
        const bool needsVideo = hasVideo && OptionNeedsVideo(option);
        const Shared<Item> price = PriceOfOption(option);
        const Ref<DialogueOption> button = options->GetItem<DialogueOption>(i++);
        button->Init();
        button->Text.SetValue(option.text);
        // An item without an ID and with count 0 tells the button that the option is free.
        button->Price.SetValue(price ? price : MakeShared<Item>(Item::NoID, 0));
        button->NeedsVideo.SetValue(needsVideo);
        // The callbacks belong to the prompt, so nothing is charged once its dialogue has been interrupted.
        button->Choose.SetValue(Action<>(&prompt, [this, &prompt, price, needsVideo, index = option.index] {
            // `index` is the option's own number, not the button's row. If option 0 was left out,
            // the first button still reports 1.
            const Action<> take(&prompt, [this, &prompt, index] { Answer(prompt, index); });
            // An option has one condition, so it can have a price or a video but not both.
            if (price) return Payment::Pay(*price, take, {}, paymentTag);
            needsVideo ? WatchVideo(videoTag, take) : take();
        }));
    }
}

void DialoguePresenter::Advance() {
    for (const Ref<AnimatedDialogueActor>& actor : actors) {
        // The tap ends here even if this transition can't be skipped, so the dialogue does not go
        // on while an actor moves.
        if (actor->IsAnimationActive()) return actor->SkipAnimation();
    }
    if (CanContinue.Value()) {
        if (!advanceSound.empty()) AudioController::Play(advanceSound);
        // `shown` is set here, since CanContinue is true only for a shown statement.
        Answer(*shown);
    } else if (typist) {
        typist->Skip();
    }
}

void DialoguePresenter::Answer(Prompt& prompt, int option) {
    // A payment or video may finish after its prompt has been answered or replaced. Such a late
    // answer is ignored.
    if (shown != &prompt) return;
    // This reference keeps the prompt alive after it leaves the queue. Its callback runs last
    // because it may add the next prompt or end the dialogue.
    const Shared<Prompt> answered = prompts.front();
    prompts.pop_front();
    ShowFirstPrompt();
    answered->choice ? answered->choice->onChosen(option) : answered->statement.onContinue();
}

void DialoguePresenter::UpdateCanContinue() {
    // A choice never continues by a tap, it needs an option. Without a typist, a statement can
    // continue at once.
    CanContinue.SetValue(shown && !shown->choice && (!typist || typist->AnimationFinished.Value()));
}

}  // namespace Tolvar::SDK
