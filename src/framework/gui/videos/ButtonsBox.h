#pragma once

#include "gui/videos/UIVideoButton.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

/// A button that takes turns with others in a ButtonsBox.
class IRotatingButton {
public:
    virtual ~IRotatingButton() = default;

    Event<> OnTap;
    /// Raised with the button's object once it is ready to be shown after RefreshRotating.
    Event<Ref<SceneObject>> OnRefreshed;

    virtual bool IsReady() const = 0;
    virtual void RefreshRotating() = 0;
};

/// A video button for a ButtonsBox. Its layout calls OnTapInvoke on a click.
class VideoRotatingButton : public UIVideoButton, public IRotatingButton {
public:
    static void Describe(TypeBuilder<VideoRotatingButton>& type);

    bool IsReady() const override;
    void RefreshRotating() override;
    void OnTapInvoke() { OnTap.Raise(); }
};

/// Shows its ready buttons in turn, each for a while, with a pause between them.
class ButtonsBox final : public Component {
public:
    static void Describe(TypeBuilder<ButtonsBox>& type);

    void OnCreate() override;
    void OnEnable() override { ChangeButton(); }
    void OnDisable() override;

private:
    void ChangeButton();
    Ref<IRotatingButton> ChooseButton();
    void ShowButton(Ref<SceneObject> buttonObject);
    void HideButton();
    void AfterHideButtons();
    void DeactivateButtons() const;

    std::vector<Ref<IRotatingButton>> buttons;  // the one that was shown last is at the end
    Ref<StateAnimator> animator;
    std::string hideTrigger = "hide", showTrigger = "show";
    int timer = 0, delayHidden = 0;  // the seconds for which a button is shown, and the pause after it
    int delayRepeat = 300;           // the seconds until the next attempt if no button is ready
};

}  // namespace Tolvar::SDK
