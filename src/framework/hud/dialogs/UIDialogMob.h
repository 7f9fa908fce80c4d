#pragma once

#include "hud/dialogs/UIDialogPart.h"

namespace Engine {
class Button;
class Image;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

class MobPrefabPool;

/// Shows the speaker as a living figure with a speech bubble. An unknown speaker is shown as the pool's default figure.
class UIDialogMob : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogMob>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;
    /// Overrides must call the base.
    void OnDisable() override;

private:
    Ref<SceneObject> mobBubble;
    Ref<Label> mobBubbleText;
    Ref<Label> mobNameText;  // Optional.
    Ref<MobPrefabPool> prefabPool;
    Ref<Image> portrait;  // Optional. It shows the speaker's icon for as long as this part is shown.
    Ref<Sprite> replacedPicture;
};

/// A speaker whose bubble has a button. The button doesn't close the dialog.
class UIDialogMobButton final : public UIDialogMob {
public:
    static void Describe(TypeBuilder<UIDialogMobButton>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;
    void OnDisable() override;

private:
    Ref<Label> mobBubbleButtonText;
    Ref<Button> mobBubbleButton;
};

}  // namespace Tolvar::SDK
