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

/// Plays as a diligent player would, without gems or videos: it follows lessons, works on the running quests, fills
/// orders, buys what a level opens, and visits the island and the zoo. It reads the game's state directly, but acts
/// only through Gestures.
///
/// Each turn examines the game's state and does one thing, so no plan has to survive a restart.
class Autoplayer {
public:
    explicit Autoplayer(Gestures::Runner runner) : hands(std::move(runner)) {}

    /// Runs a line that begins with `play`; README.md lists the goals. Throws a Failure if the game stops advancing.
    void Play(const Line& line);
    /// Follows lessons and dialogues, and closes windows, until the player can use the map and its buttons.
    void FreeHands();
    /// Finishes lessons and closes windows until the player can open and close others, move the view, and save. Throws
    /// a Failure if anything of that stays impossible.
    void RegainControl();

    /// Returns whether neither a closed plot nor fog keeps the player from the entity.
    static bool IsInReach(const SDK::EntityBase& entity);
    /// Returns the other scenes that have quests of their own which the player could work on.
    static std::vector<std::string> ScenesWithQuests();

private:
    /// Something that can be done right now.
    struct Move {
        std::string what;
        std::function<void()> make;
    };

    /// Takes the rewards of quests, and the quests on offer, until nothing is left.
    void TakeRewards();
    /// Returns a test for the line's goal, and sets `planGoal` if the goal needs work of its own.
    std::function<bool()> ReadGoal(const Line& line);
    /// Does one thing, or lets time pass. Returns what it did.
    std::string TakeTurn();
    void Offer(std::string what, std::function<void()> make);

    // AutoplayerScreen.cpp. These act at once, and return false if there was nothing to do.
    bool FollowLesson();
    bool ClearScreen();
    bool TakeQuests();
    /// Returns what the player can't do, or an empty text.
    std::string FindLock();

    // AutoplayerGuidance.cpp
    /// Presses "Show me" for an objective, once in each scene, and there once more while something is being built.
    /// Returns false if there is nothing left to ask. Throws a Failure if the player sees nothing useful to tap.
    bool AskTheWay();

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

    // AutoplayerTravel.cpp. The quests of the island and the zoo are played when the town can spare the time.
    /// Returns the name of the current scene.
    static std::string Here();
    void PlanTrip(const std::string& scene);
    /// Returns the scene to travel to when the town leaves time for it, or an empty string.
    std::string ChooseTrip();
    /// Goes home if the quests here are done, or need something that the player doesn't have.
    void PlanReturn();
    /// Works on an objective that leads to another scene or to a map event.
    void PlanEvent(SDK::QuestLogic& objective);
    /// Sends the explorer to a target that she can work on, once the player has the energy for it. `shown` is the
    /// object to tap.
    void PlanErrand(const Ref<Tracked>& target, const Ref<SceneObject>& shown);
    /// Offers to clear the next obstacle on the explorer's way. Returns true if there is none.
    bool ClearWayTo(Vec3 place);
    /// Works towards buying the island's plot, which is on sale once an open neighbour is clear.
    void PlanGlade(SDK::Area& glade);
    /// Collects what costs nothing.
    void PlanFinds();

    // AutoplayerTown.cpp
    /// Returns the plot that keeps the entity out of reach, or null.
    static Ref<SDK::Area> ClosedPlotOf(const SDK::EntityBase& entity);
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
    std::function<void()> planGoal;
    // These are valid during a turn.
    std::optional<Supplies> supplies;
    std::vector<Move> moves;
    std::vector<const SDK::EntityData*> planned;

    std::map<std::string, int> attempts;
    std::map<std::string, int> triesToAsk;         // how often "Show me" has been pressed at each moment
    std::map<std::string, SDK::ItemList> errands;  // what the next trip to each scene needs
};

}  // namespace Try
