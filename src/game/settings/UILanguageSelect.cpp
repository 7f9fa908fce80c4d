/*
 * Builds a list of language buttons and keeps their marks and fonts up to date. A tap only calls
 * Language::SwitchLanguage; the buttons learn of the change through
 * LanguageReciever::OnLanguageChanged, which they follow while enabled. A button set to show the
 * current language looks up its name in the window's LanguageNames and initialises itself again.
 * LanguageToggleButton stands apart from this: it reports a press to its owner and waits to be
 * told whether it is selected.
 */
#include "game/settings/UILanguageSelect.h"

#include <algorithm>
#include <cmath>

#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "core/localisation/LanguageReciever.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/text/Utf8.h"
#include "game/settings/UISettingsInterface.h"
#include "gui/fonts/LanguageFontSwapperSettings.h"
#include "gui/lists/GUIList.h"
#include "gui/windows/GUIManager.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void UILanguageSelect::Describe(TypeBuilder<UILanguageSelect>& type) {
    type.Base<WindowBase>()
        .Field("BackButton", &UILanguageSelect::backButton)
        .Field("CloseButton", &UILanguageSelect::closeButton)
        .Field("Options", &UILanguageSelect::options)
        .Field("LanguageNames", &UILanguageSelect::LanguageNames);
}

void UILanguageSelect::LanguageInfo::Describe(TypeBuilder<LanguageInfo>& type) {
    type.Field("Code", &LanguageInfo::Code).Field("LocalName", &LanguageInfo::LocalName);
}

void UILanguageSelect::OnCreate() {
    if (backButton) backButton->OnClick.Add(this, [] { GUIManager::OpenWindow<UISettingsInterface>(); });
    if (closeButton) closeButton->OnClick.Add(this, [this] { Close(); });
}

void UILanguageSelect::OnOpen() {
    // The options are made at the first opening and kept, so opening the window again adds no
    // duplicates.
    if (std::exchange(isInit, true)) return;
    for (const LanguageInfo& info : LanguageNames) {
        const Ref<UILanguageSelectButton> option = options->GetItem<UILanguageSelectButton>();
        option->Init(info);
        // The code is captured by value, so the handler does not depend on the loop's reference.
        option->Button->OnClick.Add(this, [code = info.Code] { Language::SwitchLanguage(code); });
    }
}

// The button with a name ----------------------------------------------------------------------------------------------

void UILanguageSelectButton::Describe(TypeBuilder<UILanguageSelectButton>& type) {
    type.Base<GUIItem>()
        .Field("Text", &UILanguageSelectButton::text)
        .Field("Button", &UILanguageSelectButton::Button)
        .Field("mode", &UILanguageSelectButton::mode)
        .Field("ShowAsCurrentLanguage", &UILanguageSelectButton::showAsCurrentLanguage);
}

void UILanguageSelectButton::Init(const UILanguageSelect::LanguageInfo& info) {
    Init();
    // Must precede ChangedLanguage, which compares against it. When SetCurrentLanguage calls in
    // with the current language, the codes then match and the lookup does not start over.
    usedCode = info.Code;
    ChangedLanguage(Language::CurrentLanguage());
    // A button that follows the current language keeps the font it has.
    if (!showAsCurrentLanguage) SwapFont();
    text->SetText(info.LocalName);
}

// Without a mode switcher the answer is false, even for the current language.
bool UILanguageSelectButton::isActive() const { return mode && mode->Mode() == 1; }

void UILanguageSelectButton::OnEnable() {
    // Catches up with a change made while the button was disabled, since OnDisable drops the
    // subscription.
    ChangedLanguage(Language::CurrentLanguage());
    subscriptions.Add<&UILanguageSelectButton::ChangedLanguage>(LanguageReciever::OnLanguageChanged, this);
}

void UILanguageSelectButton::ChangedLanguage(LanguageCode code) {
    if (mode) mode->SetMode(code == usedCode ? 1 : 0);
    if (showAsCurrentLanguage && code != usedCode) SetCurrentLanguage(code);
}

