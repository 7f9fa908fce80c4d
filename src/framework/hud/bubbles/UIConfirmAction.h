#pragma once

#include "gui/windows/WindowBase.h"
#include "world/bubbles/BubbleIcon.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class IMapObject;
enum class Icons : int;

/// Asks whether a thing is to stay where the player has dropped it: in bubbles above it, or in this window. Others may
/// ask something here, too.
class UIConfirmAction final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIConfirmAction>& type);

    /// One more bubble: something else that can be done with the thing.
    class CustomButton : public Counted {
    public:
        virtual Icons Icon() const = 0;
        virtual bool IsActive(const IMapObject& selected) const = 0;
        virtual void Press(IMapObject& selected) const = 0;
    };

    /// Fills the open window. It closes before the answer is heard.
    void Init(Action<> onConfirm, Action<> onCancel = {}, std::string_view questionTag = {});

    void OnCreate() override;
    void OnDestroy() override;

private:
    void UpdateConfirmUI(bool isVisible);
    void ShowBubbles(IMapObject& selected);
    static void AddButton(BubbleGroup& group, const Ref<BubbleIcon>& prefab, Icons icon, Action<> action);
    void Confirm() { Answer(confirm); }
    void Cancel() { Answer(cancel); }
    void Answer(const Action<>& chosen);

    Ref<Label> question;
    bool useConfirmationBubbles = true;
    Ref<BubbleIcon> confirmBubble, cancelBubble;  // what they look like
    std::vector<Shared<CustomButton>> customButtons;
    int bubblePriority = 0;

    Action<> confirm, cancel;
    Ref<BubbleGroup> bubbles;
};

/// Mirrors it.
class FlipButton final : public UIConfirmAction::CustomButton {
public:
    static void Describe(TypeBuilder<FlipButton>& type) { type.Name("Tolvar.SDK.GUI.FlipButton"); }

    Icons Icon() const override;
    bool IsActive(const IMapObject& selected) const override;
    void Press(IMapObject& selected) const override;
};

/// Takes an entity off the map, and all that belong to it, until the player wants them back.
class InStorageButton final : public UIConfirmAction::CustomButton {
public:
    static void Describe(TypeBuilder<InStorageButton>& type) { type.Name("Tolvar.SDK.GUI.InStorageButton"); }

    Icons Icon() const override;
    bool IsActive(const IMapObject& selected) const override;
    void Press(IMapObject& selected) const override;
};

}  // namespace Tolvar::SDK
