#pragma once

#include "hud/dialogs/UIDialogPart.h"

namespace Engine {
class Button;
class Image;
class TextInput;
}  // namespace Engine

namespace Tolvar::SDK {

/// A title, or a text.
class UIDialogText final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogText>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;

private:
    Ref<Label> text;
};

/// Closes the dialog and does something. It may show an item, mostly a price.
class UIDialogButton final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogButton>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;
    void OnDisable() override;

private:
    Ref<Button> button;
    Ref<SceneObject> itemPanel;
    Ref<Image> itemIcon;
    Ref<Label> text, itemCount;  // these four may be missing
};

/// Gives something for watching an advert. It is hidden while there is none to watch, or where it would give coins.
class UIDialogVideo final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogVideo>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;
    void OnDisable() override;

private:
    Ref<Button> watchButton;
    Ref<Image> icon;
    Ref<Label> countText;  // may be missing
};

/// A field to write in.
class UIDialogInput final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogInput>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;
    void OnDisable() override;

private:
    Ref<TextInput> inputField;
};

/// Plays other music while the dialog is open.
class UIDialogSound final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogSound>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;
    void OnDisable() override;
};

}  // namespace Tolvar::SDK
