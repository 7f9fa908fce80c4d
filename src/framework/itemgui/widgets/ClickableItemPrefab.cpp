/*
 * Adds a whole-number count label and an icon pulse to the base card. OnCreate prepares the tween
 * that MaximazeIcon replays; a card without a tween skips both steps.
 */
#include "itemgui/widgets/ClickableItemPrefab.h"

#include <fmt/format.h>

#include "engine/animation/Tweens.h"
#include "engine/canvas/Image.h"

#include "gui/fonts/FontColorSettings.h"

namespace Tolvar::SDK {

void ClickableItemPrefab::Describe(TypeBuilder<ClickableItemPrefab>& type) {
    type.Name("ClickableItemPrefab")
        .Base<ItemPrefab>()
        .Field("iconScaleTweener", &ClickableItemPrefab::iconScaleTweener);
}

void ClickableItemPrefab::OnCreate() {
    ItemPrefab::OnCreate();
    if (!iconScaleTweener) return;
    iconScaleTweener->SetStages({{1, 1, 1}, {1.2f, 1.2f, 1.2f}, {1, 1, 1}});
    iconScaleTweener->SetEase(Ease::easeInOutSine);
    iconScaleTweener->SetDuration(0.3f);
}

void ClickableItemPrefab::Init(int id, double count, double need) {
    // Rounding down first keeps 4.6 of 5 from being printed as "5/5". The colour compares the
    // unrounded values, so this case gives "4/5" in the bad colour.
    Init(Item::Get(id), fmt::format("{:.0f}/{:.0f}", std::floor(count), std::floor(need)),
         count < need ? FontColorSettings::BadColor() : FontColorSettings::GoodColor());
}

void ClickableItemPrefab::MaximazeIcon() const {
    if (!iconScaleTweener) return;
    iconScaleTweener->Reset();
    iconScaleTweener->PlayForward();
}

void ClickableItemPrefab::MinIcon() const { image->GetObject().SetLocalScale({1, 1, 1}); }

}  // namespace Tolvar::SDK
