#pragma once

#include <optional>
#include <vector>

#include "core/data/Expression.h"
#include "engine/drawing/Sprite.h"
#include "engine/events/Subscriptions.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

class ComponentMapObjectData;
class ComponentRepairableData;
class EntityTrain;

/// The repairable building at which the trains stop. It holds the formulas that all trains share, and a tap on it
/// collects their rewards or offers to speed them up.
class EntityRailway : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityRailway>& type);

    int SendCount = 0;  // the number of departures, of all trains together

    /// Returns the seconds for which a train stays away.
    int Cooldown() const { return Evaluate(cooldown); }
    /// Returns the number of requests in a new set.
    int TaskCount() const { return Evaluate(taskCount); }
    bool IsRepaired() const;
    /// Returns the player's trains. The list is cached while the railway has a view.
    const std::vector<Ref<EntityTrain>>& Trains();
    bool HasTrainAtStation();

    /// Handles a tap. Always returns false, so that the tap is passed on.
    bool OnSelect(bool isCurrentPlayer);

    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void Init() override;
    void Deinit() override;
    void OnViewDisable() override { trains.reset(); }

private:
    int Evaluate(const Expression& formula) const;

    // In these formulas, "C" is SendCount and "L" is the player's level.
    Expression cooldown = "min( 60 + C * 60, 18000)", taskCount = "rnd(1,5)";
    Ref<Sprite> BadgeX2Sprite;  // for layouts; the game doesn't read it

    std::optional<std::vector<Ref<EntityTrain>>> trains;
    Ref<ComponentRepairableData> repairableData;
    Ref<ComponentMapObjectData> mapData;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
