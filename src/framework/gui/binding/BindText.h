#pragma once

#include "engine/canvas/Label.h"
#include "gui/binding/BindLabel.h"

namespace Tolvar::SDK {

/// Shows a string on a label. By default the string is a language key.
class BindText : public BindLabel<std::string, Label> {
public:
    enum class LocaleMode : int {
        Disabled,                 // the string is shown as it is, or substituted into `pattern`
        LocaleTag,                // the string is a language key
        LocaleParameter,          // `pattern` is a language key, and the string is its parameter
        LocaleLocalizedParameter  // both are language keys
    };

    static void Describe(TypeBuilder<BindText>& type);

    /// Returns the text that the label should show.
    std::string GetText();
    const std::string& Pattern() const { return pattern; }
    void SetPattern(std::string newPattern) { pattern = std::move(newPattern); }
    /// Sets the pattern and renders immediately.
    void SetLocaleTag(std::string tag);
    /// Returns whether the pattern is a language key.
    bool NeedLocaleTag() const { return isLocaleTag >= LocaleMode::LocaleParameter; }

protected:
    void Render() override { target->SetText(GetText()); }

private:
    LocaleMode isLocaleTag = LocaleMode::LocaleTag;
    std::string pattern;
};

/// Shows a number on a label.
class BindNumber final : public BindLabel<double, Label> {
public:
    static void Describe(TypeBuilder<BindNumber>& type);

    std::string GetValueString();

private:
    void Render() override { target->SetText(GetValueString()); }

    std::string pattern;  // number styles such as {0:N0} apply only without isShortened
    bool isShortened = true;
};

}  // namespace Tolvar::SDK
