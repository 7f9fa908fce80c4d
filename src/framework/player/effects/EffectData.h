#pragma once

#include "core/data/Expression.h"
#include "core/database/Database.h"
#include "core/localisation/StringLocale.h"
#include "core/runtime/Deadline.h"

namespace Tolvar::SDK {

/// Defines a bonus that a player can have, such as faster mills or a larger barn.
class EffectData final : public DatabaseEntryOf<> {
public:
    static void Describe(TypeBuilder<EffectData>& type);

    /// How several effects of the same kind combine.
    enum class CollisionType : uint8_t {
        Queue,     // the strongest applies; the others are paused
        SumLevel,  // all run and are summed
        MaxLevel   // all run; only the strongest applies
    };
    struct TimeData {
        Deadline endTime = Deadline::Never();
        int timer = 0, baseTimer = 0;
    };

    /// Returns whether the current player has this effect.
    bool IsActive() const;
    bool IsPermanent() const;
    int SecondsTill() const;
    TimeData GetEffectTimeData() const;
    /// Returns the effect's value, which is never negative.
    double Value(int playerLevel, int power) const;

    CollisionType Collision() const { return collisionType; }
    const std::string& LocalizedName() const { return localizedName.Text(); }
    const std::string& Description() const { return description.Text(); }

private:
    StringLocale localizedName, description;
    Expression value;
    CollisionType collisionType = CollisionType::Queue;
};

class EffectDatabase final : public DatabaseOf<EffectDatabase, EffectData> {
public:
    static void Describe(TypeBuilder<EffectDatabase>& type);

    /// Returns null if there is no such effect.
    static Ref<EffectData> GetEntryByName(std::string_view name) {
        return Instance() ? Instance()->Get(name) : Ref<EffectData>();
    }
};

}  // namespace Tolvar::SDK
