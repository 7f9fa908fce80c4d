#pragma once

#include "characters/pets/ICompanionWindow.h"
#include "characters/pets/MetricsState.h"
#include "itemgui/production/UIFeedBase.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class EntityZooCompanion;
class Slider;

/// The panel for nursing a pet. It offers the food of all needs at once, and shows how far a zoo pet is on its way to
/// the zoo.
class UICustomCompanion final : public CompanionWindowBase<MetricsState, UIFeedBase> {
public:
    static void Describe(TypeBuilder<UICustomCompanion>& type);

    /// Feeds one item and returns true. If the player lacks it, offers to buy it and returns false.
    static bool TryAddItem(const Ref<MetricsState>& needs, int itemId);

    using CompanionWindowBase::Open;
    bool Open(const Ref<EntityBase>& entity) override;
    void PreClose(float seconds) override;
    void OnUpdate() override;

private:
    void OnOpen() override;
    void OnClose() override;
    void UpdateUI() override;
    void SetUIInfo(FeedUIResult& info) override;
    bool DragHandle(SceneObject& object, int recipeId) override;
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;

    void OpenPanel();
    /// Returns false if a need lists a missing item.
    bool ShowMetrics();
    Ref<EntityZooCompanion> ZooCompanion() const;
    void AnimateProgress();
    void ShowPresents() const;

    // Read from the data file.
    Ref<GUIList> metricsList;        // A list of `MetricIndicator`.
    std::vector<Ref<Sprite>> icons;  // One for each need, in the order of the state's list.
    Ref<Slider> presentSlider;
    std::vector<Ref<StateAnimator>> presentList;  // One for each present. Its flag "active" is set once it is reached.
    Ref<Label> nameText;

    bool isPanelOpen = false;  // The base class has been opened, which happens a frame after the window.
    bool isEnding = false;     // The router is about to replace the window.
};

}  // namespace Tolvar::SDK
