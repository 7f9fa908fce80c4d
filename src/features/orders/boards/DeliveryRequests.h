#pragma once

#include "items/tasks/QuestInfo.h"

namespace Tolvar::SDK {

class Tasks;

/// Helpers for the requests that boards and their components hold. Those that take a slot accept an empty one.
namespace DeliveryRequests {

inline bool Is(const Shared<QuestInfo>& slot, QuestState state) { return slot && slot->State() == state; }

/// Returns whether the slot is refilled only after a reward of its board has been collected.
inline bool IsBlocked(const Shared<QuestInfo>& slot) { return Is(slot, QuestState::None) && slot->time.End() < 0; }

inline bool HasItems(const Shared<QuestInfo>& slot) { return slot && !(slot->Tasks.empty() && slot->Rewards.empty()); }

/// Returns whether the request is a premade task that still has the designer's items and rewards.
bool IsUnchangedPremade(const QuestInfo& request);

/// Returns the rewards that windows show: all but the hidden and the mystery ones.
ItemList VisibleRewards(const QuestInfo& request);

/// Returns the requested items of which the current player holds too few, with their requested counts.
ItemList MissingItems(const QuestInfo& request);

/// Returns one unit of the first missing item, which a video may give, or an empty list.
ItemList FirstMissingUnit(const QuestInfo& request);

/// Unlike `QuestInfo::Serialize`, this also saves the lists of a premade task if a video has changed them.
Shared<JsonObject> Save(const QuestInfo& request);

/// Restores a request in its saved state, without adding it to the task store.
Shared<QuestInfo> Load(const Shared<JsonObject>& saved);

/// Adds a restored request to the task store if it is still running. Its state is kept.
void Register(const Shared<QuestInfo>& request, Tasks& store);

}  // namespace DeliveryRequests

}  // namespace Tolvar::SDK
