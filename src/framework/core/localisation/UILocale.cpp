/*
 * Writes the text of a key to a label, and does so again when the component is enabled, its key or
 * values change, or the language changes. These paths all end in Rewrite, which decides how the
 * text is made.
 */
#include "core/localisation/UILocale.h"

#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Writing.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void UILocale::Describe(TypeBuilder<UILocale>& type) {
    type.Name("Tolvar.SDK.UILocale")
        .Base<Component>()
        .Field("tag", &UILocale::tag)
        .Field("capital", &UILocale::capital)
        .Field("fullCapital", &UILocale::fullCapital)
        .Field("data", &UILocale::data)
        .Field("text", &UILocale::text)
        .Operation("SetLocaleTag", &UILocale::SetLocaleTag);
}

// Values from an earlier Localize stay and are filled into the new key's text.
void UILocale::SetLocaleTag(std::string newTag) {
    tag = std::move(newTag);
    Rewrite();
}

void UILocale::Localize(std::string newTag, std::vector<std::string> values) {
    // Stored first, because SetLocaleTag rewrites the label at once.
    data = std::move(values);
    SetLocaleTag(std::move(newTag));
}

void UILocale::UpdateData(std::vector<std::string> values) {
    data = std::move(values);
    Rewrite();
}

void UILocale::OnEnable() {
    LanguageReciever::OnEnable();
    Rewrite();
}

void UILocale::Rewrite() {
    if (tag.empty()) return;
    if (!text) text = GetObject().FindBelow<Writing>();
    if (!text) return;
    // Values take precedence over both capital flags, and fullCapital over capital.
    if (!data.empty()) {
        text->SetText(Language::Get(tag, data));
    } else if (fullCapital) {
        text->SetText(ExLocalization::FullCapitalLocalize(tag));
    } else {
        text->SetText(capital ? ExLocalization::CapitalLocalize(tag) : Language::Get(tag));
    }
}

}  // namespace Tolvar::SDK
