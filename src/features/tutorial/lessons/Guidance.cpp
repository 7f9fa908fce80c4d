/*
 * Shows a lesson's spoken lines and its pointer on behalf of a stage. A line goes either to a
 * bubble owned by the stage's root or to the speech window, and the pointer is filed under the
 * root component, so the hiding functions need nothing but the same stage to take them away again.
 */
#include "tutorial/lessons/Guidance.h"

#include "entities/base/EntityBase.h"
#include "gui/pointers/FloatingGUI.h"
#include "gui/windows/GUIManager.h"
#include "progression/stages/TutorialStage.h"
#include "tutorial/speech/BubbleDialog.h"
#include "tutorial/stages/TargetObjects.h"

namespace Tolvar::SDK {

void Guidance::Say(TutorialStage& stage, const StringLocale& text, TutorialPosition position,
                   const Ref<EntityData>& speaker) {
    if (!text.IsAssigned()) return;
    const Ref<Template> figure = speaker ? speaker->ViewTemplate() : nullptr;
    const Ref<EntityBase> target = BubbleDialog::GetTarget(stage.GetTarget(), figure);
    if (position == TutorialPosition::OverHead) {
        if (target && !GUIManager::AnyWindowsOpened()) {
            BubbleDialog::Show(target, {.owner = stage.Root(), .text = text.Text()});
            return;
        }
        // OverHead applies only to the bubble; from here on the line goes to the speech window.
        position = TutorialPosition::TopLeft;
    }
    // The speaker's template is the default, and a matching entity on the map replaces it below.
    UITutorialInterface::Speech speech{.text = text.Text(), .position = position, .speaker = figure};
    // A building that is merely the target doesn't take the place of a speaker who isn't on the map.
    if (target && (!figure || target->EntityData().ViewTemplate() == figure)) speech.speaker = target;
    UITutorialInterface::Show(speech);
}

void Guidance::PointAtButton(TutorialStage& stage, const Ref<SceneObject>& button) {
    FloatingGUI::ArrowShow(&RootComponent(stage), button, {1, 0, 0}, -90);
}

void Guidance::HideSpeech(TutorialStage& stage) {
    UITutorialInterface::Hide(UITutorialInterface::Hiding::Forced);
    BubbleDialog::Hide(stage.Root());
}

void Guidance::HideAll(TutorialStage& stage) {
    HideSpeech(stage);
    FloatingGUI::Hide(&RootComponent(stage));
}

}  // namespace Tolvar::SDK
