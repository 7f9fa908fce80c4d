#pragma once

#include "core/runtime/Condition.h"

namespace Tolvar::SDK {

class Player;

/// Base of conditions that depend on the local player's profile. It is false while no profile is loaded.
class ConditionPlayer : public Condition {
public:
    static void Describe(TypeBuilder<ConditionPlayer>& type);

protected:
    void OnInit() override;
    void OnDeInit() override;
    /// Called after every profile load.
    virtual void OnLoaded(Player&) {}
    virtual void OnUnloaded(Player&) {}

private:
    void PlayerLoad(Player& player);
    void PlayerUnload(Player& player);
};

/// True once the player has reached a given level.
class ConditionLevel final : public ConditionPlayer {
public:
    static void Describe(TypeBuilder<ConditionLevel>& type);

protected:
    void OnDeInit() override;
    void OnLoaded(Player& player) override;
    void OnUnloaded(Player& player) override;

private:
    void CheckLevel(Player& player);

    int level = 2;
};

/// True once the profile has reached a given number of sessions.
class ConditionSession final : public ConditionPlayer {
public:
    static void Describe(TypeBuilder<ConditionSession>& type);

protected:
    void OnLoaded(Player& player) override;

private:
    int minSession = 0;
};

}  // namespace Tolvar::SDK
