#pragma once

#include <optional>

#include "try/autoplay/Gestures.h"
#include "try/autoplay/Supplies.h"
#include "try/Screenplay.h"

namespace Tolvar::SDK {
class Area;
class EntityDelivery;
class EntityNPC;
class QuestLogic;
class RoomData;
class Storage;
class TaskData;
}  // namespace Tolvar::SDK

namespace Try {

/// Plays the town as a diligent player would, without gems or videos: it follows lessons, works on the running quests,
/// fills orders and buys what a level opens. It reads the game's state directly, but acts only through Gestures.
///
/// Each turn looks at the game anew and does one thing, so nothing needs to be remembered over a restart.
class Autoplayer {
public:
    explicit Autoplayer(Gestures::Runner runner) : hands(std::move(runner)) {}

    /// Runs a line that begins with `play`; README.md lists the goals. Throws a Failure if the game stops advancing.
    void Play(const Line& line);
    /// Finishes lessons and closes windows until the settings can be opened. Throws a Failure if the input stays
    /// locked.
    void RegainControl();

    /// Returns the plot that keeps the entity out of reach, or null.
    static Ref<SDK::Area> ClosedPlotOf(const SDK::EntityBase& entity);

private:
    /// Something that can be done right now.
    struct Move {
        std::string what;
        std::function<void()> make;
    };

    /// Returns a test for the line's goal, and sets `wish` if the goal needs work of its own.
    std::function<bool()> ReadGoal(const Line& line);
    /// Does one thing, or lets time pass. Returns what it did.
    std::string TakeTurn();
    void Offer(std::string what, std::function<void()> make);

    // AutoplayerScreen.cpp. These act at once, and return false if there was nothing to do.
    bool FollowLesson();
    bool ClearScreen();
    bool TakeQuests();

    // AutoplayerQuests.cpp. These reserve what they need and offer a move once it is there.
    void PlanQuests();
    void Plan(SDK::QuestLogic& objective, double remaining);
    void PlanOrders(SDK::EntityDelivery& board, size_t most);
    /// Serves the people whose requests come from `generator`, or everybody if it is null.
    void PlanRequests(const Ref<SDK::TaskData>& generator);
    void PlanUpgrade(SDK::EntityBase& building);
    void PlanPlot(SDK::Area& plot);

    // AutoplayerFeatures.cpp. These serve the quests that introduce a feature.
    /// Offers to tap the entity and then run the lines.
    void OfferVisit(std::string what, SDK::EntityBase& entity, std::vector<std::string> lines);
    void PlanSpending(const SDK::ItemData& item);
    void PlanRenovation(const Ref<SDK::RoomData>& record);
    void PlanRoad(const SDK::EntityData& kind);
    void PlanFreight();
    void PlanTourists();

    // AutoplayerTown.cpp
    /// Works towards owning a finished and repaired entity of this kind.
    void PlanBuilding(const SDK::EntityData& kind);
    void PlanFinishing(SDK::EntityBase& entity);
    /// Opens the shop, and returns its card for this kind of entity.
    Ref<SceneObject> FindInShop(const SDK::EntityData& kind);
    void PlanPurchase(const SDK::EntityData& kind);
    void PlanPopulation();
    void PlanGrowth();
    void PlanClearing(SDK::EntityBase& garbage);
    void PlanCollecting();
    void PlanProduction(const Supplies::Shortage& shortage);
    void PlanExtension(SDK::Storage& storage);
    /// `extensions` holds only what has been reserved for extending the storages.
    void PlanSale(SDK::Storage& storage, const Supplies& extensions);
    void Open(const SDK::Storage& storage) const;
    /// Opens the panel of the first entity, and drags the card for `item` across all of them.
    void Work(const std::vector<Ref<SDK::EntityBase>>& entities, const Ref<SDK::ItemData>& item);

    Gestures hands;
    std::function<void()> wish;
    // These are valid during a turn.
    std::optional<Supplies> supplies;
    std::vector<Move> moves;
    std::vector<const SDK::EntityData*> planned;

    std::map<std::string, int> attempts;
};

}  // namespace Try
