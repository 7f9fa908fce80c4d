#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"

namespace Tolvar::SDK {

class Player;

/// Exposes quest progress to the libraries below `progression`. Quests are identified by their database id.
class QuestProgress {
public:
    enum class State {
        Unknown,  // there is no such quest, or no quest manager
        NotStarted,
        Playing,
        Complete
    };

    /// Raised with the quest's id, and with false if the quest was restored from a save.
    static StaticEvent<int, bool> OnQuestBegin;
    static StaticEvent<int> OnQuestComplete;
    /// The quest manager subscribes here to answer GetState.
    static StaticEvent<State(const Player&, int)> OnStateRequested;

    static State GetState(const Player& player, int questId) {
        return OnStateRequested.Last(State::Unknown, player, questId);
    }
    static bool IsPlaying(const Player& player, int questId) { return GetState(player, questId) == State::Playing; }
    static bool IsComplete(const Player& player, int questId) { return GetState(player, questId) == State::Complete; }
    static bool IsPlayingOrComplete(const Player& player, int questId);
};

}  // namespace Tolvar::SDK
