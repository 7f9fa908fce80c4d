#pragma once

#include <vector>

#include "core/localisation/LanguageReciever.h"

namespace Engine {
class Font;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

/// Replaces label fonts in languages that need it, and restores the originals in other languages.
class LanguageFontSwapper final : public LanguageReciever {
public:
    static void Describe(TypeBuilder<LanguageFontSwapper>& type);

    const std::vector<Ref<Label>>& TargetTexts() const { return possibleTargets; }

    void OnEnable() override;

protected:
    void ChangedLanguage(LanguageCode code) override;

private:
    /// A label's settings before the swap.
    struct Original {
        Ref<Label> label;
        Ref<Font> font;
        float size, spacing;
        bool markup;
    };

    std::vector<Ref<Label>> possibleTargets;
    std::vector<Original> originals;
};

}  // namespace Tolvar::SDK
