#pragma once

#include "entities/windows/EntityWindowBase.h"
#include "gui/windows/GUIController.h"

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

/// Shows how long something takes, and finishes it for gems. Of several producers it shows one, and can finish the jobs
/// of all. It answers all wishes to show a progress.
class UIProgressInterface final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UIProgressInterface>& type);
    using Jobs = std::vector<Ref<ComponentJobQueueData>>;

    // False when nothing runs.

    using EntityWindowBase::Open;
    /// Collects what is ready when nothing runs any more.
    bool Open(const Ref<EntityBase>& entity) override;
    /// The one that ends first, or just the first one.
    bool Open(Jobs jobs, bool autoMainTarget);
    /// Anything else that takes time. Not while the panel is open.
    bool Open(const GUIController::Timer& newTimer);

    /// Whose jobs it shows.
    std::vector<Ref<EntityBase>> GetTargets() const;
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
    void ShowJobsWith(const std::vector<GUIController::Target>& queues, WindowSettings settings, bool autoMainTarget);

    void LeaveToMap() { Close(); }
    void Forget();
    void RefreshFirstJob();
    void Follow(const Ref<ComponentJobQueueData>& queue);
    void ShowWhose() const;
    void JobBegin();
    void JobUpdate() { SetProgress(SecondsLeft(), true); }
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
    void HandleMassSpeedUp() { SpeedUpAll(false); }
    void HandleFreeSpeedUp() { SpeedUpAll(true); }
    void HandleVideo();
    void SpeedUpAll(bool isFree);
    void PlayMassEffect(const Jobs& jobs);
    static void ShowBank();

    // Set by designers.
    Ref<Label> titleText, timeText, priceText;
    Ref<Rect> mainPanel;
    Vec2 secondaryPosition;  // of the panel while it belongs to another window
    Ref<Slider> slider;
    Ref<Button> speedUpButton;
    Ref<SceneObject> priceIcon;
    std::string freePriceTag = "free", skippAddTag = "ads_skipped";
    Ref<SceneObject> massSpeedupPanel;
    Ref<ModeSwitcher> buttonSwitcher;  // of the panel: not to be had, free, for gems
    Ref<Image> massSpeedupIcon;
    Ref<Label> massSpeedupCount, massPriceText, labelOffText;
    Ref<Button> massSpeedUpButton, videoSpeedUpButton, freeSpeedUpButton;
    std::string adsTag = "speedup", massSpeedupEffect = "castSuccess";
    int maxAddSpeedup = 7;  // at once, for a video

    Vec2 normalPosition;
    WindowSettings defaultWindowSettings{};
    Jobs jobsData;
    Ref<ComponentJobQueueData> firstJob;  // whose job is shown
    int activeJobs = 0;
    bool isFirstEnding = true;                  // or just the first one
    std::optional<GUIController::Timer> timer;  // in place of jobs
    int max = 60;
    double lastPrice = -1;
};

}  // namespace Tolvar::SDK
