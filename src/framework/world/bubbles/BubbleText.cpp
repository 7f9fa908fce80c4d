/*
 * Passes text to the bubble's label, which must be set, and rounds bonuses to whole percents, so
 * 0.126 appears as "+13%".
 */
#include "world/bubbles/BubbleText.h"

#include "engine/canvas/WorldLabel.h"
#include "engine/math/Rounding.h"

namespace Tolvar::SDK {

void BubbleText::Describe(TypeBuilder<BubbleText>& type) {
    type.Base<Bubble>().Field("textMesh", &BubbleText::textMesh);
}

void BubbleText::Set(std::string text) { textMesh->SetText(std::move(text)); }

void BubbleText::SetBonus(float bonus) { Set("+" + std::to_string(RoundToInt(bonus * 100)) + "%"); }

}  // namespace Tolvar::SDK
