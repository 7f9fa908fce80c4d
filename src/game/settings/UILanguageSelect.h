#pragma once

#include "core/localisation/LanguageCode.h"
#include "gui/lists/GUIItem.h"
#include "gui/windows/WindowBase.h"

namespace Engine {
class Button;
class Font;
class Image;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class ModeSwitcher;

/// Lists the languages that the game offers, and switches to the one that the player taps.
class UILanguageSelect final : public WindowBase {
public:
    static void Describe(TypeBuilder<UILanguageSelect>& type);

    struct LanguageInfo {
        static void Describe(TypeBuilder<LanguageInfo>& type);
        LanguageCode Code = LanguageCode::N;
        std::string LocalName;  // in that language
    };

    std::vector<LanguageInfo> LanguageNames;

    void OnCreate() override;

private:
    void OnOpen() override;

    Ref<Button> backButton, closeButton;  // Both are optional. The back button opens the settings.
    Ref<GUIList> options;

    bool isInit = false;
};

/// Shows the name of a language in a font that suits it, and marks the current language.
class UILanguageSelectButton final : public GUIItem {
public:
    static void Describe(TypeBuilder<UILanguageSelectButton>& type);

    Ref<Engine::Button> Button;

    using GUIItem::Init;
    void Init(const UILanguageSelect::LanguageInfo& info);
    bool isActive() const;

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    struct Lettering {
        Ref<Font> font;
        float size, lineSpacing;
    };

    void ChangedLanguage(LanguageCode code);
    void SetCurrentLanguage(LanguageCode code);
    void SwapFont();

    Ref<Label> text;
    Ref<ModeSwitcher> mode;              // Optional; mode 1 marks the current language.
    bool showAsCurrentLanguage = false;  // The button always names the current language.

    std::optional<Lettering> original;
    LanguageCode usedCode = LanguageCode::N;
    Subscriptions subscriptions;
};

/// An entry with a flag, for a list of languages. Its owner sets `OnPress` and calls `SetActive`.
class LanguageToggleButton final : public Component {
public:
    static void Describe(TypeBuilder<LanguageToggleButton>& type);
    /// Returns the text with only its first letter in capitals. A single letter stays as it is.
    static std::string ToStandartRegister(std::string_view label);

    Action<LanguageCode> OnPress;

    /// Marks the entry as selected or not.
    void SetActive(bool isSelected) const;

    void OnCreate() override;
    void OnDestroy() override { OnPress = {}; }

private:
    Ref<Image> okImage, frameImage, flagImage, shadow;
    Ref<Label> activeText, passiveText;
    LanguageCode myLanguage = LanguageCode::N;

    Vec2 defaultSize;  // of the flag
};

}  // namespace Tolvar::SDK
