#include "gui/binding/BindText.h"

#include "core/data/NumberShortener.h"
#include "core/localisation/Language.h"
#include "engine/text/Format.h"

namespace Tolvar::SDK {

void BindText::Describe(TypeBuilder<BindText>& type) {
    type.Base<BindLabel>().Field("isLocaleTag", &BindText::isLocaleTag).Field("pattern", &BindText::pattern);
}

std::string BindText::GetText() {
    const std::string text = Value();
    switch (isLocaleTag) {
        case LocaleMode::Disabled:
            return pattern.empty() ? text : Format(pattern, {text});
        case LocaleMode::LocaleTag:
            return Language::Get(text);
        case LocaleMode::LocaleParameter:
            return Language::Get(pattern, {text});
        case LocaleMode::LocaleLocalizedParameter:
            return Language::Get(pattern, {Language::Get(text)});
    }
    return text;
}

void BindText::SetLocaleTag(std::string tag) {
    pattern = std::move(tag);
    TryRender(true);
}

void BindNumber::Describe(TypeBuilder<BindNumber>& type) {
    type.Base<BindLabel>().Field("pattern", &BindNumber::pattern).Field("isShortened", &BindNumber::isShortened);
}

std::string BindNumber::GetValueString() {
    const std::string_view form = pattern.empty() ? "{0}" : std::string_view(pattern);
    return isShortened ? Format(form, {ToStringShortened(Value())}) : Format(form, {Value()});
}

}  // namespace Tolvar::SDK
