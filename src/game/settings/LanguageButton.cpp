/*
 * Steps through the available languages in the order of their codes and keeps the label in step
 * with the current one.
 */
#include "game/settings/LanguageButton.h"

#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"

namespace Game {

using Tolvar::SDK::Language;

void LanguageButton::Describe(TypeBuilder<LanguageButton>& type) {
    type.Base<Component>()
        .Field("label", &LanguageButton::label)
        .Operation("SwitchToNext", &LanguageButton::SwitchToNext);
}

void LanguageButton::SwitchToNext() {
    const auto& available = Language::AvailableLanguages();
    if (available.empty()) return;
    // Finds the first code after the current one, even if the current one is not in the list.
    // After the last code it starts again at the first.
    const auto next = available.upper_bound(Language::CurrentLanguage());
    Language::SwitchLanguage(next != available.end() ? next->first : available.begin()->first);
}

void LanguageButton::OnEnable() {
    LanguageReciever::OnEnable();
    // Fills the label at once, without waiting for the next change of language.
    ChangedLanguage(Language::CurrentLanguage());
}

void LanguageButton::ChangedLanguage(Tolvar::SDK::LanguageCode code) {
    if (label) label->SetText(std::string(Tolvar::SDK::ExLocalization::GetLanguageLabel(code)));
}

}  // namespace Game
