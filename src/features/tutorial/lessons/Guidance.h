#pragma once

#include "core/localisation/StringLocale.h"
#include "tutorial/speech/UITutorialInterface.h"

namespace Tolvar::SDK {

class EntityData;
class TutorialStage;

/// Speech and pointers for branches that show their steps themselves instead of through nested stages.
namespace Guidance {

/// Shows a line without a Next button. With OverHead it is a bubble over the speaker or the stage's first target; if
/// there is neither, or a window is open, it goes to the top left. An unassigned text shows nothing.
void Say(TutorialStage& stage, const StringLocale& text, TutorialPosition position, const Ref<EntityData>& speaker);
/// Points at a button with an arrow from its right.
void PointAtButton(TutorialStage& stage, const Ref<SceneObject>& button);
/// Hides the speech window and the root's bubbles.
void HideSpeech(TutorialStage& stage);
/// Also hides the root's pointer.
void HideAll(TutorialStage& stage);

}  // namespace Guidance

}  // namespace Tolvar::SDK
