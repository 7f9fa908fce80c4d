/*
 * Tracks spent taps in clicksList, one record per group with a count and the time at which the
 * next tap is due. AddClick fills the list, OnUpdate drains it about once a minute and tells the
 * group's manager, and Refill empties it on a level-up or a new day. A save stores only the group
 * index and the count, so a load works out the taps regained from the time away and starts a fresh
 * period for what is left. The subscribed player events call Activate, which needs a live
 * ClickerManager and does nothing without one.
 */
#include "gathering/clickers/ClickerSavedata.h"

#include <cmath>

#include "core/data/JSONHelper.h"
#include "core/runtime/Clocks.h"
#include "engine/time/Time.h"
#include "gathering/clickers/ClickerManager.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

constexpr int Minute = 60;

/// Returns the seconds after which one tap comes back.
double RestorePeriod(const ClickerGroup& group) { return double{Minute} * group.RestoreSpeed.Value(); }

}  // namespace

void ClickerSavedata::Describe(TypeBuilder<ClickerSavedata>& type) {
    type.Name("ClickerSavedata").Base<PlayerStored<ClickerSavedata>>();
}

void ClickerSavedata::SubscribeEvents() {
    Player::OnAfterLoaded.Add<&ClickerSavedata::Activate>();
    Player::OnLevelUp.Add<&ClickerSavedata::Refill>();
    Player::OnDaysPlayedChanged.Add(nullptr, [](Player& player) {
        if (player.Loaded()) Refill(player);  // A load activates the groups once it has read the taps.
    });
}

void ClickerSavedata::Activate() {
    if (ClickerManager::Instance()) ClickerManager::Instance()->Activate();
}

// Forgets the spent taps before activating, so that the groups are activated against full counts.
// Players other than the current one are ignored, as the list belongs to the current profile.
void ClickerSavedata::Refill(Player& player) {
    if (!player.IsCurrent() || !Current()) return;
    Current()->Unload();
    Activate();
}

// Spending and restoring ----------------------------------------------------------------------------------------------

std::optional<size_t> ClickerSavedata::IndexOf(const ClickerGroup& group) const {
    for (size_t i = 0; i < clicksList.size(); ++i) {
        if (clicksList[i].Group.Get() == &group) return i;
    }
    return {};
}

// Only the first tap sets the timer. Later taps raise the count and leave NextDecrease alone, so
// tapping on doesn't delay the tap that is already coming back.
void ClickerSavedata::AddClick(ClickerGroup& group) {
    if (const auto index = IndexOf(group)) {
        ++clicksList[*index].Clicks;
    } else {
        clicksList.push_back({&group, 1, Time::Now() + RestorePeriod(group)});
    }
}

int ClickerSavedata::GetClicks(const ClickerGroup& group) const {
    const auto index = IndexOf(group);
    return index ? clicksList[*index].Clicks : 0;
}

double ClickerSavedata::GetNextTimeAppear(const ClickerGroup& group) const {
    const auto index = IndexOf(group);
    // Rounding up follows the minute steps of OnUpdate: a tap due at 130 is announced for ceil(130
    // / 60) * 60 = 180.
    return index ? std::ceil(clicksList[*index].NextDecrease / Minute) * Minute : -1;
}

// Catches up on several periods at once and keeps the rhythm of the timer. With a period of 120,
// three taps and NextDecrease 100, a call at 230 passes 100 and 220, leaving one tap due at 340.
// Group must not be null here.
void ClickerSavedata::ClickInfo::FreeClicks(double now) {
    const double period = RestorePeriod(*Group);
    if (period <= 0) Clicks = 0;
    for (; Clicks > 0 && now >= NextDecrease; NextDecrease += period) --Clicks;
}

void ClickerSavedata::OnUpdate() {
    const double now = Time::Now();
    if (now - lastCheck < Minute || !GetPlayer()->IsCurrent()) return;
    lastCheck = now;
    for (ClickInfo& info : clicksList) {
        if (!info.Group || now < info.NextDecrease) continue;
        info.FreeClicks(now);
        // Runs after FreeClicks, so GetClicks already reports the lowered count to whatever the
        // manager does.
        if (info.Group->Owner) info.Group->Owner->ActivateAuto(*info.Group);
    }
    // Erased after the loop, because removing records inside it would invalidate the iteration.
    // This also drops records whose group no longer exists.
    std::erase_if(clicksList, [](const ClickInfo& info) { return !info.Group || info.Clicks < 1; });
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> ClickerSavedata::SerializeScene() {
    if (!ClickerManager::Instance()) return nullptr;
    if (clicksList.empty()) return nullptr;

    const auto entries = MakeShared<JsonArray>();
    for (const ClickInfo& info : clicksList) {
        if (!info.Group) continue;
        const auto entry = MakeShared<JsonObject>();
        entry->Set("i", info.Group->Index());
        entry->Set("c", info.Clicks);
        entries->push_back(entry);
    }
    const auto saved = MakeShared<JsonObject>();
    saved->Set("c", entries);
    return saved;
}

void ClickerSavedata::DeserializeScene(const Shared<JsonObject>& saved) {
    const Ref<ClickerManager>& manager = ClickerManager::Instance();
    // After a date change the saved taps are skipped, which equals the full refill of a new day.
    if (!manager || GetPlayer()->IsDateChanged()) return;
    const int64_t minutesAway = (Clocks::DateTimeNow().Seconds() - GetPlayer()->LastSave().Seconds()) / Minute;
    const auto entries = JSONHelper::GetList(saved, "c");
    for (const Value& each : *entries) {
        const Shared<JsonObject> entry = JSONHelper::GetRecord(each);
        const Ref<ClickerGroup> group = manager->FindGroup(JSONHelper::Get(entry, "i", -1));
        // A missing group gets speed 0 and is skipped below together with groups that have no
        // restore time, which also keeps the division from dividing by zero.
        const int speed = group ? group->RestoreSpeed.Value() : 0;
        if (speed < 1) continue;
        // RestoreSpeed is in minutes per tap, and a load gives back at least one. With speed 5 and
        // 4 saved taps, 12 minutes away return 12 / 5 = 2 and leave 2, while 3 minutes away return
        // 1 and leave 3.
        const int64_t clicks = JSONHelper::Get(entry, "c", 0) - std::max<int64_t>(minutesAway / speed, 1);
        if (clicks >= 1) clicksList.push_back({group, static_cast<int>(clicks), Time::Now() + RestorePeriod(*group)});
    }
}

void ClickerSavedata::DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData,
                                               bool isMainScene, SerializationSystem previous) {
    // Saves that weren't split by scene hold a single record, which is read in the main scene
    // only, so that other scenes don't apply it to their own groups.
    if (previous == SerializationSystem::MultiScene) {
        DeserializeScene(sceneData);
    } else if (isMainScene) {
        DeserializeScene(data);
    }
}

}  // namespace Tolvar::SDK
