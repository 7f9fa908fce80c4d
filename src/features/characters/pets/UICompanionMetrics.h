#pragma once

#include "characters/pets/ICompanionWindow.h"
#include "characters/pets/MetricsState.h"
#include "itemgui/production/UIFeedBase.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class MetricsViewController;

/// The panel for looking after a pet. It shows all needs and offers the items of the selected one, which the player
/// drags onto the pet. For a swipe need it offers a tool with which the player strokes the pet.
class UICompanionMetrics final : public CompanionWindowBase<MetricsState, UIFeedBase> {
public:
    static void Describe(TypeBuilder<UICompanionMetrics>& type);

    /// Returns the need whose items the panel offers, or null if there is none.
    Ref<MetricSettings> TargetMetric() const;
    void SelectMetric(MetricSettings& need);
    /// Selects the first need that isn't full. If all are, the selection stays.
    void NextMetric();

    /// Feeds one item. If the pet doesn't get it at once, offers to buy it and returns false.
    bool TryAddItem(int itemId);

    void PreClose(float seconds) override;
    void OnUpdate() override;

private:
    void OnOpen() override;
    void OnClose() override;
    void UpdateUI() override;
    void SetUIInfo(FeedUIResult& info) override;
    void OnRecipeDragStart(int recipeId) override;
    bool DragHandle(SceneObject& object, int recipeId) override;
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;

    Ref<MetricsViewController> Controller() const;
    bool IsPartOfPet(const Ref<SceneObject>& object) const;
    void ToggleSwitchingButtons(bool isEnabled);
    Routine<> WatchSwipes();

    // Read from the data file.
    Ref<GUIList> metricsList;        // A list of `MetricIndicator`.
    std::vector<Ref<Sprite>> icons;  // One for each need, in the order of the state's list.
    Ref<Sprite> swipeTool;
    Ref<Label> nameText;
    Ref<Button> nextButton, prevButton;  // optional

    size_t activeMetric = 0;
    bool isEnding = false;  // The router is about to replace the window.
    RoutineRef<> swipeRoutine;
};

}  // namespace Tolvar::SDK
