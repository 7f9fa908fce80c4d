/*
 * Keeps the player's list of effects and works out which of them run and what they add up to.
 * CalcEffects is the centre: it removes what has ended, activates what should run, rebuilds the
 * index that GetEffectValue reads, and schedules its own next call for the earliest deadline. Code
 * that adds, extends or loads effects must call it afterwards, or the index and the schedule go
 * stale. Time left sits in endTime for a running effect and in timer for a paused one, and
 * Activate and Stop convert between the two.
 */
#include "player/effects/PlayerEffects.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/extensions/ExDictionary.h"
#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<const EffectData&> PlayerEffects::OnEffectStart, PlayerEffects::OnEffectFinish;

void PlayerEffects::Describe(TypeBuilder<PlayerEffects>& type) {
    type.Name("Tolvar.SDK.PlayerEffects").Base<PlayerStored<PlayerEffects>>();
}

// One effect ---------------------------------------------------------------------------------------------------------

double PlayerEffects::Effect::Value() const { return data->Value(CurrentPlayer()->Level(), power); }

// Can be called repeatedly: a deadline that is already set is returned unchanged, so recalculating
// doesn't restart a running effect. Otherwise the paused seconds move into a new deadline, so a
// timer of 60 becomes 0 with an end 60 seconds from now.
const Deadline& PlayerEffects::Effect::Activate() {
    isActive = true;
    if (endTime.IsSet()) return endTime;
    if (timer == Endless) return endTime = Deadline::Never();
    return endTime = Deadline::In(std::exchange(timer, 0));
}

void PlayerEffects::Effect::Stop() {
    isActive = false;
    // Must be read before endTime is cleared on the next line, or the remaining time is lost.
    timer = endTime.SecondsLeft();
    endTime = {};
}

// All effects --------------------------------------------------------------------------------------------------------

double PlayerEffects::GetEffectValue(const EffectData& data) const {
    return ExDictionary::GetOrDefault(index, data.Name());
}

// Reports the effect with the earliest end time; among equal ones, the one added first. If none
// matches, the end time is Never and both timers are 0.
EffectData::TimeData PlayerEffects::GetTimeData(const EffectData& data) const {
    const Effect* first = nullptr;
    for (const Effect& effect : effects) {
        if (effect.data == &data && (first == nullptr || effect.endTime < first->endTime)) first = &effect;
    }
    return first != nullptr ? EffectData::TimeData{first->endTime, first->timer, first->baseTimer}
                            : EffectData::TimeData{};
}

int64_t PlayerEffects::GetQueueTimeData(const EffectData& data) const {
    // 64 bits wide, since an endless effect can count as INT_MAX seconds and a second one would
    // overflow an int. With 30 seconds left on a running effect and 60 on a paused one, the result
    // is 90.
    int64_t seconds = 0;
    for (const Effect& effect : effects) {
        if (effect.data == &data) seconds += effect.isActive ? effect.endTime.SecondsLeft() : effect.timer;
    }
    return seconds;
}

void PlayerEffects::AddTimedEffect(const EffectData& data, int power, int seconds, const std::string& masterKey) {
    const auto old = std::ranges::find_if(effects, [&](const Effect& effect) {
        // An empty key matches nothing, so effects added without a key pile up as separate
        // entries.
        return !masterKey.empty() && effect.key == masterKey && effect.data == &data;
    });
    if (old != effects.end()) {
        old->power = power;
        old->timer = old->baseTimer = seconds;
        // Without this, Activate would find the old deadline still set and keep it.
        old->endTime = {};
        if (old->isActive) old->Activate();
        CalcEffects();
        // A restart raises no OnEffectStart; that is only for a new entry.
        return;
    }
    effects.push_back({data.Name(), masterKey, &data, power, Deadline::In(seconds), 0, seconds, seconds > 0});
    CalcEffects();
    OnEffectStart.Raise(data);
}

void PlayerEffects::DropEffect(const std::string& masterKey) {
    const auto effect = std::ranges::find(effects, masterKey, &Effect::key);
    if (effect == effects.end()) return;
    if (!effect->isActive) {
        effects.erase(effect);
    } else if (effect->timer != Endless) {
        // A running effect isn't erased here but given one more second, so that it ends through
        // CalcEffects and OnEffectFinish is raised. An inactive one is erased above without an
        // event.
        effect->endTime = Deadline::In(1);
        Log::Info("[Effect] New duration for {} is {}", effect->name, 1);
        CalcEffects();
    }
}

