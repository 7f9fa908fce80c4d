#pragma once

#include "core/runtime/Condition.h"

namespace Tolvar::SDK {

class Player;

/// Follows the local player's profile: heirs look at it once it is loaded. Without one it is false.
class ConditionPlayer : public Condition {
public:
    static void Describe(TypeBuilder<ConditionPlayer>& type);

protected:
    void OnInit() override;
    void OnDeInit() override;
    /// Comes again with every load.
    virtual void OnLoaded(Player&) {}
    virtual void OnUnloaded(Player&) {}

private:
    void PlayerLoad(Player& player);
    void PlayerUnload(Player& player);
};

/// True from a level on.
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

/// True from so many sessions of the profile on.
class ConditionSession final : public ConditionPlayer {
public:
    static void Describe(TypeBuilder<ConditionSession>& type);

protected:
    void OnLoaded(Player& player) override;

private:
    int minSession = 0;
};

}  // namespace Tolvar::SDK
