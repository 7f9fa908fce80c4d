/*
 * Answers questions about a single effect definition and evaluates its value formula. The
 * definition keeps no running state: activity and times are looked up in the current PlayerEffects
 * on each call. Without one, the effect counts as inactive and has default time data.
 */
#include "player/effects/EffectData.h"

#include <algorithm>

#include "player/effects/PlayerEffects.h"

namespace Tolvar::SDK {

void EffectData::Describe(TypeBuilder<EffectData>& type) {
    type.Name("Tolvar.SDK.EffectData")
        .Base<DatabaseEntry>()
        .Field("localizedName", &EffectData::localizedName)
        .Field("description", &EffectData::description)
        .Field("value", &EffectData::value)
        .Field("collisionType", &EffectData::collisionType);
}

void EffectDatabase::Describe(TypeBuilder<EffectDatabase>& type) {
    type.Name("Tolvar.SDK.EffectDatabase").Base<Database>();
}

bool EffectData::IsActive() const {
    const Ref<PlayerEffects>& effects = PlayerEffects::Current();
    return effects && effects->GetEffectValue(*this) > 0;
}

// Tests baseTimer and not timer, because Activate moves the seconds of a timed effect from timer
// into its deadline.
bool EffectData::IsPermanent() const { return GetEffectTimeData().baseTimer == PlayerEffects::Endless; }

int EffectData::SecondsTill() const { return GetEffectTimeData().endTime.SecondsLeft(); }

EffectData::TimeData EffectData::GetEffectTimeData() const {
    const Ref<PlayerEffects>& effects = PlayerEffects::Current();
    return effects ? effects->GetTimeData(*this) : TimeData();
}

// The formula sees the level as L and the power as P. For example, L * P at level 3 and power 2
// gives 6, while a result of -1 becomes 0.
double EffectData::Value(int playerLevel, int power) const {
    return std::max(0.0, value.Evaluate({{"L", double(playerLevel)}, {"P", double(power)}}));
}

}  // namespace Tolvar::SDK
