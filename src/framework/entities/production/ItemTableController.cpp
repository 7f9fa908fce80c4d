/*
 * Lays out an entity's finished products on a fixed set of places and, if asked, shows the running
 * job growing there. OnCreate gathers the places and finds the job queue, OnEnable subscribes to
 * the queue's events, and these lead to UpdateTable or the growth methods. UpdateTable and
 * BeginGrowth share UpdateIcons, which assigns productions to places, while the Attract routine
 * moves one filled place at a time as long as drops are waiting. ItemTableAnimated reads the same
 * kind of queue but plays animation states, and both components pick a job's stage through
 * StageOfJob.
 */
#include "entities/production/ItemTableController.h"

#include <algorithm>
#include <numbers>
#include <span>

#include "engine/animation/StateAnimator.h"
#include "engine/chance/Random.h"
#include "engine/drawing/Sprite.h"
#include "engine/log/Log.h"
#include "engine/math/Rounding.h"
#include "engine/time/Time.h"
#include "entities/base/EntityBase.h"
#include "entities/production/ComponentJobQueue.h"

namespace Tolvar::SDK {

namespace {

/// Returns which of `count` stages `job` has reached. A job without a duration is in the last one.
int StageOfJob(const EntityJob& job, size_t count) {
    // Counts the stages still to come and subtracts them from the last one. With 4 stages and a
    // length of 60, 60 seconds left give 59 * 4 / 60 = 3, so stage 0, and 15 left give 14 * 4 / 60
    // = 0, so stage 3. The clamp covers a timer longer than the job. `count` must be at least 1,
    // so callers check for an empty list first.
    const int64_t last = static_cast<int64_t>(count) - 1;
    const int64_t left = job.Length > 0 ? (job.Timer() - int64_t{1}) * (last + 1) / job.Length : 0;
    return static_cast<int>(std::clamp<int64_t>(last - left, 0, last));
}

/// Interpolates linearly between equally spaced keys.
Vec3 BetweenKeys(std::span<const Vec3> keys, float progress) {
    const float place = Clamp01(progress) * static_cast<float>(keys.size() - 1);
    // Capping the index keeps `first + 1` valid at the end: with 5 keys, a progress of 1 gives
    // place 4, so keys 3 and 4 are blended with weight 1. This needs at least two keys.
    const size_t first = std::min(static_cast<size_t>(place), keys.size() - 2);
    return Lerp(keys[first], keys[first + 1], place - static_cast<float>(first));
}

}  // namespace

void ItemTableController::Describe(TypeBuilder<ItemTableController>& type) {
    type.Name("ItemTableController")
        .Base<Component>()
        .Field("icons", &ItemTableController::icons)
        .Field("isClickable", &ItemTableController::isClickable)
        .Field("disableAutoScale", &ItemTableController::disableAutoScale)
        .Field("SplitDrop", &ItemTableController::SplitDrop)
        .Field("UseGrowthAnimation", &ItemTableController::useGrowthAnimation)
        .Field("GrowthFrames", &ItemTableController::growthFrames)
        .Field("CustomProductionSprite", &ItemTableController::customProductionSprite)
        .Field("Animation", &ItemTableController::animation);
}

void ItemTableController::OnCreate() {
    // Null entries must go first, because the loops over the places dereference each one
    // unchecked.
    std::erase(icons, nullptr);
    if (icons.empty()) {
        FindIcons();
    } else {
        AdoptIcons();
    }
    if (icons.empty()) {
        Log::Error(
            "No icons listed. You probably do not have any ItemTable objects inside or forgot to apply the prefab. "
            "({})",
            Name());
        return Destroy();
    }
    for (const Ref<TableItem>& place : icons) place->Reset();

    const Ref<EntityView> view = Find<EntityView>();
    if (!view || !view->Entity()) return Destroy();
    data = view->Entity()->GetData<ComponentJobQueueData>();
    if (data) return;
    Log::Error("Item Table Error! Entity does not have ComponentJobQueueData");
    Destroy();
}

void ItemTableController::OnEnable() {
    // OnCreate can leave `data` null when it gives up, and nothing below works without it.
    if (!data) return;
    subscriptions.Add<&ItemTableController::UpdateTable>(data->OnDropUpdate, this);
    if (useGrowthAnimation) {
        subscriptions.Add<&ItemTableController::BeginGrowth>(data->OnProduceBegin, this);
        subscriptions.Add<&ItemTableController::UpdateGrowth>(data->OnProduceUpdate, this);
        subscriptions.Add<&ItemTableController::EndGrowth>(data->OnProduceFinish, this);
        // A job may already be running when the view is enabled, so its growth is shown without
        // waiting for the next event.
        BeginGrowth();
    }
    UpdateTable();
}

void ItemTableController::OnDisable() {
    subscriptions.Clear();
    // A place caught in the middle of a stroke would otherwise keep its shifted position or scale.
    RestoreAnimated();
}

// The places ----------------------------------------------------------------------------------------------------------

void ItemTableController::FindIcons() {
    icons = GetObject().FindAllBelow<TableItem>(Search::All);
    AdoptIcons();
}

void ItemTableController::AdoptIcons() {
    for (const Ref<TableItem>& place : icons) place->Owner = this;
    SetDisableAutoScale(disableAutoScale);
    SetClickable(isClickable);
}

void ItemTableController::SetClickable(bool clickable) {
    isClickable = clickable;
    for (const Ref<TableItem>& place : icons) place->SetClickable(clickable);
}

void ItemTableController::SetDisableAutoScale(bool disable) {
    disableAutoScale = disable;
    for (const Ref<TableItem>& place : icons) place->SetAutoScale(!disable);
}

void ItemTableController::UpdateTable() {
    const std::vector<Shared<EntityDrop>> drops = data->GetDrop();
    RestoreAnimated();  // A new picture may change the place's scale.
    UpdateIcons({drops.begin(), drops.end()}, customProductionSprite);
    // Attract ends by itself once the drops are gone, so it is started again here, but not while
    // an earlier run is still active.
    if (animation != AnimationType::None && !animRoutine.IsRunning() && data->GotDrop()) animRoutine = Start(Attract());
}

bool ItemTableController::IsInQueue(const EntityProduction& production) const {
    // Productions are compared by address, so two drops of the same item stay distinct.
    return data->GetCurrentJob().Get() == &production ||
           std::ranges::any_of(data->GetDrop(), [&](const auto& drop) { return drop.Get() == &production; });
}

// Filled places keep their production if possible, so that icons don't jump around.
void ItemTableController::UpdateIcons(const Productions& productions, const Ref<Sprite>& picture) {
    // Tracks how much of each production still needs a place. With SplitDrop, a drop of 3 gives up
    // one unit per place and fills three; otherwise the first place takes the whole count.
    std::vector<double> unplaced;
    for (const Shared<EntityProduction>& production : productions) unplaced.push_back(production->Count);
    const auto takeFrom = [&](size_t index) { unplaced[index] -= SplitDrop ? 1 : productions[index]->Count; };

    for (const Ref<TableItem>& place : icons) {
        const Ref<EntityProduction> shown = place->Drop();
        // Equals `productions.size()` if the place shows something outside the list.
        const auto index = static_cast<size_t>(
            std::ranges::find(productions, shown.Get(), &Shared<EntityProduction>::Get) - productions.begin());
        if (index < productions.size() && unplaced[index] > 0) {
            takeFrom(index);
        } else if (index < productions.size() || !shown || !IsInQueue(*shown)) {
            // Cleared are places whose production is already fully placed, such as the third place
            // of a split drop that shrank to 2, and those whose production has left the queue. A
            // place that shows the current job survives a layout of drops, and the reverse.
            place->Reset();
        }
    }

    // Hands the rest to the empty places in order. With SplitDrop, drops of 2 and 1 on four empty
    // places give first, first, second, and the last stays empty. Productions that find no place
    // are not shown.
    size_t next = 0;
    for (const Ref<TableItem>& place : icons) {
        while (next < productions.size() && unplaced[next] <= 0) ++next;
        if (next == productions.size()) return;
        if (place->Drop()) continue;
        place->Set(*productions[next], picture);
        takeFrom(next);
    }
}

// Growth --------------------------------------------------------------------------------------------------------------

void ItemTableController::BeginGrowth() {
    if (!data->GotJob()) return;
    // The null picture puts up the item's icon, which UpdateGrowth replaces at once if there are
    // growth frames.
    UpdateIcons({data->GetJobs().front()}, nullptr);
    UpdateGrowth();
}

void ItemTableController::UpdateGrowth() {
    const Ref<EntityJob> job = data->GetCurrentJob();
    if (!job || growthFrames.empty()) return;
    const Ref<Sprite>& frame = growthFrames[static_cast<size_t>(StageOfJob(*job, growthFrames.size()))];
    for (const Ref<TableItem>& place : icons) {
        // There is no early exit, because with SplitDrop one job can occupy several places.
        if (place->Drop() == job) place->SetPicture(frame);
    }
}

void ItemTableController::EndGrowth(ComponentJobQueueData&, EntityJob& job) {
    for (const Ref<TableItem>& place : icons) {
        // Emptied places are free for the drops that the next UpdateTable lays out.
        if (place->Drop().Get() == &job) place->Reset();
    }
}

// The attention animation ---------------------------------------------------------------------------------------------

Routine<> ItemTableController::Attract() {
    constexpr float Shake = 0.01f;
    std::array<Vec3, 5> shakes;
    for (Vec3& offset : shakes) offset = Random::Shared().InBox({{}, {2 * Shake, 2 * Shake, 0}});
    const float speed = animation == AnimationType::Jumping ? 1.1f : 1;

    // NextFilledPlace advances before it looks, so with three filled places the order is 1, 2, 0,
    // 1.
    dropIndex = 0;
    while (data && data->GotDrop()) {
        co_await Seconds(Random::Shared().Between(1.5f, 3));
        const Ref<TableItem> place = NextFilledPlace();
        // The drops may have been collected during the pause.
        if (!place) break;
        animated = &place->GetObject();
        restPosition = animated->LocalPosition();
        restScale = animated->LocalScale();
        // `animated` is checked before every frame because UpdateTable and OnDisable clear it
        // through RestoreAnimated, which ends the stroke early.
        for (float progress = 0; progress < 1 && animated; progress += speed * static_cast<float>(Time::Delta())) {
            ShowStroke(progress, shakes);
            co_await Frame();
        }
        RestoreAnimated();
    }
}

Ref<TableItem> ItemTableController::NextFilledPlace() {
    // Looks at each place at most once, so the search ends even if all are empty.
    for (size_t tries = 0; tries < icons.size(); ++tries) {
        dropIndex = (dropIndex + 1) % icons.size();
        if (icons[dropIndex] && icons[dropIndex]->Drop()) return icons[dropIndex];
    }
    return nullptr;
}

void ItemTableController::ShowStroke(float progress, const std::array<Vec3, 5>& shakes) const {
    // The keys are spread evenly over the stroke. At a progress of 0.25 the 7 offsets give place
    // 1.5, halfway between 0 and 0.1, so the icon is 0.05 above its rest position.
    static const Vec3 JumpOffsets[] = {{}, {}, {0, 0.1f, 0}, {0, 0.12f, 0}, {0, 0.09f, 0}, {}, {}};
    static const Vec3 JumpScales[] = {{1, 1, 1},         {1.05f, 0.95f, 1}, {0.95f, 1.05f, 1}, {0.99f, 1.01f, 1},
                                      {1, 1, 1},         {0.99f, 1.01f, 1}, {0.95f, 1.05f, 1}, {0.93f, 1.1f, 1},
                                      {1.08f, 0.92f, 1}, {1, 1, 1}};
    // Rises from 0 to 1 at mid-stroke and falls back, so shaking fades in and out although its
    // random offsets don't start at zero, and pulsing peaks at 1.1 times the rest scale.
    const float swell = std::sin(progress * std::numbers::pi_v<float>);
    if (animation == AnimationType::Jumping) {
        const Vec3 factor = BetweenKeys(JumpScales, progress);
        animated->SetLocalPosition(restPosition + BetweenKeys(JumpOffsets, progress));
        animated->SetLocalScale({restScale.x * factor.x, restScale.y * factor.y, restScale.z});
    } else if (animation == AnimationType::Shaking) {
        animated->SetLocalPosition(restPosition + BetweenKeys(shakes, progress) * swell);
    } else {
        animated->SetLocalScale(restScale * (1 + 0.1f * swell));
    }
}

void ItemTableController::RestoreAnimated() {
    // Clearing `animated` first makes repeated calls harmless and tells a running stroke to stop.
    const Ref<SceneObject> place = std::exchange(animated, {});
    if (!place) return;
    place->SetLocalPosition(restPosition);
    place->SetLocalScale(restScale);
}

// ItemTableAnimated ---------------------------------------------------------------------------------------------------

void ItemTableAnimated::Describe(TypeBuilder<ItemTableAnimated>& type) {
    type.Name("ItemTableAnimated")
        .Base<Component>()
        .Field("Anims", &ItemTableAnimated::anims)
        .Field("StageAnimations", &ItemTableAnimated::stageAnimations)
        .Field("DropCountAnimations", &ItemTableAnimated::dropCountAnimations);
}

void ItemTableAnimated::Init(EntityBase& entity, const EntityData&) {
    owner = entity.GetData<ComponentJobQueueData>();
    if (!owner) return;
    owner->OnProduceBegin.Add<&ItemTableAnimated::RefreshFully>(this);
    owner->OnProduceFinish.Add<&ItemTableAnimated::ForgetIndex>(this);
    owner->OnProduceUpdate.Add<&ItemTableAnimated::Refresh>(this);
    owner->OnDropUpdate.Add<&ItemTableAnimated::Refresh>(this);
    RefreshFully();
}

Ref<EntityProduction> ItemTableAnimated::Drop() const {
    return owner && owner->GotDrop() ? owner->GetDrop().front().Get() : nullptr;
}

bool ItemTableAnimated::TryClaim() { return owner && owner->ClaimDrop(true); }

void ItemTableAnimated::RefreshFully() {
    // Without this, a new job that starts in the stage shown last would not replay its animation.
    ForgetIndex();
    Refresh();
}

void ItemTableAnimated::Refresh() {
    const Ref<EntityJob> job = owner->GetCurrentJob();
    // A running job takes precedence over waiting products.
    const std::vector<StringHashed>& states = job ? stageAnimations : dropCountAnimations;
    if (!anims || states.empty()) return;
    const int waiting = Drop() ? ToInt(Drop()->Count) : 0;
    // Counts beyond the list use its last state: with 3 states, 5 waiting units give index 2.
    const int index =
        job ? StageOfJob(*job, states.size()) : std::clamp(waiting, 0, static_cast<int>(states.size()) - 1);
    // Stores the new index and plays only on a change, so that frequent updates don't restart the
    // animation.
    if (std::exchange(indexPrevious, index) != index) anims->Play(states[static_cast<size_t>(index)].Hash());
}

}  // namespace Tolvar::SDK
