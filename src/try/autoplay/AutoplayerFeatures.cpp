/*
 * Plans the work for quests that introduce a feature: the wheel, the mill, the rooms, roads, the
 * train and the airport. Each planner looks at the state of the town first and offers a move only
 * if it can be made now. What is still missing goes into `supplies`, where TakeTurn finds it when
 * it plans production. The gestures inside the moves run only after all planning, and only for the
 * one move that the turn chooses.
 */
#include <algorithm>
#include <ranges>

#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "interior/rooms/InteriorController.h"
#include "items/records/ItemDatabase.h"
#include "items/tasks/QuestInfo.h"
#include "town/roads/RoadPoint.h"
#include "town/transport/EntityAirport.h"
#include "town/transport/EntityTrain.h"
#include "town/visitors/EntityTourist.h"
#include "try/autoplay/Autoplayer.h"
#include "try/Stage.h"
#include "world/map/Map.h"

namespace Try {

using namespace SDK;

void Autoplayer::OfferVisit(std::string what, EntityBase& entity, std::vector<std::string> lines) {
    // The move keeps a reference to the entity, which must therefore live until the turn ends. The
    // lines are moved into it, as the caller's list is gone by then.
    Offer(std::move(what), [this, &entity, lines = std::move(lines)] {
        hands.Tap(entity);
        for (const std::string& line : lines) {
            hands.Do(line);
            hands.Do("wait 0.5");
        }
    });
}

void Autoplayer::PlanSpending(const ItemData& item) {
    const PlayerEntities& town = *PlayerEntities::Current();
    if (item.Name() == "chip") {
        OfferVisit("spin the wheel", *town.GetEntity("prize-wheel"),
                   {"tap wheel/roll", "until " + Gestures::Labelled("wheel_take") + " 15", "tap wheel/take"});
    } else if (item.Name() == "magic") {
        EntityBase& mill = *town.GetEntity("mill");
        // An idle mill has nothing to hurry, so flour is added to the supplies and no move is
        // offered in this turn.
        if (mill.GetData<ComponentJobQueueData>()->GetJobs().empty())
            return supplies->Add(ItemDatabase::Instance()->Get("flour"), 1);
        OfferVisit("hurry the mill", mill, std::vector<std::string>(5, "tap " + Gestures::Labelled("boost")));
    }
}

void Autoplayer::PlanRenovation(const Ref<RoomData>& record) {
    const InteriorController::RoomList& rooms = InteriorController::Current()->Rooms();
    const Shared<IRoom> room = InteriorController::Current()->GetRoomByRoomData(record);
    bool isHeld = true;
    // `&=` goes on after a price that can't be paid, so each step's needs are reserved and not
    // just those up to the first shortage.
    for (const RoomStage* step : room->GetNextSteps()) isHeld &= supplies->Reserve(step->price);
    if (!isHeld) return;
    // `[=]` copies the list of rooms, although `rooms` is a reference here.
    Offer(fmt::format("take step {} in the {}", room->GetFinishedCount() + 1, record->Name()), [=, this] {
        hands.Tap(*PlayerEntities::Current()->GetEntity("farmhouse"));
        // The view may open on any room, so it first goes as far left as it can. Of four rooms,
        // three taps reach the first from anywhere, and the room at index 2 then takes two taps to
        // the right. TryTap allows for the button being gone at the left end.
        for (size_t i = 1; i < rooms.size(); ++i) hands.TryTap("rooms/left");
        for (size_t i = 0; rooms[i] != room; ++i) hands.Tap("rooms/right");
        hands.Tap("rooms/enter");
        hands.Do("wait 2");
        // The prize is there only at times, so the move goes on without it.
        if (hands.TryTap("progress/prize")) hands.Do("wait 2");
        hands.Tap("steps/step");
        hands.Do("drag swipe/holder swipe/ring");
        hands.Do("wait 2");
        hands.TryTap(Gestures::Labelled("room_keep"));
    });
}

void Autoplayer::PlanRoad(const EntityData& kind) {
    static constexpr int Length = 5;
    static constexpr float South = -7.5f, West = -13.5f, East = 17.5f;  // in the first plot
    std::vector<float> rows;
    // Tries the 32 rows from 17.5 down to -13.5 and keeps those whose five cells, from -7.5 to
    // -3.5, are all free.
    for (float x = East; x >= West; --x) {
        const auto isFree = [x](int cell) {
            return RoadPoint::IsNodeAvailiable(*Map::Instance()->At({x, 0, South + static_cast<float>(cell)}));
        };
        if (std::ranges::all_of(std::views::iota(0, Length), isFree)) rows.push_back(x);
    }
    if (rows.empty()) return;
    // A building in front of a row can hide it, so each attempt takes another one.
    const float x = rows[static_cast<size_t>(attempts["lay a road"]) % rows.size()];
    Offer("lay a road", [this, &kind, x] {
        // The integer division gives 2, so the camera looks at -5.5, the middle one of the five
        // cells.
        hands.LookAt({x, 0, South + Length / 2});
        hands.Do("press " + Gestures::PointOf(*FindInShop(kind)));
        hands.Do(fmt::format("move @{},{}", x, South));
        hands.Do("wait 0.2");
        hands.Do("release");
        hands.Do("wait 0.5");
        // The drag from the shop has laid cell 0, so the taps begin with the next one.
        for (int cell = 1; cell < Length; ++cell) hands.Tap(fmt::format("@{},{}", x, South + static_cast<float>(cell)));
        hands.Tap("road-edit/build");
    });
}

void Autoplayer::PlanFreight() {
    const Ref<EntityTrain> train = PlayerEntities::Current()->FindAll<EntityTrain>().front();
    const auto offerTaps = [&](std::string what, std::vector<std::string> targets) {
        Offer(std::move(what), [=, this] {
            // FindAnything doesn't know numbers, so "train/crate#2" is cut to "train/crate" to aim
            // the camera. The taps keep the number.
            const std::string first = targets.front().substr(0, targets.front().find('#'));
            hands.LookAt(Type::Cast<SceneObject>(Stage::FindAnything(first).Get())->Position());
            for (const std::string& target : targets) hands.Tap(target);
        });
    };
    if (!train->IsBought) {
        if (supplies->Reserve(ItemLight::AsItems(train->Price))) offerTaps("buy the train", {"train/buy", "confirm"});
        return;
    }
    for (size_t slot = 0; slot < train->Requests.size(); ++slot) {
        const Shared<QuestInfo>& request = train->Requests[slot];
        if (!request || request->State() != QuestState::Active) continue;
        // The reservation comes first so that the goods are gathered even while the train is away.
        // In the other order, nothing would be reserved until it arrives.
        if (supplies->Reserve(request->TaskItems()) && train->IsAtStation()) {
            // Slots count from 0, but the numbers after the mark count from 1.
            offerTaps(fmt::format("fill the train's crate {}", slot + 1), {fmt::format("train/crate#{}", slot + 1)});
        }
    }
}

void Autoplayer::PlanTourists() {
    const Ref<EntityAirport> airport = PlayerEntities::Current()->FindAll<EntityAirport>().front();
    // There is nothing to do before the arrival, nor while tourists are already in the town.
    if (airport->SecondsTillArrival() > 0 || !PlayerEntities::Current()->FindAll<EntityTourist>().empty()) return;
    OfferVisit("welcome the tourists", *airport, {"wait 4"});
}

}  // namespace Try
