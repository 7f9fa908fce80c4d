/*
 * Turns the objectives of the running quests into reserved goods and offered actions. PlanQuests
 * walks the quest groups and hands each objective either to PlanEvent or to Plan, which picks a
 * planner by the objective's type name. Where an action has a price, the planner reserves it in
 * the shared supplies first and makes the offer only if that succeeds, so the order of planning
 * decides who gets scarce goods. The taps themselves sit in the closures given to Offer.
 */
#include <algorithm>

#include "characters/avatar/EntityAvatar.h"
#include "characters/people/EntityNPC.h"
#include "engine/scene/Scene.h"
#include "engine/types/FieldTraits.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/upgrades/ComponentUpgrades.h"
#include "gathering/clickers/ClickerObject.h"
#include "gathering/collectables/EntityGarbage.h"
#include "interior/rooms/RoomDatabase.h"
#include "items/inventory/PlayerItems.h"
#include "items/tasks/QuestInfo.h"
#include "items/tasks/TaskData.h"
#include "land/areas/Area.h"
#include "land/areas/AreaManager.h"
#include "land/areas/AreaStages.h"
#include "orders/boards/EntityDelivery.h"
#include "player/scenes/PlayerSceneManager.h"
#include "progression/objectives/ItemObjectives.h"
#include "progression/quests/QuestActionsOrder.h"
#include "progression/quests/QuestList.h"
#include "progression/quests/QuestManager.h"
#include "try/autoplay/Autoplayer.h"
#include "world/map/Node.h"

