#pragma once

#include "gui/windows/WindowBase.h"
#include "world/bubbles/BubbleIcon.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class EntityData;
class IMapObject;
enum class Icons : int;

/// Asks the player to confirm the position of a dropped map object, using either bubbles above the object or this
/// window. Other code can use the window for its own questions.
class UIConfirmAction final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIConfirmAction>& type);

    /// An extra bubble that offers another action on the selected object.
    class CustomButton : public Counted {
    public:
        virtual Icons Icon() const = 0;
        virtual bool IsActive(const IMapObject& selected) const = 0;
        virtual void Press(IMapObject& selected) const = 0;
    };

    /// Sets the callbacks and the question of the open window. The window closes before a callback runs.
    void Init(Action<> onConfirm, Action<> onCancel = {}, std::string_view questionTag = {});

    void OnCreate() override;
    void OnDestroy() override;

private:
    void UpdateConfirmUI(bool isVisible);
    void ShowBubbles(IMapObject& selected);
    void ShowFit(bool fits) const;
    static Ref<BubbleIcon> AddButton(BubbleGroup& group, const Ref<BubbleIcon>& prefab, Icons icon, Action<> action);
    void Confirm() { Answer(confirm); }
    void Cancel() { Answer(cancel); }
    void Answer(const Action<>& chosen);

    Ref<Label> question;
    bool useConfirmationBubbles = true;
    Ref<BubbleIcon> confirmBubble, cancelBubble;  // The templates of the two bubbles.
    std::vector<Shared<CustomButton>> customButtons;
    int bubblePriority = 0;

    Action<> confirm, cancel;
    Ref<BubbleGroup> bubbles;
    Ref<BubbleIcon> tick;  // The confirm bubble that is being shown.
};

/// Flips the selected object.
class FlipButton final : public UIConfirmAction::CustomButton {
public:
    static void Describe(TypeBuilder<FlipButton>& type) { type.Name("Tolvar.SDK.GUI.FlipButton"); }

    Icons Icon() const override;
    bool IsActive(const IMapObject& selected) const override;
    void Press(IMapObject& selected) const override;
};

/// Moves the selected entity and its child entities from the map into storage.
class InStorageButton final : public UIConfirmAction::CustomButton {
public:
    static void Describe(TypeBuilder<InStorageButton>& type) { type.Name("Tolvar.SDK.GUI.InStorageButton"); }

    /// Asks whether the player could place an entity of this kind again in the current scene.
    static StaticEvent<bool(const EntityData&)> OnCanReturn;

    Icons Icon() const override;
    bool IsActive(const IMapObject& selected) const override;
    void Press(IMapObject& selected) const override;
};

}  // namespace Tolvar::SDK
