/*
 * Stages that speak a tutorial line or close the speech. A dialog stage looks for an entity that
 * matches its speaker, then chooses a bubble on the map or the speech window. The line carries a
 * callback that completes the stage, or none if the stage doesn't wait, and then the stage
 * completes right after showing it. Showing a line can run the callback of the one it replaces, so
 * both paths guard against a stage that has ended meanwhile.
 */
#include "tutorial/speech/DialogStages.h"

#include "gui/windows/GUIManager.h"
#include "progression/stages/TutorialPrefab.h"
#include "tutorial/speech/BubbleDialog.h"
#include "world/bubbles/BubbleNode.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void TutorialStageDialog::Describe(TypeBuilder<TutorialStageDialog>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Windows/Dialog")
        .Constant("Description", "Отображает диалоговое окно.")
        .Field("text", &TutorialStageDialog::text)
        .Field("data", &TutorialStageDialog::data)
        .Field("hideNextButton", &TutorialStageDialog::hideNextButton)
        .Field("position", &TutorialStageDialog::position)
        .Field("doNotWait", &TutorialStageDialog::doNotWait)
        .Field("closeOnAnyClick", &TutorialStageDialog::closeOnAnyClick)
        .Field("followBubbleDialog", &TutorialStageDialog::followBubbleDialog)
        .Field("speakerCharacter", &TutorialStageDialog::speakerCharacter);
}

TutorialStageDialog& TutorialStageDialog::Init(const Line& line) {
    text = line.text;
    hideNextButton = line.hideNextButton;
    position = line.position;
    doNotWait = line.doNotWait;
    speakerCharacter = {.Entity = line.speaker, .Animation = ""};
    return *this;
}

Ref<Template> TutorialStageDialog::SpeakerPrefab() const {
    return speakerCharacter.Entity ? speakerCharacter.Entity->ViewTemplate() : nullptr;
}

void TutorialStageDialog::Begin() {
    const Ref<EntityBase> target = BubbleDialog::GetTarget(GetTarget(), SpeakerPrefab());
    if (CanShowBubble()) return ShowBubble(target);
    ShowInterface(target);
}

// Takes back what ShowBubble or ShowInterface allowed. A stage that doesn't wait never asked for
// it.
void TutorialStageDialog::End() { GameCamera::Disallow(this); }

bool TutorialStageDialog::CanShowBubble() {
    if (position == TutorialPosition::OverHead && GUIManager::AnyWindowsOpened()) position = TutorialPosition::TopLeft;
    return position == TutorialPosition::OverHead;
}

// The callback remembers the phase in which it was made. If the stage is gone or its phase has
// moved on when the callback runs, nothing happens, so a late click on an old speech can't
// complete a later run.
Action<> TutorialStageDialog::Completion() {
    return Action<>(this, [stage = Ref(this), begun = Phase()] {
        if (stage && stage->Phase() == begun) stage->Complete();
    });
}

void TutorialStageDialog::ShowBubble(const Ref<EntityBase>& target) {
    UITutorialInterface::Hide(UITutorialInterface::Hiding::Weak);
    const Ref<TutorialStageDialog> self = this;
    const uint32_t begun = Phase();
    const BubbleDialog::Speech speech{.owner = Root(),
                                      .text = text.Get(data),
                                      .closeOnAnyClick = closeOnAnyClick,
                                      .showButton = !hideNextButton,
                                      .onNext = Waits() ? Completion() : Action<>(),
                                      .followCamera = followBubbleDialog};
    Ref<BubbleDialog> bubble;
    if (target) {
        bubble = BubbleDialog::Show(target, speech);
    } else if (!UITargets().empty() && UITargets().front()) {
        // With no entity on the map, the bubble can hang on the first UI target, if a BubbleNode
        // is found below it.
        bubble = BubbleDialog::Show(UITargets().front()->FindBelow<BubbleNode>(Search::All), speech);
    }
    if (!self || Phase() != begun) return;  // the callback of the replaced speech has ended this stage
    // Show returns null without running the callback, so a stage that got no bubble must complete
    // itself, or it would wait forever.
    if (!bubble || !Waits()) return Complete();
    GameCamera::Allow(this, Restrictions::None, std::vector<Ref<SceneObject>>{&bubble->GetObject()});
}

void TutorialStageDialog::ShowInterface(const Ref<EntityBase>& target) {
    BubbleDialog::Hide(Root());
    const Action<> complete = Completion();
    const bool waits = Waits();
    UITutorialInterface::Speech speech{.text = text.Get(data),
                                       .onNext = waits ? complete : Action<>(),
                                       .position = position,
                                       .forceButton = doNotWait && !hideNextButton,
                                       .speaker = SpeakerPrefab(),
                                       .closeOnAnyClick = closeOnAnyClick && !hideNextButton};
    // The speaker's own prefab comes first, then an entity on the map, then the view template set
    // above. A start animation is passed only with the first, and one made of blanks counts as
    // none.
    if (const Ref<Template> model = speakerCharacter.Entity ? speakerCharacter.GetPrefab() : nullptr) {
        speech.speaker = model;
        const std::string& animation = speakerCharacter.Animation;
        if (animation.find_first_not_of(" \t\r\n") != std::string::npos) speech.animation = animation;
    } else if (target) {
        speech.speaker = target;
    }
    // This comes before Show, which runs the callback at once if the window can't open. The stage
    // then ends inside Show, and a permission given afterwards would outlast it.
    if (const auto window = GUIManager::GetWindow<UITutorialInterface>(); window && waits) {
        GameCamera::Allow(this, Restrictions::None, std::vector<Ref<SceneObject>>{&window->GetObject()});
    }
    UITutorialInterface::Show(speech);
    // The speech got no callback, so the stage completes here. `complete` was made before Show and
    // does nothing if a replaced callback has already ended the stage.
    if (!waits) complete();
}

void TutorialStageDialogClose::Describe(TypeBuilder<TutorialStageDialogClose>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Windows/DialogClose")
        .Constant("Description", "Скрывает окно диалогов.")
        .Field("forced", &TutorialStageDialogClose::forced);
}

void TutorialStageDialogClose::Begin() {
    BubbleDialog::Hide(forced ? nullptr : Root());
    UITutorialInterface::Hide(forced ? UITutorialInterface::Hiding::Forced : UITutorialInterface::Hiding::Weak);
    Complete();
}

TutorialStage& ExTutorialStageDialog::AddDialog(TutorialPrefab& branch, const TutorialStageDialog::Line& line) {
    if (line.text.IsAssigned()) return branch.AddStage<TutorialStageDialog>().Init(line);
    return branch.AddStage<TutorialStageDialogClose>();
}

}  // namespace Tolvar::SDK
