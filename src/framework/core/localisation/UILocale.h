#pragma once

#include <string>
#include <vector>

#include "core/localisation/LanguageReciever.h"

namespace Engine {
class Writing;
}

namespace Tolvar::SDK {

/// Keeps a label, on a canvas or in the world, in the player's language. Without a key it leaves the text alone.
class UILocale final : public LanguageReciever {
public:
    static void Describe(TypeBuilder<UILocale>& type);

    const std::string& LocaleTag() const { return tag; }
    void SetLocaleTag(std::string newTag);
    /// The values take the places of {0}, {1} ... in the text.
    void Localize(std::string newTag, std::vector<std::string> values);
    void UpdateData(std::vector<std::string> values);
    /// Drops the values and shows the plain text.
    void Refresh() { UpdateData({}); }

    void OnEnable() override;

protected:
    void ChangedLanguage(LanguageCode) override { Rewrite(); }

private:
    void Rewrite();

    std::string tag;
    bool capital = false, fullCapital = false;  // for texts without values
    std::vector<std::string> data;
    Ref<Writing> text;  // defaults to the first label on this object or below
};

}  // namespace Tolvar::SDK
