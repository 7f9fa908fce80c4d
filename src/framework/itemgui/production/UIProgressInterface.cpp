/*
 * Shows the time left and the speed-up prices for either a plain timer or a group of job queues,
 * of which one is displayed. Opening stores the source, picks the displayed job if there are
 * queues, and ends in SetProgress, where text, slider and prices are refreshed together. Later
 * ticks, job events and price changes lead back there. Closing runs Forget, which drops the timer,
 * the queues and any special window settings, so the speed-up handlers copy what they need before
 * they close the panel.
 */
#include "itemgui/production/UIProgressInterface.h"

#include <algorithm>
#include <cmath>

#include "core/data/NumberShortener.h"
#include "core/facades/AdsTolvar.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Effects.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/ComponentJobQueueDataHelper.h"
#include "entities/production/EntityFarm.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/sliders/Slider.h"
#include "gui/toasts/SoaringText.h"
#include "itemgui/production/UIFeedAnimalInterface.h"
#include "items/payment/Payment.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

GamePricing::Handles AsHandles(const UIProgressInterface::Jobs& jobs) { return {jobs.begin(), jobs.end()}; }

}  // namespace

void UIProgressInterface::Describe(TypeBuilder<UIProgressInterface>& type) {
    type.Name("UIProgressInterface")
        .Base<EntityWindowBase>()
        .Field("titleText", &UIProgressInterface::titleText)
        .Field("mainPanel", &UIProgressInterface::mainPanel)
        .Field("secondaryPosition", &UIProgressInterface::secondaryPosition)
        .Field("secondaryAnchor", &UIProgressInterface::secondaryAnchor)
        .Field("slider", &UIProgressInterface::slider)
        .Field("timeText", &UIProgressInterface::timeText)
        .Field("speedUpButton", &UIProgressInterface::speedUpButton)
        .Field("priceIcon", &UIProgressInterface::priceIcon)
        .Field("priceText", &UIProgressInterface::priceText)
        .Field("freePriceTag", &UIProgressInterface::freePriceTag)
        .Field("skippAddTag", &UIProgressInterface::skippAddTag)
        .Field("massSpeedupPanel", &UIProgressInterface::massSpeedupPanel)
        .Field("buttonSwitcher", &UIProgressInterface::buttonSwitcher)
        .Field("massSpeedupIcon", &UIProgressInterface::massSpeedupIcon)
        .Field("massSpeedupCount", &UIProgressInterface::massSpeedupCount)
        .Field("massSpeedUpButton", &UIProgressInterface::massSpeedUpButton)
        .Field("videoSpeedUpButton", &UIProgressInterface::videoSpeedUpButton)
        .Field("freeSpeedUpButton", &UIProgressInterface::freeSpeedUpButton)
        .Field("massPriceText", &UIProgressInterface::massPriceText)
        .Field("labelOffText", &UIProgressInterface::labelOffText)
        .Field("adsTag", &UIProgressInterface::adsTag)
        .Field("massSpeedupEffect", &UIProgressInterface::massSpeedupEffect)
        .Field("maxAddSpeedup", &UIProgressInterface::maxAddSpeedup);
}

void UIProgressInterface::OnCreate() {
    // These four events are the ways in for code that has no reference to this window. Each leads
    // to one of the Open overloads.
    GUIController::CallProgress.Add<&UIProgressInterface::ShowEntity>(this);
    GUIController::CallProgressFull.Add<&UIProgressInterface::ShowTimer>(this);
    GUIController::CallProgressForFeed.Add<&UIProgressInterface::ShowJobs>(this);
    GUIController::CallProgressForFeedCustom.Add<&UIProgressInterface::ShowJobsWith>(this);
    speedUpButton->OnClick.Add<&UIProgressInterface::HandleSpeedUp>(this);
    massSpeedUpButton->OnClick.Add<&UIProgressInterface::HandleMassSpeedUp>(this);
    videoSpeedUpButton->OnClick.Add<&UIProgressInterface::HandleVideo>(this);
    freeSpeedUpButton->OnClick.Add<&UIProgressInterface::HandleFreeSpeedUp>(this);
    // The layout is recorded before OnOpen can move the panel, and is used again whenever the
    // window opens without the Secondary setting.
    normalPosition = mainPanel->AnchoredPosition();
    normalAnchor = mainPanel->LowerAnchor();
    // Forget restores these after a request that brought its own settings.
    defaultWindowSettings = Settings();
    massSpeedupPanel->SetActive(false);
}

