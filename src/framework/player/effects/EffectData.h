#pragma once

#include <limits>

#include "core/data/Expression.h"
#include "core/database/Database.h"
#include "core/localisation/StringLocale.h"

namespace Tolvar::SDK {

/// A bonus that a player may have for a while: faster mills, a larger barn.
class EffectData final : public DatabaseEntryOf<> {
public:
    static void Describe(TypeBuilder<EffectData>& type);

    /// What becomes of several of one kind.
    enum class CollisionType : uint8_t {
        Queue,     // the strongest counts, the others wait for their turn
        SumLevel,  // all count together
        MaxLevel   // all run, the strongest counts
    };
    struct TimeData {
        static constexpr int64_t Never = std::numeric_limits<int64_t>::max();

        int64_t endTime = Never;
        int timer = 0, baseTimer = 0;
    };

    /// Whether the current player has it now.
    bool IsActive() const;
    bool IsPermanent() const;
    int64_t SecondsTill() const;
    TimeData GetEffectTimeData() const;
    /// Never below 0.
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

    /// None when there is no such effect.
    static Ref<EffectData> GetEntryByName(std::string_view name) {
        return Instance() ? Instance()->Get(name) : Ref<EffectData>();
    }
};

}  // namespace Tolvar::SDK
