#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/localisation/LanguageReciever.h"

namespace Engine {
class WorldLabel;
}

namespace Tolvar::SDK {

/// Keeps a text in the world in the player's language. Unlike UILocale, it formats its arguments, as in "{0:N0}".
class TextMeshLocale final : public LanguageReciever {
public:
    static void Describe(TypeBuilder<TextMeshLocale>& type);

    const std::string& LocaleTag() const { return tag; }
    /// These throw a FormatError if the text doesn't fit the arguments.
    void Localize(std::string newTag, std::vector<Value> arguments);
    void UpdateData(std::vector<Value> arguments) { Localize(tag, std::move(arguments)); }

    void OnEnable() override;

private:
    void ChangedLanguage(LanguageCode) override { Rewrite(); }
    void Rewrite();

    std::string tag;
    std::optional<std::vector<Value>> data;  // without any, the text isn't formatted at all
    Ref<WorldLabel> text;                    // defaults to the first one on this object or below
};

}  // namespace Tolvar::SDK
