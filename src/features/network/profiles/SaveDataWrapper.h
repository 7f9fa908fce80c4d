#pragma once

#include "network/profiles/ProfileInfo.h"

namespace Tolvar::SDK::Network {

/// Supplies the summary of a cloud save: the level and item counts at the time of the last local save or load.
class SaveDataWrapper {
public:
    /// Start-up hook, after the first scene.
    static void Init();
    static void Reset();

    static SaveSummary ProfileSaveData(const Ref<Player>& player);

private:
    static void TakeSummary(Player& player);

    static inline bool subscribed = false;
    static inline SaveSummary dict;
    static inline std::string level;
};

}  // namespace Tolvar::SDK::Network
