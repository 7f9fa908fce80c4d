#pragma once

#include <variant>

#include "engine/assets/Template.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/base/EntityBase.h"
#include "gui/windows/WindowBase.h"
#include "units/appearance/MobPrefabPool.h"

namespace Tolvar::SDK {

class BubbleDialog;

/// Where a speech appears. To a dialog stage, OverHead means a bubble on the map instead of the window.
enum class TutorialPosition { TopLeft, TopRight, BottomLeft, BottomRight, OverHead, Top, Bottom, BottomCommon };

/// The window in which a character speaks. It closes two frames after it is asked to, so that a speech that follows at
/// once only replaces the text.
class UITutorialInterface final : public WindowBase {
public:
    static void Describe(TypeBuilder<UITutorialInterface>& type);

    using Speaker = std::variant<std::monostate, Ref<EntityBase>, Ref<EntityData>, Ref<Template>>;
    struct Speech {
        std::string text;
        /// Runs exactly once: on Next, when the window closes, or when another speech replaces this one. The Next
        /// button is shown only if it is set.
        Action<> onNext = {};
        TutorialPosition position = TutorialPosition::TopLeft;
        /// Lets a tap on the map close a speech that has no callback, unless `allowClosingOnMapClick` is set.
        bool forceButton = false;
        Speaker speaker = {};
        /// Lets any tap on the map close the speech.
        bool closeOnAnyClick = false;
        /// The state from which the figure in the panel starts, if not empty.
        std::string animation = {};
    };

    static StaticEvent<UITutorialInterface&> onTutorialOpen, onTutorialClose;

    /// Shows a speech. If the window doesn't exist or another window keeps it from opening, runs the callback at once.
    static void Show(const Speech& speech);
    /// A weak hide does nothing in the frame in which a speech was shown.
    enum class Hiding { Weak, Forced };
    static void Hide(Hiding hiding);
    static bool IsOpen();
    static Ref<Button> NextButton();
    static Ref<BubbleDialog> DialogBubblePrefab();

    /// Plays the state "Talk" if the character is in one of "Idle1" to "Idle4". One character talks at a time.
    static void StartMobTalking(const Ref<StateAnimator>& speaker);
    static void StartMobTalking(const EntityBase& entity);
    static void StopMobTalking();

    TutorialPosition Position() const { return position; }
    void SetPosition(TutorialPosition newPosition);
    /// Makes the tail follow `target` on the map, or point at the character panel if it is null.
    void AttachTail(const Ref<SceneObject>& target);
    void CloseCancel() { CloseRoutine.Stop(); }

    void OnCreate() override;
    void OnDestroy() override { OnNext = {}; }

private:
    bool TryClose() override;
    void OnOpen() override;
    void OnClose() override;

    void ListenToMap(const Speech& speech);
    void Present(const Speech& speech);
    void NextStep();
    void RunNext();
    void CheckWindow(WindowBase& window);
    void MoveTail(const SceneObject& target, float seconds);
    Routine<> FollowWithTail(Ref<SceneObject> target);
    Routine<> MarkJustShown();
    Routine<> CloseLater();

    static inline Ref<UITutorialInterface> instance;
    static inline Ref<StateAnimator> activeUnit;
    static inline int32_t activeAnimation = 0;  // the state of `activeUnit` before it began to talk

    // The parts of the layout. Each of them is optional.
    Ref<Button> nextButton;
    Ref<SceneObject> nextButtonImage;
    bool allowClosingOnMapClick = false;
    Ref<Label> text;
    Ref<SceneObject> dialogBubble;
    Ref<BubbleDialog> dialogBubblePrefab;
    Ref<Rect> tail;
    Ref<MobPrefabPool> mobPanel;
    Ref<Rect> mainRect, mainPanel;
    TutorialPosition position = TutorialPosition::TopLeft;

    Vec3 dialogPosition;
    Vec2 startTailSize, defaultPivot;
    bool justShown = false;
    RoutineRef<> tailRoutine, CloseRoutine;
    Action<> OnNext;
    Subscriptions mapInput;
};

}  // namespace Tolvar::SDK
