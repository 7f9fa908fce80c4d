#pragma once

#include "characters/pets/MetricsState.h"
#include "engine/canvas/Image.h"
#include "engine/input/PointerEvent.h"
#include "gui/lists/GUIItem.h"

namespace Tolvar::SDK {

class ModeSwitcher;
class UIValueSlider;

/// Shows one need of a pet as an icon and a coloured bar. A tap selects the need.
class MetricIndicator final : public GUIItem, public IPointerClick {
public:
    static void Describe(TypeBuilder<MetricIndicator>& type);

    enum class ModeSelect : uint8_t { Default, Selected };
    enum class ModeFill : uint8_t { Empty, Fill };

    /// Raised with the need to highlight. All other indicators lose their highlight.
    static StaticEvent<MetricSettings&> OnActivate;

    using GUIItem::Init;
    void Init(MetricSettings& need, const Ref<Sprite>& sprite, Action<MetricSettings&> onSelect);
    void Deinit() override;

    /// Highlights this indicator and calls the select action.
    void SetActive();
    /// Returns the colour of the bar, interpolated between the designer's colours from empty to full.
    Color GetColor() const;

    void OnPointerClick(PointerEvent&) override { SetActive(); }
    void OnDestroy() override { selectAction = {}; }

private:
    void OnMetricChanged(const MetricSettings& need);
    void OnActivateCheck(const MetricSettings& need) const;
    void ShowFill() const;

    Ref<Image> icon, sliderLine;
    Ref<ModeSwitcher> switcher, fillSwitcher;
    std::vector<Color> fillColor;
    Ref<UIValueSlider> slider;

    Ref<MetricSettings> metric;
    Action<MetricSettings&> selectAction;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
