/*
 * Swaps the fonts of the listed labels to suit the language, on enabling and on each language
 * change. Every run first undoes the previous swap from `originals`, then looks up the new
 * language and records each label before changing it.
 */
#include "gui/fonts/LanguageFontSwapper.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "gui/fonts/LanguageFontSwapperSettings.h"

namespace Tolvar::SDK {

void LanguageFontSwapper::Describe(TypeBuilder<LanguageFontSwapper>& type) {
    type.Name("LanguageFontSwapper").Base<Component>().Field("possibleTargets", &LanguageFontSwapper::possibleTargets);
}

void LanguageFontSwapper::OnEnable() {
    LanguageReciever::OnEnable();
    ChangedLanguage(Language::CurrentLanguage());
}

void LanguageFontSwapper::ChangedLanguage(LanguageCode code) {
    // Restoring first lets the search below see the label's own font, and keeps the size and
    // spacing multipliers from adding up over several changes. The exchange empties the list for
    // the new records.
    for (const Original& original : std::exchange(originals, {})) {
        if (!original.label) continue;
        original.label->SetFont(original.font);
        original.label->SetFontSize(original.size);
        original.label->SetLineSpacing(original.spacing);
        original.label->SetMarkup(original.markup);
    }
    const auto* info = LanguageFontSwapperSettings::GetInfo(code);
    if (info == nullptr) return;
    for (const Ref<Label>& label : possibleTargets) {
        if (!label) continue;
        const auto swaps = info->Swaps | std::views::reverse;
        const auto swap = std::ranges::find(swaps, label->GetFont(), &LanguageFontSwapperSettings::SwapTarget::Source);
        if (swap == swaps.end()) continue;
        originals.push_back({label, label->GetFont(), label->FontSize(), label->LineSpacing(), label->HasMarkup()});
        label->SetFont(swap->Target);
        // The size is cut to a whole number: 25 with a multiplier of 0.9 gives 22.5, and so 22.
        if (swap->fontResize > 0) label->SetFontSize(std::trunc(label->FontSize() * swap->fontResize));
        label->SetLineSpacing(label->LineSpacing() * swap->spacingResize);
        if (swap->enrichText) label->SetMarkup(true);
    }
}

}  // namespace Tolvar::SDK