namespace Try {

using namespace SDK;

namespace {

// Reads what the designer has written into a field of an objective.
template<class T>
const T& Setting(QuestLogic& objective, std::string_view name) {
    // The field is looked up by name at run time, so a renamed field or another type shows up here
    // as an exception. T has to be exactly the field's declared type, because the untyped cast
    // below relies on this check.
    const auto field = objective.GetType().FindField(name);
    if (!field || &field->Kind() != &FieldTraits<T>::Kind) {
        throw std::logic_error(fmt::format("{} has no such field: {}", objective.GetType().Name(), name));
    }
    return *static_cast<const T*>(field->In(static_cast<Tracked*>(&objective)));
}

// Counts only what is still missing, not the whole request. With 3 missing at a basic price of 10
// and 2 at 25, the result is 80. PlanOrders sorts by it.
double Worth(const QuestInfo& request) {
    double worth = 0;
    for (const Shared<Item>& item : request.TaskItems()) {
        worth += PlayerItems::Current()->NotEnought(*item) * item->Data()->BasicPrice;
    }
    return worth;
}

// A request without any items passes, since all_of holds for an empty list.
bool CanFill(const QuestInfo& request) {
    return std::ranges::all_of(request.TaskItems(), [](const auto& item) { return Supplies::CanProvide(*item); });
}

}  // namespace

void Autoplayer::PlanQuests() {
    // On a trip, the town's quests have to wait.
    const QuestManager::Groups localGroups = QuestManager::SceneQuestGroups();
    for (const Shared<QuestList>& group : QuestManager::Current()->AllQuests) {
        // In the main scene every group counts as here. Elsewhere, only the groups of that scene
        // do.
        const bool isHere = PlayerSceneManager::IsMainScene() || std::ranges::count(localGroups, group) > 0;
        for (const Ref<QuestActionsOrder>& quest : group->GetCurrents()) {
            if (!quest || !quest->Active()) continue;
            for (const QuestActions::Objective& objective : quest->Active()->GetObjectives()) {
                // This comes before the test of isHere, so an objective that is set in another
                // scene is planned from anywhere.
                if (ExQuestLogicScenes::GetTargetScene(*objective.Owner)) {
                    PlanEvent(*objective.Owner);
                } else if (isHere) {
                    // Finished objectives are passed on too, with nothing remaining, because Plan
                    // still reserves goods for some of them. With a maximum of 10 and a progress
                    // of 7, 3 remain.
                    Plan(*objective.Owner, objective.MaxProgress - objective.Progress());
                }
            }
        }
    }
}

// Objectives of other kinds are left to the script's own lines.
void Autoplayer::Plan(QuestLogic& objective, double remaining) {
    const std::string_view kind = objective.GetType().ShortName();
    const PlayerEntities& town = *PlayerEntities::Current();
    // Reserves the spare stock plus the count, so that goods already in store don't satisfy a
    // demand for new ones. With 5 spare and 3 to collect, 8 are reserved. A negative spare counts
    // as zero, and currencies are left out.
    const auto makeMore = [&](const Ref<ItemData>& item, double count) {
        if (!item->Settings().IsCurrency) supplies->Reserve(item, std::max(supplies->Spare(item->ID()), 0.0) + count);
    };
    if (kind == "QuestLogicCollect") {
        using enum QuestLogicCollect::Kind;
        const auto way = Setting<QuestLogicCollect::Kind>(objective, "QuestKind");
        const auto& item = Setting<ItemLight>(objective, "Item");
        // Goods to bring or store are reserved whatever remains, which is why this stands before
        // the return below.
        if (way == Bring || way == Store) supplies->Reserve(item.data, item.count);
        if (way == Spend && remaining > 0) PlanSpending(*item.data);
        if (way == Collect && remaining > 0) makeMore(item.data, remaining);
    }
    if (remaining <= 0) return;
    if (kind == "QuestLogicUseRecipe") {
        supplies->Add(Setting<Ref<ItemData>>(objective, "Item"), remaining);
    } else if (kind == "QuestLogicFillOrders") {
        const EntityData& record = *Setting<Ref<EntityData>>(objective, "Board");
        PlanBuilding(record);
        // The cast gives null if the board doesn't stand yet or is of another class. Then
        // PlanBuilding above is all that happens.
        auto* board = dynamic_cast<EntityDelivery*>(town.GetEntity(record).Get());
        // A board that needs all its tasks complete gets no limit below its number of requests, as
        // a part of them wouldn't do.
        if (board != nullptr && board->NeedAllTaskComplete()) PlanOrders(*board, board->Requests.size());
    } else if (kind == "QuestLogicRepairEntity" || kind == "QuestLogicRepairEntitySecond") {
        PlanBuilding(*Setting<Ref<EntityData>>(objective, "Target"));
    } else if (kind == "QuestConstructionComplete") {
        PlanBuilding(*Setting<Ref<EntityData>>(objective, "EntityType"));
    } else if (kind == "QuestLogicBuild") {
        if (const auto& record = Setting<Ref<EntityData>>(objective, "Data")) PlanPurchase(*record);
    } else if (kind == "QuestLogicIncreasePopulation") {
        PlanPopulation();
    } else if (kind == "QuestLogicBuyArea") {
        if (const Ref<Area> plot = dynamic_cast<QuestLogicBuyArea&>(objective).Target()) PlanPlot(*plot);
    } else if (kind == "QuestLogicDoUpgrade") {
        PlanUpgrade(*town.GetEntity("mill"));
    } else if (kind == "QuestFeedMobsQueue") {
        // Without a generator, PlanRequests takes the requests of everyone who waits.
        PlanRequests(nullptr);
    } else if (kind == "QuestLogicCompleteTasks") {
        const auto& generator = Setting<Ref<TaskData>>(objective, "Target");
        if (generator->Name() == "tourists") PlanTourists();
        // Only the crates of the train replace the requests. For tourists, PlanRequests runs in
        // addition to PlanTourists.
        generator->Name() == "train-crates" ? PlanFreight() : PlanRequests(generator);
    } else if (kind == "QuestLogicLayRoad") {
        PlanRoad(*Setting<Ref<EntityData>>(objective, "Road"));
    } else if (kind == "CityBillboardRenamed") {
        OfferVisit("name the town", *town.GetEntity("billboard"),
                   {"tap dialog/input", "type Riverside", "tap " + Gestures::Labelled("rename")});
    } else if (kind == "QuestLogicRoomProgress") {
        PlanRenovation(Setting<Ref<RoomData>>(objective, "room"));
    } else if (kind == "QuestLogicClearGarbage") {
        const auto garbage =
            town.FindFirst<EntityGarbage>([](const EntityGarbage& each) { return each.UseItem() && IsInReach(each); });
        if (garbage) PlanClearing(*garbage);
    } else if (kind == "QuestLogicUseClicker") {
        for (const Ref<ClickerObject>& clicker : Scenes::FindAll<ClickerObject>()) {
            if (!clicker->IsActiveAndEnabled()) continue;
            // The offer's text contains the position on the screen, so the same clicker at another
            // place makes a different offer.
            Offer(fmt::format("catch {} at {}", clicker->Name(), Gestures::PointOf(clicker->GetObject())), [=, this] {
                hands.LookAt(clicker->GetObject().Position());
                hands.Tap(clicker->Name() + "/picture/body");
            });
        }
    }
}

// Reserves goods for at most `most` orders that can be filled, beginning with those that lack the
// least by value. Orders that can't be filled don't count towards the limit.
void Autoplayer::PlanOrders(EntityDelivery& board, size_t most) {
    if (board.IsWaitTakeReward()) Offer("collect the pay at " + board.Name(), [&] { hands.Tap(board); });
    // A copy, because the slots below are positions in the board's own list, which sorting and
    // erasing must not disturb.
    std::vector<Shared<QuestInfo>> open = board.Requests;
    std::erase_if(open, [](const auto& request) { return !request || request->State() != QuestState::Active; });
    std::ranges::stable_sort(open, {}, [](const auto& request) { return Worth(*request); });
    const bool isHome = !board.IsWaitTakeReward() && !board.IsTimerInProgress();
    for (const Shared<QuestInfo>& request : open) {
        // Slots count from 1 and include requests that aren't active: the third entry of the board
        // is order#3 even if it is the first one handled here.
        const size_t slot =
            static_cast<size_t>(std::ranges::find(board.Requests, request) - board.Requests.begin()) + 1;
        // Takes the slot by value, since the closures that use it outlive this turn of the loop.
        // The button matters only at boards that take orders one by one; the others end with a tap
        // on "load".
        const auto press = [this, &board, slot](const char* button) {
            hands.Tap(board);
            if (board.NeedAllTaskComplete()) {
                // At the zoo an order has to be chosen first. The harbour has a button for each.
                hands.TryTap(fmt::format("zoo-orders/orders/order#{}", slot));
                return hands.Tap("load");
            }
            hands.Tap(fmt::format("orders/tiles/order#{}", slot));
            hands.Tap(button);
        };
        if (!CanFill(*request)) {
            // A board that needs all its orders gets no offer to decline one.
            if (isHome && !board.NeedAllTaskComplete()) Offer("decline an order", [=] { press("details/drop"); });
        } else if (most > 0) {
            // The limit goes down before the goods are reserved, so an order whose reservation
            // fails uses up a place as well.
            --most;
            // Reserved even while the board is on its timer or waits for its reward to be taken.
            // This keeps the goods from later planners until the order can be sent.
            const bool isHeld = supplies->Reserve(request->TaskItems());
            if (isHeld && isHome)
                Offer(fmt::format("fill order {} at {}", slot, board.Name()), [=] { press("details/send"); });
        }
    }
}

// Offers to serve each waiting person whose request can be filled and reserved; a null generator
// matches everybody.
void Autoplayer::PlanRequests(const Ref<TaskData>& generator) {
    for (const Ref<EntityNPC>& person : PlayerEntities::Current()->FindAll<EntityNPC>()) {
        if (generator && person->GetTaskGenerator() != generator) continue;
        // The order matters: the quest is read only once the person is known to be waiting for it.
        if (!person->ViewGameObject() || !person->IsWaitingForQuest() || !CanFill(*person->Quest())) continue;
        if (!supplies->Reserve(person->Quest()->TaskItems())) continue;
        Offer("serve " + person->Name(), [=, this] {
            hands.LookAt(person->Position());
            const SceneObject& view = *person->ViewGameObject();
            // The mark above the person is tried first, and the person's own view is the fallback.
            if (!hands.TryTap(view.Name() + "/drop")) hands.Tap(view);
            hands.Tap("request/give");
        });
    }
}

// Reserves what the next upgrade requires, then goes through the three buttons in their order on
// the screen, ending with the confirmation.
void Autoplayer::PlanUpgrade(EntityBase& building) {
    const auto upgrades = ComponentUpgradesData::Of(building);
    if (!supplies->Reserve(upgrades->GetRequiredItems(*upgrades->NextUpgrade()))) return;
    Offer("upgrade " + building.Name(), [&] {
        hands.Tap(building);
        for (const char* button : {"factory/upgrades/upgrade", "upgrades/upgrade", "dialog/buttons/confirm"})
            hands.Tap(button);
    });
}

// Does the next step towards an open plot, which may lie at a neighbouring plot or in a larger
// population instead.
void Autoplayer::PlanPlot(Area& plot) {
    if (plot.Unlocked() || plot.IsTimerRunning()) return;
    const auto tap = [this, &plot] {
        // The middle entry of the free nodes is tapped, such as index 2 of 5. The centre serves
        // only when no node is free.
        const std::vector<Node*> free = plot.FreeNodes();
        const Vec3 place = free.empty() ? plot.Center() : free[free.size() / 2]->WorldPosition();
        hands.LookAt(place);
        hands.Tap(fmt::format("@{},{}", place.x, place.z));
    };
    // The timer has run out here, as a running one has returned above. A tap is all that is left,
    // so nothing is reserved.
    if (plot.UnlockFinishTime().IsSet()) return Offer("open " + plot.Name(), tap);
    // A plot without an unlocked neighbour has to wait. The neighbour of the lowest level is
    // planned in its place, and goes through the same checks in turn.
    if (std::ranges::none_of(plot.Neighbours, &Area::Unlocked)) {
        return PlanPlot(
            **std::ranges::min_element(plot.Neighbours, {}, [](const Ref<Area>& each) { return each->Level; }));
    }
    if (!plot.EnabledForOpen()) return;
    if (EntityAvatarManager::Exists()) return PlanGlade(plot);  // On the island, the explorer buys it.
    if (AreaManager::Controller()->GetAreaUnlockable(plot)) return PlanPopulation();
    if (!supplies->Reserve(plot.Price())) return;
    // The tap on the ground asks for the purchase, and the dialog confirms it.
    Offer("buy " + plot.Name(), [this, tap] {
        tap();
        hands.Tap("dialog/buttons/confirm");
    });
}

}  // namespace Try
