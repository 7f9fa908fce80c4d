#pragma once

#include "core/runtime/UnlockCondition.h"
#include "engine/events/Subscriptions.h"
#include "interior/rooms/RoomDatabase.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

/// Unlocks rooms when their conditions are met. It never locks them again.
class RoomUnlocker final : public Component {
public:
    static void Describe(TypeBuilder<RoomUnlocker>& type);

    struct Pair {
        Ref<RoomData> Room;
        Shared<IUnlockCondition> Condition;

        static void Describe(TypeBuilder<Pair>& type);
    };

    void Refresh();

    void OnCreate() override;
    void OnDestroy() override;

private:
    void WatchConditions(Player& player);

    std::vector<Pair> pairs;

    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
