#pragma once

#include <algorithm>
#include <vector>

#include "core/enums/ExEnum.h"
#include "items/goods/PlayerValue.h"

namespace Tolvar::SDK {

/// Returns the first record whose `spendingMask` includes the current player, and whose `stayingMask` does too if it
/// has one. Returns null if there is no such record or no player.
template<class Record>
const Record* FindForPlayerSegment(const std::vector<Record>& records) {
    const Ref<PlayerValue>& player = PlayerValue::Current();
    if (!player) return nullptr;
    const auto found = std::ranges::find_if(records, [&](const Record& record) {
        if constexpr (requires { record.stayingMask; }) {
            if (!ExEnum::HasAnyFlags(record.stayingMask, player->Staying())) return false;
        }
        return ExEnum::HasAnyFlags(record.spendingMask, player->Spending());
    });
    return found != records.end() ? &*found : nullptr;
}

}  // namespace Tolvar::SDK
