/*
 * Keeps one need of a pet on screen as an icon and a bar. Init binds the item to a need, draws it
 * without animation and subscribes to the static events of all needs, which the handlers filter by
 * identity. A tap raises OnActivate, through which the indicators agree on a single highlight, and
 * then calls the select action.
 */
#include "characters/pets/MetricIndicator.h"

#include <algorithm>

#include "gui/sliders/UIValueSlider.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

constinit StaticEvent<MetricSettings&> MetricIndicator::OnActivate;

void MetricIndicator::Describe(TypeBuilder<MetricIndicator>& type) {
    type.Name("Tolvar.SDK.GUI.Companion.MetricIndicator")
        .Base<GUIItem>()
        .Field("icon", &MetricIndicator::icon)
        .Field("switcher", &MetricIndicator::switcher)
        .Field("fillColor", &MetricIndicator::fillColor)
        .Field("sliderLine", &MetricIndicator::sliderLine)
        .Field("slider", &MetricIndicator::slider)
        .Field("fillSwitcher", &MetricIndicator::fillSwitcher);
}

void MetricIndicator::Init(MetricSettings& need, const Ref<Sprite>& sprite, Action<MetricSettings&> onSelect) {
    GUIItem::Init();
    metric = &need;
    selectAction = std::move(onSelect);
    icon->SetSprite(sprite);
    // The points can exceed the maximum, since they may be a sum over several items, so the bar's
    // value is capped.
    slider->SetInstant(std::min(need.Current(), need.Max()), need.Max());
    ShowFill();
    subscriptions.Add<&MetricIndicator::OnMetricChanged>(MetricSettings::OnChanged, this);
    subscriptions.Add<&MetricIndicator::OnMetricChanged>(MetricSettings::OnFilled, this);
    subscriptions.Add<&MetricIndicator::OnActivateCheck>(OnActivate, this);
}

void MetricIndicator::Deinit() {
    subscriptions.Clear();
    selectAction = {};
    GUIItem::Deinit();
}

void MetricIndicator::SetActive() {
    if (!metric) return;
    OnActivate.Raise(*metric);
    if (selectAction) selectAction(*metric);
}

void MetricIndicator::OnActivateCheck(const MetricSettings& need) const {
    // There is no early return for other needs here: hearing about another need is what removes
    // this indicator's highlight.
    if (switcher) switcher->SetMode(metric == &need ? ModeSelect::Selected : ModeSelect::Default);
}

void MetricIndicator::OnMetricChanged(const MetricSettings& need) {
    if (metric != &need) return;
    slider->Set(std::min(need.Current(), need.Max()), need.Max());
    ShowFill();
}

void MetricIndicator::ShowFill() const {
    sliderLine->SetColor(GetColor());
    if (fillSwitcher) fillSwitcher->SetMode(metric->IsFull() ? ModeFill::Fill : ModeFill::Empty);
}

Color MetricIndicator::GetColor() const {
    if (fillColor.empty()) return {1, 1, 1, 1};
    if (metric->IsFull() || fillColor.size() == 1) return fillColor.back();
    // With three colours and 3 of 4 points, the share is 0.75 and the place 1.5, so the result
    // lies halfway between the second and third colours.
    const float share = Clamp01(static_cast<float>(metric->Current()) / static_cast<float>(metric->Max()));
    const float place = share * static_cast<float>(fillColor.size() - 1);
    // The cap keeps lower + 1 inside the list when the share reaches 1.
    const size_t lower = std::min(static_cast<size_t>(place), fillColor.size() - 2);
    return Lerp(fillColor[lower], fillColor[lower + 1], place - static_cast<float>(lower));
}

}  // namespace Tolvar::SDK