void PlayerEffects::SyncEffectTimer(const std::string& masterKey, const Deadline& endTime) {
    for (Effect& effect : effects) {
        if (effect.key != masterKey) continue;
        if (effect.isActive) {
            // The end only ever moves later: with 30 seconds left, a deadline 20 seconds away
            // changes nothing.
            effect.endTime = std::max(effect.endTime, endTime);
            Log::Info("[Effect] New duration for {} is {}", effect.name, effect.endTime.SecondsLeft());
        } else {
            effect.timer = std::max(effect.timer, endTime.SecondsLeft());
        }
    }
    CalcEffects();
}

void PlayerEffects::CalcEffects() {
    // Holds the data of ended effects, because the entries themselves are gone by the time the
    // event is raised.
    std::vector<Ref<const EffectData>> finished;
    std::erase_if(effects, [&](const Effect& effect) {
        const bool isOver = effect.isActive && effect.endTime.IsOver();
        if (isOver && effect.data) finished.push_back(effect.data);
        return isOver;
    });

    struct Kind {
        Effect* best = nullptr;  // the strongest of the queued effects
        double sum = 0, most = 0;
    };
    // The keys point into the names stored in effects, so that vector must not change while this
    // map is in use.
    std::map<std::string_view, Kind> kinds;
    Deadline nextCheck = Deadline::Never();
    const auto activate = [&](Effect& effect) { nextCheck = std::min(nextCheck, effect.Activate()); };
    for (Effect& effect : effects) {
        // An unknown effect adds no value, but stays in the list and is saved again under its
        // name.
        if (!effect.data) continue;
        Kind& kind = kinds[effect.name];
        switch (effect.data->Collision()) {
            case EffectData::CollisionType::Queue:
                if (kind.best != nullptr) {
                    // On equal values the effect added earlier keeps its place.
                    if (effect.Value() <= kind.best->Value()) break;
                    if (kind.best->isActive) kind.best->Stop();
                }
                kind.best = &effect;
                break;
            case EffectData::CollisionType::SumLevel:
                activate(effect);
                kind.sum += effect.Value();
                break;
            case EffectData::CollisionType::MaxLevel:
                activate(effect);
                kind.most = std::max(kind.most, effect.Value());
                break;
        }
    }
    index.clear();
    for (auto& [name, kind] : kinds) {
        // A strongest effect with power 0 is not activated here and adds nothing.
        if (kind.best != nullptr && kind.best->power != 0) {
            activate(*kind.best);
            kind.sum += kind.best->Value();
        }
        // SumLevel effects worth 5 and 10 give 15, and MaxLevel effects with the same values give
        // 10. A queued effect counts through sum.
        index[std::string(name)] = std::max(kind.sum, kind.most);
    }

    if (nextCheck != Deadline::Never()) Delay::CallInQueueAt(nextCheck, Bind<&PlayerEffects::CalcEffects>(this), this);
    // Raised last, when the index is rebuilt: listeners see the new values and may add effects
    // without disturbing the loops above.
    for (const Ref<const EffectData>& data : finished) OnEffectFinish.Raise(*data);
}

// Saving -------------------------------------------------------------------------------------------------------------

Shared<JsonObject> PlayerEffects::Serialize() const {
    auto list = MakeShared<JsonArray>();
    for (const Effect& effect : effects) {
        list->push_back(MakeShared<JsonObject>(JsonObject{{"id", effect.name},
                                                          {"p", effect.power},
                                                          {"f", effect.endTime.End()},
                                                          {"t", effect.timer},
                                                          {"bt", effect.baseTimer}}));
    }
    return MakeShared<JsonObject>(JsonObject{{"efl", list}});
}

void PlayerEffects::BeforeDeserialize(const Shared<JsonObject>&) { effects.clear(); }

void PlayerEffects::Deserialize(const Shared<JsonObject>& saved) {
    effects.clear();
    for (const Value& entry : *JSONHelper::GetList(saved, "efl")) {
        const Shared<JsonObject> record = JSONHelper::GetRecord(entry);
        if (!record) continue;
        Effect& effect = effects.emplace_back();
        effect.name = JSONHelper::Get<std::string>(record, "id");
        effect.data = EffectDatabase::GetEntryByName(effect.name);
        effect.power = JSONHelper::Get<int>(record, "p");
        effect.endTime = Deadline(JSONHelper::Get<int64_t>(record, "f"));
        effect.timer = JSONHelper::Get<int>(record, "t");
        effect.baseTimer = JSONHelper::Get<int>(record, "bt");
        // The flag isn't saved. It follows from the deadline, which is unset while an effect is
        // paused.
        effect.isActive = effect.endTime.IsSet();
    }
    // Also removes effects that ran out since the save, and raises OnEffectFinish for those whose
    // data is known.
    CalcEffects();
}

}  // namespace Tolvar::SDK
