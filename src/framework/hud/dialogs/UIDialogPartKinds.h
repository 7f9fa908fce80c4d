#pragma once

#include "hud/dialogs/UIDialogPart.h"

namespace Engine {
class Button;
class Image;
class TextInput;
}  // namespace Engine

namespace Tolvar::SDK {

/// Displays a title or a text.
class UIDialogText final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogText>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;

private:
    Ref<Label> text;
};

/// A button that closes the dialog and runs an action. It can display an item, usually a price.
class UIDialogButton final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogButton>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;
    void OnDisable() override;

private:
    Ref<Button> button;
    Ref<SceneObject> itemPanel;
    Ref<Image> itemIcon;
    Ref<Label> text, itemCount;  // All fields except `button` are optional.
    Ref<Image> face;
    Ref<Sprite> gemFace;  // Replaces the face's sprite while the button's item is gems.

    Ref<Sprite> normalFace;
};

/// A button that grants a reward for watching an advert. It is hidden if no advert is available or the reward is coins.
class UIDialogVideo final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogVideo>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;
    void OnDisable() override;

private:
    Ref<Button> watchButton;
    Ref<Image> icon;
    Ref<Label> countText;  // Optional.
};

/// A text input field, which has the focus from the start. Enter presses the dialog's main button.
class UIDialogInput final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogInput>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;
    void OnDisable() override;

private:
    Ref<TextInput> inputField;
};

/// Plays different music while the dialog is open.
class UIDialogSound final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogSound>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;
    void OnDisable() override;

private:
    bool isPlaying = false;
};

}  // namespace Tolvar::SDK