void UILanguageSelectButton::SetCurrentLanguage(LanguageCode code) {
    const Ref<UILanguageSelect> window = GUIManager::GetWindow<UILanguageSelect>();
    // Without the window there is no list of names. In that case, and for a language not in the
    // list, the button keeps its text.
    if (!window) return;
    const auto info = std::ranges::find(window->LanguageNames, code, &UILanguageSelect::LanguageInfo::Code);
    if (info != window->LanguageNames.end()) Init(*info);
}

void UILanguageSelectButton::SwapFont() {
    // Remembered once, so that each swap starts from the original and resizing does not add up. A
    // size of 30 with a factor of 0.85 gives 25 every time, not 25 and then 21.
    if (!original) original = {text->GetFont(), text->FontSize(), text->LineSpacing()};
    Lettering chosen = *original;
    if (const auto* info = LanguageFontSwapperSettings::GetInfo(usedCode)) {
        const auto swap = std::ranges::find(info->Swaps, chosen.font, &LanguageFontSwapperSettings::SwapTarget::Source);
        if (swap != info->Swaps.end()) {
            // The size is cut to a whole number. A factor of zero or less keeps the original size.
            chosen = {swap->Target, swap->fontResize > 0 ? std::trunc(chosen.size * swap->fontResize) : chosen.size,
                      chosen.lineSpacing * swap->spacingResize};
        }
    }
    // Also applied when no swap was found, which brings back the original lettering after an
    // earlier swap.
    text->SetFont(chosen.font);
    text->SetFontSize(chosen.size);
    text->SetLineSpacing(chosen.lineSpacing);
}

// The button with a flag ----------------------------------------------------------------------------------------------

void LanguageToggleButton::Describe(TypeBuilder<LanguageToggleButton>& type) {
    type.Base<Component>()
        .Field("okImage", &LanguageToggleButton::okImage)
        .Field("frameImage", &LanguageToggleButton::frameImage)
        .Field("activeText", &LanguageToggleButton::activeText)
        .Field("passiveText", &LanguageToggleButton::passiveText)
        .Field("flagImage", &LanguageToggleButton::flagImage)
        .Field("shadow", &LanguageToggleButton::shadow)
        .Field("myLanguage", &LanguageToggleButton::myLanguage);
}

std::string LanguageToggleButton::ToStandartRegister(std::string_view label) {
    // "EN" becomes "En". Empty text is returned unchanged too.
    return Utf8::Length16(label) < 2 ? std::string(label) : Utf8::Capitalize(Utf8::ToLower(label));
}

void LanguageToggleButton::OnCreate() {
    // Both labels get the same text, as SetActive shows one or the other.
    for (const Ref<Label>& label : {activeText, passiveText}) {
        if (label) label->SetText(ToStandartRegister(ExLocalization::GetLanguageLabel(myLanguage)));
    }
    // Must run before the first SetActive, which computes the flag's size from this one.
    if (flagImage) defaultSize = flagImage->Find<Rect>()->SizeAgainstAnchors();
    if (const Ref<Button> button = Find<Button>()) {
        button->OnClick.Add(this, [this] {
            // Tested at the press, so the owner may set OnPress after creation.
            if (OnPress) OnPress(myLanguage);
        });
    }
}

void LanguageToggleButton::SetActive(bool isSelected) const {
    constexpr float SelectedScale = 1.2f;
    const auto show = [](const Ref<Component>& part, bool isShown) {
        if (part) part->GetObject().SetActive(isShown);
    };
    show(okImage, isSelected);
    show(activeText, isSelected);
    show(shadow, isSelected);
    show(frameImage, !isSelected);
    show(passiveText, !isSelected);
    // Scales from the stored size, so selecting twice does not enlarge the flag twice. A flag of
    // 50 by 40 becomes 60 by 48, and goes back to 50 by 40 when deselected.
    if (flagImage) flagImage->Find<Rect>()->SetSizeAgainstAnchors(defaultSize * (isSelected ? SelectedScale : 1));
}

}  // namespace Tolvar::SDK