// Asked afresh at each use. While it is true, a group is limited to maxAddSpeedup queues, speeding
// it up costs nothing and the discount label is hidden.
bool UIProgressInterface::IsVideoReady() const { return AdsTolvar::RewardVideoReady(adsTag); }

std::vector<Ref<EntityBase>> UIProgressInterface::GetTargets() const {
    std::vector<Ref<EntityBase>> entities;
    for (const Ref<ComponentJobQueueData>& queue : jobsData) {
        // A reference becomes null when its queue is destroyed, so the result can be shorter than
        // jobsData.
        if (queue) entities.push_back(queue->Entity());
    }
    return entities;
}

void UIProgressInterface::SetTimeTextColor(Color color) const { timeText->SetColor(color); }

// The title stays hidden until the next job or named timer is shown, since both set its visibility
// again.
void UIProgressInterface::HideTitle() {
    if (const auto window = GUIManager::GetWindow<UIProgressInterface>())
        window->titleText->GetObject().SetActive(false);
}

// Opening and closing -------------------------------------------------------------------------------------------------

void UIProgressInterface::ShowEntity(const GUIController::Target& target, bool autoMainTarget) {
    if (auto* entity = dynamic_cast<EntityBase*>(target.Get())) {
        Open(Jobs{entity->GetData<ComponentJobQueueData>()}, autoMainTarget);
    }
}

void UIProgressInterface::ShowJobs(const std::vector<GUIController::Target>& queues, bool autoMainTarget) {
    Jobs jobs;
    for (const GUIController::Target& queue : queues) {
        // Targets of another type are skipped. If none remain, Open fails and closes the panel.
        if (auto* cast = dynamic_cast<ComponentJobQueueData*>(queue.Get())) jobs.emplace_back(cast);
    }
    Open(std::move(jobs), autoMainTarget);
}

void UIProgressInterface::ShowJobsWith(const GUIController::ProgressRequest& request) {
    // Must come before ShowJobs, because OnOpen reads the settings to position the panel.
    SetSettings(request.settings);
    ShowJobs(request.jobs, request.autoMainTarget);
}

bool UIProgressInterface::Open(const Ref<EntityBase>& entity) {
    // A producer that has finished and is idle has no time to show, so its products are collected
    // instead. The result is false even then, because no panel opened.
    if (auto* producer = dynamic_cast<EntityProducer*>(entity.Get());
        producer != nullptr && producer->IsReady() && !producer->IsWorking()) {
        producer->TryCollect();
        return false;
    }
    return entity && Open(Jobs{entity->GetData<ComponentJobQueueData>()}, true);
}

bool UIProgressInterface::Open(const std::vector<Ref<EntityBase>>& entities) {
    Jobs jobs;
    for (const Ref<EntityBase>& entity : entities) {
        if (entity) jobs.push_back(entity->GetData<ComponentJobQueueData>());
    }
    return Open(std::move(jobs), true);
}

// Accepts null and idle queues, but needs at least one with a running job. If the window is
// already open, it just switches to the new queues and OnOpen does not run again.
bool UIProgressInterface::Open(Jobs jobs, bool autoMainTarget) {
    // Keeps the front of the list: of 8 queues with a limit of 5, the last 3 are dropped. Callers
    // therefore decide by their order which ones count.
    if (IsVideoReady() && std::cmp_greater(jobs.size(), maxAddSpeedup)) jobs.resize(static_cast<size_t>(maxAddSpeedup));
    timer = {};
    isFirstEnding = autoMainTarget;
    // Must be filled before the window opens, because OnOpen calculates the discount from it.
    jobsData = std::move(jobs);
    RefreshFirstJob();
    if (!firstJob) Log::Info("No job data found");
    if (!firstJob || !(IsOpened() || WindowBase::Open())) {
        Close();
        // Called directly so that the state is also dropped if the window never opened.
        Forget();
        return false;
    }
    ShowWhose();
    JobBegin();
    return true;
}

