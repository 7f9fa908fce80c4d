/*
 * Answers a tap by going through the player's trains, and supplies the counts and times that they
 * use. The train list is searched for on demand and cached only while there is a view; a new train
 * also drops the cache, which would otherwise miss it. The trains raise SendCount themselves, and
 * that number feeds back into the formulas.
 */
#include "town/transport/EntityRailway.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/repair/ComponentRepairable.h"
#include "gui/toasts/SoaringText.h"
#include "player/profile/Player.h"
#include "town/transport/EntityTrain.h"
#include "town/transport/SpeedUpWindows.h"

namespace Tolvar::SDK {

void EntityRailway::Describe(TypeBuilder<EntityRailway>& type) {
    type.Name("EntityRailway")
        .Base<EntityBase>()
        .Field("cooldown", &EntityRailway::cooldown)
        .Field("taskCount", &EntityRailway::taskCount)
        .Field("BadgeX2Sprite", &EntityRailway::BadgeX2Sprite);
}

void EntityRailway::Init() {
    EntityBase::Init();
    mapData = GetData<ComponentMapObjectData>();
    repairableData = GetData<ComponentRepairableData>();
    if (mapData) subscriptions.Add<&EntityRailway::OnSelect>(mapData->OnSelectFirst, this);
    subscriptions.Add(OnEntityCreate, this, [this](EntityBase& created) {
        if (dynamic_cast<EntityTrain*>(&created) != nullptr) trains.reset();
    });
}

void EntityRailway::Deinit() {
    trains.reset();
    subscriptions.Clear();
}

int EntityRailway::Evaluate(const Expression& formula) const {
    // With the default cooldown, a SendCount of 4 gives 60 + 4 * 60 = 300 seconds, and from 299 on
    // the result stays at 18000.
    return formula.EvaluateToInt(
        {{"C", static_cast<double>(SendCount)}, {"L", static_cast<double>(Player()->Level())}});
}

// Unlike at the airport, a missing repair component counts as not repaired, which keeps the trains
// locked.
bool EntityRailway::IsRepaired() const { return repairableData && repairableData->IsRepaired(); }

const std::vector<Ref<EntityTrain>>& EntityRailway::Trains() {
    if (!trains || !ViewObject()) trains = Controller()->FindAll<EntityTrain>();
    std::erase_if(*trains, [](const Ref<EntityTrain>& train) { return !train || train->IsDestroyed(); });
    return *trains;
}

bool EntityRailway::HasTrainAtStation() {
    return std::ranges::any_of(Trains(), [](const Ref<EntityTrain>& train) { return train->IsAtStation(); });
}

bool EntityRailway::OnSelect(bool isCurrentPlayer) {
    if (!isCurrentPlayer || !IsRepaired()) return false;
    // The loop runs over a copy, because collecting rewards raises events whose listeners may call
    // Trains() or create a train, and either can change the cached list.
    for (const Ref<EntityTrain>& train : std::vector(Trains())) {
        if (!train || !train->IsBought) continue;
        if (train->IsAtStation()) {
            train->TakeRewards();
        } else if (train->NextArriveTime >= Deadline::In(0)) {
            // The window is opened for the railway, not for one train, so the loop ends here.
            EntityWindowBase::OpenFor<UISpeedUpTrain>(this);
            break;
        } else {
            SoaringText::Show(Language::Get("TrainComes"), 2.5f);
        }
    }
    return false;
}

Shared<JsonObject> EntityRailway::Serialize() {
    const Shared<JsonObject> saved = EntityBase::Serialize();
    // EntityTrain also reads this count to decide whether the first requests complete themselves.
    saved->Set("s", SendCount);
    return saved;
}

void EntityRailway::Deserialize(const Shared<JsonObject>& saved) {
    EntityBase::Deserialize(saved);
    SendCount = JSONHelper::Get(saved, "s", 0);
}

}  // namespace Tolvar::SDK
