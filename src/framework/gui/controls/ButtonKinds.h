#pragma once

#include "core/localisation/StringLocale.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/lists/GUIItem.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

/// A check box whose mark is an image that a click enables or disables.
class CheckBoxButton final : public Component, public IPointerClick {
public:
    static void Describe(TypeBuilder<CheckBoxButton>& type);

    /// Raised by a click, but not by SetActive.
    Event<bool> OnChange;
    bool Active() const { return checkImage->IsEnabled(); }
    void SetActive(bool isActive) { checkImage->SetEnabled(isActive); }

    void OnPointerClick(PointerEvent& event) override;

private:
    Ref<Image> checkImage;
};

/// A button that reports the start of a press. Listeners can then watch IsPressed.
class LongPressButton final : public Button {
public:
    static void Describe(TypeBuilder<LongPressButton>& type) { type.Base<Button>(); }

    Event<> OnPressed;

    void OnPointerDown(PointerEvent& event) override;
};

/// A button that spends something. It acts on the first click and hides the toast.
class ConfirmButton final : public Button {
public:
    enum class Modes { Normal, Wait };

    static void Describe(TypeBuilder<ConfirmButton>& type);

    Modes Mode() const { return mode; }
    void SetMode(Modes newMode);
    void Reset();

    void OnPointerClick(PointerEvent& event) override;
    void OnEnable() override;

private:
    Ref<ModeSwitcher> modeSwitcher;
    Ref<StateAnimator> animator;
    Modes mode = Modes::Normal;
};

/// A button that is either free or shows a price.
class PriceButton final : public Component {
public:
    enum class Modes { Free, Price };

    static void Describe(TypeBuilder<PriceButton>& type);

    Modes Mode() const { return static_cast<Modes>(mode->Mode()); }
    void SetMode(Modes newMode) { mode->SetMode(newMode); }
    void SetPrice(int value);

    Ref<Button> button;

private:
    Ref<ModeSwitcher> mode;
    Ref<Label> price;
};

/// A list item that is a button.
class SimpleButtonItem : public GUIItem {
public:
    static void Describe(TypeBuilder<SimpleButtonItem>& type);

    void Deinit() override;

protected:
    void InitButton(const Action<>& onClick);

private:
    Ref<Button> button;  // by default the one on the same object
    Token click;
};

class SimpleImageButton final : public SimpleButtonItem {
public:
    static void Describe(TypeBuilder<SimpleImageButton>& type);

    using GUIItem::Init;
    void Init(const Action<>& onClick, Ref<Sprite> sprite);

private:
    Ref<Image> image;
};

class SimpleTextButton final : public SimpleButtonItem {
public:
    static void Describe(TypeBuilder<SimpleTextButton>& type);

    using GUIItem::Init;
    void Init(const Action<>& onClick, std::string caption);

private:
    Ref<Label> text;
};

/// An on-off switch: mode 1 sets a flag of its animator.
class ToggleSlider final : public ModeSwitcher {
public:
    static void Describe(TypeBuilder<ToggleSlider>& type);

    void OnCreate() override { OnSetMode.Add<&ToggleSlider::RefreshAnimator>(this); }
    void OnEnable() override;

private:
    void RefreshAnimator(int newMode);

    std::string nameIsOnBool = "isOn";
    Ref<StateAnimator> animator;
};

/// Makes a button show a toast with the level that a feature needs.
class NeedLevelNotificator final : public Component {
public:
    static void Describe(TypeBuilder<NeedLevelNotificator>& type);

    void SendMessage();
    void OnCreate() override;

private:
    Ref<Button> button;  // by default the one on the same object
    int level = 0;
    StringLocale message;
};

}  // namespace Tolvar::SDK