bool UIProgressInterface::Open(const GUIController::Timer& newTimer) {
    // A plain timer does not replace what an open panel is showing, and one that has run out is
    // not shown at all.
    if (newTimer.finishTime.IsOver() || IsOpened()) return false;
    timer = newTimer;
    if (!WindowBase::Open()) {
        Forget();
        return false;
    }
    titleText->GetObject().SetActive(!timer->name.empty());
    titleText->SetText(timer->name);
    // Without an action there is nothing for the button to do. ShowWhose turns the button back on
    // for jobs.
    speedUpButton->GetObject().SetActive(static_cast<bool>(timer->speedUp));
    max = timer->seconds;
    SetProgress(SecondsLeft(), false);
    // A plain timer has no queue whose events could refresh the display, so it follows the clock.
    subscriptions.Add<&UIProgressInterface::TimerTick>(Clocks::OnTick, this);
    return true;
}

void UIProgressInterface::OnOpen() {
    EntityWindowBase::OnOpen();
    // Forces the first ShowPrice to write its text: even a price of 0 differs from -1 by more than
    // the threshold.
    lastPrice = -1;
    // Without a secondary anchor, the anchors and pivot are never touched and just the position
    // changes.
    if (secondaryAnchor) {
        const Vec2 anchor = Has(WindowSettings::Secondary) ? *secondaryAnchor : normalAnchor;
        mainPanel->SetAnchors(anchor, anchor);
        mainPanel->SetPivot(anchor);
    }
    mainPanel->SetAnchoredPosition(Has(WindowSettings::Secondary) ? secondaryPosition : normalPosition);
    subscriptions.Add<&UIProgressInterface::LeaveToMap>(Map::OnClick, this);
    subscriptions.Add<&UIProgressInterface::ForgetJobsOf>(EntityBase::OnEntityDestroy, this);
    labelOffText->GetObject().Parent()->SetActive(!IsVideoReady());
    // The discount and its price updates matter only when gems are the way to pay for the group.
    if (IsVideoReady()) return;
    subscriptions.Add<&UIProgressInterface::RefreshTimer>(GamePricing::PriceCalculationModified, this);
    const float discount = GamePricing::MassSpeedUpDiscount(AsHandles(jobsData));
    // Rounded to a whole percentage, so 0.25 becomes "25".
    labelOffText->SetText(Language::Get("percent_off", {std::to_string(std::lround(discount * 100))}));
}

void UIProgressInterface::OnClose() {
    massSpeedupPanel->SetActive(false);
    SetTimeTextColor(FontColorSettings::StandartColor());
    Forget();
    // A drag is not interrupted when the displayed job happens to end during it.
    const auto feeding = GUIManager::GetWindow<UIFeedAnimalInterface>();
    if (feeding && feeding->IsOpened() && !feeding->IsDragging()) feeding->Close();
}

// Safe to repeat: it runs when the panel closes and also after a failed Open.
void UIProgressInterface::Forget() {
    timer = {};
    jobsData.clear();
    Follow(nullptr);
    SetSettings(defaultWindowSettings);
}

// The displayed job ---------------------------------------------------------------------------------------------------

void UIProgressInterface::RefreshFirstJob() {
    // Counts the queues with a running job and picks the one to display. With 40, 15 and 30
    // seconds left, isFirstEnding selects the queue with 15; otherwise the first in the list, with
    // 40, stays. If none is running, Follow receives null and firstJob is cleared.
    activeJobs = 0;
    Ref<ComponentJobQueueData> best;
    for (const Ref<ComponentJobQueueData>& queue : jobsData) {
        if (!queue || !queue->GotJob()) continue;
        ++activeJobs;
        if (!best || (isFirstEnding && queue->Timer() < best->Timer())) best = queue;
    }
    Follow(best);
}

// Clearing first ensures that the previous queue no longer updates the panel. These subscriptions
// are separate from the window's own, which must survive a change of job.
void UIProgressInterface::Follow(const Ref<ComponentJobQueueData>& queue) {
    jobSubscriptions.Clear();
    firstJob = queue;
    if (!firstJob) return;
    jobSubscriptions.Add<&UIProgressInterface::JobUpdate>(firstJob->OnProduceUpdate, this);
    jobSubscriptions.Add<&UIProgressInterface::JobBegin>(firstJob->OnProduceBegin, this);
    jobSubscriptions.Add<&UIProgressInterface::JobFinish>(firstJob->OnProduceFinish, this);
}

