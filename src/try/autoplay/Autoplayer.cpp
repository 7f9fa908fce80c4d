/*
 * Plays towards the goal of a script line, one move at a time. Play turns the goal into a test and
 * calls TakeTurn until the test holds and the screen is calm. A turn first deals with lessons,
 * windows and quests on the screen; if there are none, the planners fill `supplies` and `moves`
 * anew from the game's state, and one of the moves is made through `hands`. `attempts` lasts
 * beyond the turn, so that a move that keeps failing gives way to others and finally ends the run.
 */
#include "try/autoplay/Autoplayer.h"

#include <algorithm>
#include <cstdlib>

#include "core/runtime/Clocks.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/windows/GUIManager.h"
#include "items/inventory/PlayerItems.h"
#include "items/records/ItemDatabase.h"
#include "orders/boards/EntityDelivery.h"
#include "player/profile/Player.h"
#include "player/scenes/PlayerSceneManager.h"
#include "progression/quests/QuestActionsOrder.h"
#include "progression/quests/QuestData.h"
#include "progression/quests/QuestList.h"
#include "progression/quests/QuestManager.h"
#include "world/camera/GameCamera.h"

namespace Try {

using namespace SDK;

namespace {

// Fails as soon as the line is read if a name is wrong, so the goals and planners get a record
// that exists.
template<class Database>
auto Named(const std::string& name) {
    const auto record = Database::Instance()->Get(name);
    if (!record) throw Failure("There is no record " + name);
    return record;
}

bool IsCalm() {
    return !GUIManager::AnyWindowsOpened() && GameCamera::GetRestrictions() == Restrictions::None &&
           !Gestures::CanTap("dialogue/box");
}

bool IsOutOfQuests() {
    const QuestManager& quests = *QuestManager::Current();
    return !quests.QuestPending() && Autoplayer::ScenesWithQuests().empty() &&
           std::ranges::all_of(quests.AllQuests, [](const Shared<QuestList>& group) {
               // A group may hold empty places among its current quests, so each entry is tested
               // and not just their number.
               return std::ranges::none_of(group->GetCurrents(),
                                           [](const auto& quest) { return static_cast<bool>(quest); });
           });
}

}  // namespace

std::function<bool()> Autoplayer::ReadGoal(const Line& line) {
    const std::string& goal = line.Word(1);
    if (goal == "along") return IsCalm;
    if (goal == "out") return IsOutOfQuests;
    // The goals above have no second word, so it is read only from here on.
    const std::string& subject = line.Word(2);
    if (goal == "to") return [level = line.Number(2)] { return SDK::Player::Current()->Level() >= level; };
    if (goal == "until" || goal == "through") {
        return [quest = Named<QuestDatabase>(subject), mustEnd = goal == "through"] {
            // `until` is reached once the quest has begun, `through` only once it is complete.
            return mustEnd ? QuestManager::Current()->IsComplete(quest)
                           : QuestManager::Current()->IsPlayingOrComplete(quest);
        };
    }
    if (goal == "for") {
        const ItemLight wanted{Named<ItemDatabase>(subject), line.Number(3)};
        // The test alone would wait for items that nobody gathers. The reservation is repeated in
        // each turn, because TakeTurn starts with empty supplies.
        planGoal = [this, wanted] { supplies->Reserve(wanted.data, wanted.count); };
        return [wanted] { return PlayerItems::Current()->CanRemoveItem(*wanted.AsItem()); };
    }
    throw Failure("There is no such goal: see src/try/README.md");
}

void Autoplayer::Play(const Line& line) {
    constexpr int MostTurns = 12'000;
    if (line.Word(1) == "rewards") return TakeRewards();
    const bool isTraced = std::getenv("TRY_TRACE") != nullptr;
    const std::function<bool()> isReached = ReadGoal(line);
    int level = SDK::Player::Current()->Level();
    const auto isDone = [&] {
        if (!IsCalm() || !isReached()) return false;
        hands.Do("wait 3");  // A level's window opens only after a moment, and would cover the script's next target.
        // If a window has opened during the wait, the goal doesn't count yet, and the next turn
        // can close the window.
        return IsCalm();
    };
    for (int turn = 0; !isDone(); ++turn) {
        const std::string done = TakeTurn();
        if (isTraced) fmt::print("{} {}\n", Clocks::time % 100'000, done);
        if (turn == MostTurns) throw Failure("The goal isn't reached. The last move was: " + done);
        // `exchange` stores the new level and returns the old one, so a rise from 7 to 8 is noted
        // once, as "Level 8".
        if (std::exchange(level, SDK::Player::Current()->Level()) != SDK::Player::Current()->Level()) {
            hands.Do(fmt::format("note Level {}", level));
        }
    }
}

void Autoplayer::TakeRewards() {
    constexpr int MostTurns = 50;
    for (int turn = 0; turn < MostTurns; ++turn) {
        FreeHands();
        if (TakeQuests()) continue;
        hands.Do("wait 2");  // for a window, a lesson or a button that is on its way
        // A quest may have arrived during the wait. If one is taken here, the loop goes on, since
        // its window or reward may follow.
        if (IsCalm() && !TakeQuests()) return;
    }
    throw Failure("There is always another reward");
}

void Autoplayer::Offer(std::string what, std::function<void()> make) {
    moves.push_back({std::move(what), std::move(make)});
}

std::string Autoplayer::TakeTurn() {
    constexpr int Patience = 4, MostAttempts = 60;
    constexpr size_t OrdersAtOnce = 4;
    // These four act at once and end the turn, because the moves planned below need a free screen.
    if (FollowLesson()) return "follow a lesson";
    if (ClearScreen()) return "close a window";
    if (TakeQuests()) return "take a quest or its reward";
    if (AskTheWay()) return "ask to be shown the way";

    const bool isAtHome = PlayerSceneManager::IsMainScene();
    supplies.emplace();
    moves.clear();
    planned.clear();
    for (const Shared<Storage>& storage : PlayerItems::Current()->Storages()) PlanExtension(*storage);
    // This copy is taken before anything else is reserved, so PlanSale can tell the needs of the
    // extensions from the rest.
    const Supplies extensions = *supplies;
    if (!isAtHome) supplies.emplace();  // A trip must not wait for what the town needs.
    if (planGoal) planGoal();
    PlanQuests();
    const std::string destination = isAtHome ? ChooseTrip() : "";
    if (const auto board = PlayerEntities::Current()->GetEntity("order-board")) {
        PlanOrders(dynamic_cast<EntityDelivery&>(*board), OrdersAtOnce);
    }
    isAtHome ? PlanGrowth() : PlanFinds();
    const size_t plans = moves.size();
    for (const Shared<Storage>& storage : PlayerItems::Current()->Storages()) PlanSale(*storage, extensions);
    PlanCollecting();
    // Of equally tried moves, the first one wins below, so the order is a priority. Five plans
    // followed by two sales become the two sales and then the five plans; production is added
    // after them and comes last.
    std::ranges::rotate(moves,
                        moves.begin() + static_cast<std::ptrdiff_t>(plans));  // Selling and collecting come first.
    // Planning production may reveal further shortages. The index and the copy stay valid if the
    // list grows, and the loop reaches the new entries too.
    for (size_t i = 0; i < supplies->Shortages().size(); ++i)
        PlanProduction(Supplies::Shortage(supplies->Shortages()[i]));
    if (!destination.empty()) PlanTrip(destination);
    if (!isAtHome && moves.empty()) PlanReturn();
    if (moves.empty()) {
        hands.Do("clock +5");
        hands.Do("wait 0.5");
        return "wait";
    }

    // A move that is still on offer after it was made has failed, perhaps because a citizen stood in the way. After a
    // few attempts, it lets the others go first.
    std::erase_if(attempts,
                  [this](const auto& entry) { return std::ranges::count(moves, entry.first, &Move::what) == 0; });
    // The division puts attempts into groups of four: 0 to 3 give 0, and 4 to 7 give 1. A move
    // tried four times thus waits until each other move on offer has had four attempts as well.
    const Move& move =
        *std::ranges::min_element(moves, {}, [this](const Move& each) { return attempts[each.what] / Patience; });
    if (++attempts[move.what] > MostAttempts) throw Failure("It is impossible to " + move.what);
    hands.Do("clock +1");  // the time in which a player makes up their mind
    try {
        move.make();
    } catch (const Failure& failure) {
        // The move may have stopped in the middle of a drag, and the next one must not begin with
        // the finger still down. The attempt has already been counted, so the Failure needn't end
        // the run.
        hands.Do("release");
        return move.what + ", in vain: " + failure.what();
    }
    return move.what;
}

}  // namespace Try
