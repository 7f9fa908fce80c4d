/*
 * Defines the static quest events and a query that accepts either of two states.
 */
#include "player/conditions/QuestProgress.h"

namespace Tolvar::SDK {

constinit StaticEvent<int, bool> QuestProgress::OnQuestBegin;
constinit StaticEvent<int> QuestProgress::OnQuestComplete;
constinit StaticEvent<QuestProgress::State(const Player&, int)> QuestProgress::OnStateRequested;

bool QuestProgress::IsPlayingOrComplete(const Player& player, int questId) {
    // The state is fetched once because each GetState call raises OnStateRequested.
    const State state = GetState(player, questId);
    return state == State::Playing || state == State::Complete;
}

}  // namespace Tolvar::SDK
