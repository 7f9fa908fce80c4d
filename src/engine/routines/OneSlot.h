#pragma once

#include <deque>

#include "engine/routines/Routine.h"

namespace Engine {

/// A mutex for routines, granted in order of arrival:
///
///     const OneSlot::Hold hold = co_await slot.Enter();
///
/// The slot is released when the hold is destroyed, however the routine ends.
class OneSlot {
    struct Queue : Counted {
        std::deque<const Pending*> turns;
    };
    struct Turn final : Pending {
        explicit Turn(Shared<Queue> ownQueue) : queue(std::move(ownQueue)) { queue->turns.push_back(this); }
        ~Turn() override { Leave(); }
        void Leave() { std::erase(queue->turns, this); }
        bool IsOver() const override { return queue->turns.empty() || queue->turns.front() == this; }

        Shared<Queue> queue;
    };

public:
    class Hold {
    public:
        Hold() = default;
        Hold(Hold&&) noexcept = default;
        Hold& operator=(Hold&& other) noexcept {
            std::swap(turn, other.turn);
            return *this;
        }
        ~Hold() {
            if (turn) turn->Leave();
        }

    private:
        friend class OneSlot;

        explicit Hold(Shared<Turn> newTurn) : turn(std::move(newTurn)) {}
        Shared<Turn> turn;
    };

    Routine<Hold> Enter() { return Wait(queue); }
    bool IsFree() const { return queue->turns.empty(); }

private:
    static Routine<Hold> Wait(Shared<Queue> queue) {
        Hold hold(MakeShared<Turn>(std::move(queue)));
        while (!hold.turn->IsOver()) co_await Shared<Pending>(hold.turn);
        co_return std::move(hold);
    }

    Shared<Queue> queue = MakeShared<Queue>();
};

}  // namespace Engine