// Requires firstJob to have a current job. A field is named after what grows on it, if that is an
// item; other producers go by their own title.
void UIProgressInterface::ShowWhose() const {
    const EntityBase& entity = *firstJob->Entity();
    const bool isFarm = dynamic_cast<const EntityFarm*>(&entity) != nullptr;
    const Ref<ItemData>& grown = firstJob->GetCurrentJob()->AsItem();
    titleText->GetObject().SetActive(true);
    titleText->SetText(ExLocalization::CapitalLocalize(isFarm && grown ? grown->Name() : entity.EntityData().Title()));
    massSpeedupIcon->SetSprite(entity.EntityData().IconGUI());
    speedUpButton->GetObject().SetActive(true);
}

// Runs when a job begins, but also after opening and after a producer is removed, so it chooses
// the displayed job again each time.
void UIProgressInterface::JobBegin() {
    RefreshFirstJob();
    if (!firstJob) return;
    // A single job still gets the group panel if a video is ready. This must precede SetProgress,
    // because ShowPrice skips the group price while the panel is inactive.
    massSpeedupPanel->SetActive(activeJobs > 1 || IsVideoReady());
    massSpeedupCount->SetText("x" + std::to_string(activeJobs));
    max = firstJob->GetCurrentJob()->Length;
    SetProgress(SecondsLeft(), false);
}

// The player may put a producer away while the panel is open.
void UIProgressInterface::ForgetJobsOf(const EntityBase& gone) {
    // Queues that have already become null are removed along with those of the vanished entity.
    const auto isOfIt = [&](const Ref<ComponentJobQueueData>& queue) { return !queue || queue->Entity() == &gone; };
    if (std::erase_if(jobsData, isOfIt) == 0) return;
    JobBegin();
    // JobBegin may have picked another queue, whose name and icon must then be shown; with none
    // left the panel closes.
    firstJob ? ShowWhose() : Close();
}

// Closes even if other queues of the group are still working.
void UIProgressInterface::JobFinish() {
    SetProgress(0, false);
    Close();
}

void UIProgressInterface::TimerTick() {
    if (SecondsLeft() <= 0) return Close();
    SetProgress(SecondsLeft(), true);
}

void UIProgressInterface::RefreshTimer() {
    if (firstJob && firstJob->GotJob()) SetProgress(SecondsLeft(), false);
}

// Time and prices -----------------------------------------------------------------------------------------------------

int UIProgressInterface::SecondsLeft() const {
    // The plain timer takes priority; without it an idle or missing job counts as 0 seconds.
    if (timer) return timer->finishTime.SecondsLeft();
    return firstJob && firstJob->GotJob() ? firstJob->Timer() : 0;
}

void UIProgressInterface::SetProgress(int seconds, bool isAnimated) {
    constexpr float SecondsOfMove = 0.5f;
    timeText->SetText(Language::SecToTime(seconds));
    // The share that has passed: with a length of 60 and 15 seconds left it is 0.75. A length of 0
    // shows a full bar instead of dividing by zero.
    const float share = max > 0 ? static_cast<float>(max - seconds) / static_cast<float>(max) : 1;
    if (isAnimated) {
        slider->SetAnimated(share, SecondsOfMove, Ease::easeOutElastic);
    } else {
        slider->SetValue(share);
    }
    ShowPrice();
}

void UIProgressInterface::ShowPrice() {
    constexpr double SmallestChange = 0.01;
    const double price = SpeedUpPrice();
    // The text is rewritten only for a noticeable change. A price of -1 is tested separately,
    // because it equals the starting value of lastPrice and would otherwise seem unchanged.
    if (price == -1 || std::abs(price - lastPrice) > SmallestChange) {
        priceIcon->SetActive(price > 0);
        priceText->SetText(price > 0 ? ToStringShortened(price) : Language::Get(freePriceTag));
        lastPrice = price;
    }
    if (massSpeedupPanel->IsActive()) ShowMassPrice(price);
}

void UIProgressInterface::ShowMassPrice(double singlePrice) const {
    enum class Mode { Unavailable, Free, ForGems };
    // If the single job has a negative price, the group is unavailable too and its price is not
    // calculated.
    const double price = singlePrice < 0 ? singlePrice : MassSpeedUpPrice();
    buttonSwitcher->SetMode(price < 0 ? Mode::Unavailable : price == 0 ? Mode::Free : Mode::ForGems);
    if (price > 0) massPriceText->SetText(ToStringShortened(price));
}

