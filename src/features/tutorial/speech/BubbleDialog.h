#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/events/Subscriptions.h"
#include "entities/base/EntityBase.h"
#include "gui/lists/GUIList.h"
#include "items/stacks/Item.h"
#include "progression/stages/ITutorialStageController.h"
#include "world/bubbles/Bubble.h"

namespace Tolvar::SDK {

class BubbleNode;

/// A speech bubble on the map. It slides sideways to stay on the screen, and closes when its owner's run ends.
/// Its clips are "Show" and "Hide"; "Hide" must call AnimatorFinish when it ends.
class BubbleDialog final : public Bubble, public IPointerClick {
public:
    static void Describe(TypeBuilder<BubbleDialog>& type);
    static void Reset() { Opened.clear(); }

    struct Speech {
        ITutorialStageController* owner = nullptr;
        std::string text = {};
        bool closeOnAnyClick = false;
        bool showButton = false;
        /// Runs exactly once: when the bubble closes, gets another speech or is destroyed.
        Action<> onNext = {};
        bool followCamera = false;
        std::optional<ItemList> items = {};
        std::string caption = {};
    };

    /// Shows a speech, in the anchor's existing bubble if it has one. Returns null, without running the callback, if
    /// there is no anchor or no bubble template.
    static Ref<BubbleDialog> Show(const Ref<EntityBase>& entity, const Speech& speech);
    static Ref<BubbleDialog> Show(const Ref<BubbleNode>& node, const Speech& speech);
    /// Closes the bubbles of `controller` and those without an owner, or all bubbles if it is null.
    static void Hide(ITutorialStageController* controller);
    /// Returns an entity whose view template is `prefab`, preferring `entity`. Returns `entity` if there is none.
    static Ref<EntityBase> GetTarget(const Ref<EntityBase>& entity, const Ref<Template>& prefab);

    void Init(const Speech& speech);
    void Close();
    void AnimatorFinish();
    /// Returns the sideways shift that suits the bubble's place on the screen, as a fraction of its width.
    float GetDesiredPos() const;
    void SetPosition(float fraction);

    void OnPointerClick(PointerEvent& event) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void SetOwnerTutorial(ITutorialStageController* controller);
    void RunNext();

    static inline std::vector<Ref<BubbleDialog>> Opened;

    // The parts of the layout. Each of them is optional.
    Ref<Label> Text;
    Ref<ClipPlayer> Anims;
    Ref<Button> NextButton;
    Ref<Canvas> Raycaster;
    Ref<SceneObject> CameraTarget;
    Ref<Rect> MoveableBubble;
    Ref<GUIList> ItemPrefabsList;
    Ref<Label> ItemPrefabText;
    float kCenterForce = 3;
    bool allowClosingOnMapClick = false;

    Action<> onNext;
    Ref<Component> OwnerTutorial;
    bool isClosing = false;
    float currentPos = 0;
    Subscriptions mapInput;
};

/// Shows one speech bubble at a time over an entity, for a fixed time.
class BubbleDialogShowController final : public Component {
public:
    static void Describe(TypeBuilder<BubbleDialogShowController>& type) { type.Base<Component>(); }

    void Show(const Ref<EntityBase>& entity, float seconds, std::string text, std::optional<ItemList> items = {},
              std::string caption = {});

private:
    Routine<> CloseAfter(float seconds);

    Ref<EntityBase> speaker;
    Ref<BubbleDialog> shown;
};

}  // namespace Tolvar::SDK
