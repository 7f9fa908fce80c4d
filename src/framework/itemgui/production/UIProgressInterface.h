#pragma once

#include "entities/windows/EntityWindowBase.h"
#include "gui/windows/GUIController.h"
#include "itemgui/speedup/ITargetedWindow.h"

namespace Engine {
class Button;
class Image;
class Label;
class Rect;
}  // namespace Engine

namespace Tolvar::SDK {

class ComponentJobQueueData;
class ModeSwitcher;
class Slider;

/// Shows the remaining time of a job or timer and offers to finish it for gems. Given several producers, it displays
/// one and can speed up all of them. It handles all requests to show progress.
class UIProgressInterface final : public EntityWindowBase, public ITargetedWindow {
public:
    static void Describe(TypeBuilder<UIProgressInterface>& type);
    using Jobs = std::vector<Ref<ComponentJobQueueData>>;

    // The `Open` overloads return false if nothing is in progress.

    using EntityWindowBase::Open;
    /// If the entity has no running job, collects its finished products instead.
    bool Open(const Ref<EntityBase>& entity) override;
    /// Displays the job that ends first if `autoMainTarget` is set, otherwise the first one in `jobs`.
    bool Open(Jobs jobs, bool autoMainTarget);
    /// Displays the jobs of `entities`; the one that ends first is shown.
    bool Open(const std::vector<Ref<EntityBase>>& entities);
    /// Displays a timer that is not a production job. Fails if the panel is already open.
    bool Open(const GUIController::Timer& newTimer);

    /// Returns the entities whose jobs the panel covers.
    std::vector<Ref<EntityBase>> GetTargets() const override;
    /// Sets the number of seconds that the full bar stands for.
    void SetMax(int seconds) { max = seconds; }
    void SetTimeTextColor(Color color) const;
    static void HideTitle();

    void OnCreate() override;
    void OnDestroy() override { timer = {}; }

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    void ShowEntity(const GUIController::Target& target, bool autoMainTarget);
    void ShowTimer(const GUIController::Target&, const GUIController::Timer& shown) { Open(shown); }
    void ShowJobs(const std::vector<GUIController::Target>& queues, bool autoMainTarget);
    void ShowJobsWith(const GUIController::ProgressRequest& request);

    void LeaveToMap() { Close(); }
    void Forget();
    void RefreshFirstJob();
    void Follow(const Ref<ComponentJobQueueData>& queue);
    void ShowWhose() const;
    void JobBegin();
    void JobUpdate() { SetProgress(SecondsLeft(), true); }
    void ForgetJobsOf(const EntityBase& gone);
    void JobFinish();
    void TimerTick();
    void RefreshTimer();

    int SecondsLeft() const;
    void SetProgress(int seconds, bool isAnimated);
    void ShowPrice();
    void ShowMassPrice(double singlePrice) const;
    double SpeedUpPrice() const;
    double MassSpeedUpPrice() const;
    bool IsVideoReady() const;

    void HandleSpeedUp();
    void HandleMassSpeedUp() { SpeedUpAll(jobsData, false); }
    void HandleFreeSpeedUp() { SpeedUpAll(jobsData, true); }
    void HandleVideo();
    void SpeedUpAll(Jobs jobs, bool isFree);
    void PlayMassEffect(const Jobs& jobs);

    // Read from the data file.
    Ref<Label> titleText, timeText, priceText;
    Ref<Rect> mainPanel;
    // The panel's position, and its anchor and pivot, when it accompanies another window.
    Vec2 secondaryPosition;
    std::optional<Vec2> secondaryAnchor;
    Ref<Slider> slider;
    Ref<Button> speedUpButton;
    Ref<SceneObject> priceIcon;
    std::string freePriceTag = "free", skippAddTag = "ads_skipped";
    Ref<SceneObject> massSpeedupPanel;
    Ref<ModeSwitcher> buttonSwitcher;  // Modes: unavailable, free, for gems.
    Ref<Image> massSpeedupIcon;
    Ref<Label> massSpeedupCount, massPriceText, labelOffText;
    Ref<Button> massSpeedUpButton, videoSpeedUpButton, freeSpeedUpButton;
    std::string adsTag = "speedup", massSpeedupEffect = "castSuccess";
    int maxAddSpeedup = 7;  // The most jobs that one advert can speed up.

    Vec2 normalPosition, normalAnchor;
    WindowSettings defaultWindowSettings{};
    Jobs jobsData;
    Ref<ComponentJobQueueData> firstJob;  // The queue whose job is displayed.
    Subscriptions jobSubscriptions;       // to the events of `firstJob`
    int activeJobs = 0;
    bool isFirstEnding = true;                  // Display the job that ends first, not the first in the list.
    std::optional<GUIController::Timer> timer;  // Set when a timer is displayed instead of jobs.
    int max = 60;
    double lastPrice = -1;
};

}  // namespace Tolvar::SDK