// A plain timer may bring its own price function; otherwise the price follows from the time left.
double UIProgressInterface::SpeedUpPrice() const {
    if (timer) return timer->price ? timer->price() : GamePricing::SpeedUpPrice(SecondsLeft());
    return firstJob ? GamePricing::SpeedUpPrice(SecondsLeft(), firstJob->Entry()) : 0;
}

// Returns 0 just for the video. A calculated price of 0 or less becomes -1, so the group is then
// shown as unavailable, not as free.
double UIProgressInterface::MassSpeedUpPrice() const {
    if (IsVideoReady()) return 0;
    const double price = GamePricing::SpeedUpPrice(AsHandles(jobsData));
    return price > 0 ? price : -1;
}

// Speed-ups. Closing the panel clears its state. ----------------------------------------------------------------------

void UIProgressInterface::HandleSpeedUp() {
    const Action<> speedUp = timer ? timer->speedUp : Action<>();
    const Ref<ComponentJobQueueData> queue = firstJob;
    Close();
    if (speedUp) speedUp();
    if (!queue || !queue->GotJob()) return;
    // Found before the speed-up, while the current job and its id can still be read.
    const Ref<EntityBase> next =
        ComponentJobQueueDataHelper::GetNextByCategory(queue->Entity(), true, queue->GetCurrentJob()->id);
    // The next producer is selected only after a successful speed-up, so a refused one does not
    // move the player on.
    if (queue->SpeedUp() && next) next->GetData<ComponentMapObjectData>()->OnObjectSelect();
}

// Takes the queues by value, since Close empties jobsData.
void UIProgressInterface::SpeedUpAll(Jobs jobs, bool isFree) {
    std::erase(jobs, nullptr);  // Drop queues destroyed since the panel opened.
    Close();
    if (jobs.empty()) return;
    // Holds its own copy of the queues because the payment may call it after this function has
    // returned.
    const auto finish = [this, jobs] {
        PlayMassEffect(jobs);  // Finishing a job may destroy its entity, so the positions are read first.
        for (const Ref<ComponentJobQueueData>& queue : jobs) {
            // Checked again, because finishing one job may destroy another queue in the list.
            if (queue) queue->DoCurrentJob();
        }
    };
    if (isFree) return finish();
    const ComponentJobQueueData& first = *jobs.front();
    Payment::Pay(Item(Item::Gem(), GamePricing::SpeedUpPrice(AsHandles(jobs))), Action<>(this, finish), {},
                 first.Data()->Settings().PaymentTag, first.View().Get());
}

// Scales the effect to the area that the producers cover.
void UIProgressInterface::PlayMassEffect(const Jobs& jobs) {
    // The effect is centred on the average position and reaches the farthest producer. Producers
    // at 0, 4 and 8 along a line give a middle of 4 and a radius of 4. The radius stays between 1
    // and 10, so a single producer gets 1. The list must not be empty, which SpeedUpAll checks.
    constexpr float LargestRadius = 10;
    constexpr double SecondsBefore = 0.1;
    Vec3 middle;
    for (const Ref<ComponentJobQueueData>& queue : jobs) middle += queue->Entity()->ViewObjectWorldPosition();
    middle = middle / static_cast<float>(jobs.size());
    float radius = 1;
    for (const Ref<ComponentJobQueueData>& queue : jobs) {
        radius = std::max(radius, (queue->Entity()->ViewObjectWorldPosition() - middle).Length());
    }
    radius = std::min(radius, LargestRadius);
    // Captures the calculated values instead of the queues, because the jobs have been finished by
    // the time the delay ends.
    const auto play = [middle, radius, effect = massSpeedupEffect] {
        const Ref<SceneObject> shown = Effects::PlayPuff(middle, effect);
        if (shown) shown->SetLocalScale({radius, radius, radius});
    };
    Delay::CallIn(Action<>(this, play), SecondsBefore);
}

// The queues are remembered, because the panel closes if the displayed job ends during the video.
void UIProgressInterface::HandleVideo() {
    const auto finish = [this, jobs = jobsData](bool isWatched) {
        // A watched video finishes the whole group without payment; a skipped one just shows a
        // message and closes the panel.
        if (isWatched) return SpeedUpAll(jobs, true);
        SoaringText::Show(Language::Get(skippAddTag), 2.5f);
        Close();
    };
    AdsTolvar::ShowRewardVideo(Action<bool>(this, finish), adsTag);
}

}  // namespace Tolvar::SDK
