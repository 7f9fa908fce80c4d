/*
 * Decides where the autoplayer goes and what the explorer does there. The planning methods pass
 * Offer a description and a function with the gestures, while the goods needed are set aside in
 * `supplies` straight away. Trips are linked through `errands`: PlanReturn writes down what a
 * place still needs, and ChooseTrip picks that place once this can be reserved in full. Within a
 * place, errands go through PlanErrand, which drops those that can't be paid for; events and
 * glades pass ClearWayTo first.
 */
#include <algorithm>

#include "characters/avatar/EntityAvatar.h"
#include "characters/events/QuestLogicEvent.h"
#include "entities/registry/PlayerEntities.h"
#include "exploring/guidance/PathIndicator.h"
#include "gathering/collectables/EntityCollectable.h"
#include "land/areas/Area.h"
#include "player/profile/Player.h"
#include "player/scenes/PlayerSceneManager.h"
#include "progression/quests/QuestActionsOrder.h"
#include "progression/quests/QuestList.h"
#include "progression/quests/QuestManager.h"
#include "try/autoplay/Autoplayer.h"

namespace Try {

using namespace SDK;

namespace {

bool IsComplete(const Ref<QuestData>& quest) { return QuestManager::Current()->IsComplete(quest); }

// Returns the quests that run only in `scene`, which are those of the category with its name.
std::vector<Ref<QuestData>> UnfinishedQuests(const std::string& scene) {
    std::vector<Ref<QuestData>> quests = QuestDatabase::Instance()->GetByCategory(Database::GetCategoryHash(scene));
    // The player's current level decides, so a quest for level 12 is left out at level 11 and
    // turns up after the next level.
    std::erase_if(quests, [](const Ref<QuestData>& quest) {
        return IsComplete(quest) || quest->Level > SDK::Player::Current()->Level();
    });
    return quests;
}

}  // namespace

std::string Autoplayer::Here() { return PlayerSceneManager::ActiveSceneData()->Name; }

bool Autoplayer::IsInReach(const EntityBase& entity) {
    return !ClosedPlotOf(entity) &&
           (!MapLocking::Instance() || MapLocking::Instance()->CheckFlags(entity.Position(), NodeFlags::Available));
}

// Trips ---------------------------------------------------------------------------------------------------------------

std::vector<std::string> Autoplayer::ScenesWithQuests() {
    // A quest without required quests passes, since all_of is true for an empty list.
    const auto canBegin = [](const Ref<QuestData>& quest) {
        return std::ranges::all_of(quest->RequiredQuests, IsComplete);
    };
    std::vector<std::string> found;
    for (const PlayerSceneManager::SceneLoadData& scene : PlayerSceneManager::Instance()->Scenes()) {
        if (scene.Name != Here() && std::ranges::any_of(UnfinishedQuests(scene.Name), canBegin))
            found.push_back(scene.Name);
    }
    return found;
}

void Autoplayer::PlanTrip(const std::string& scene) {
    Offer("travel to the " + scene, [this, scene] {
        hands.Tap("display/travel");
        hands.Tap("world-map/" + scene);
        hands.Do("wait 6");
    });
}

// A scene whose needs aren't held still keeps its reservation, so it competes for the stock with
// the scenes after it. A scene without an entry in `errands` gets an empty list, which counts as
// held, so a first visit needs no goods. An empty string means that no trip is possible now.
std::string Autoplayer::ChooseTrip() {
    for (const std::string& scene : ScenesWithQuests()) {
        if (supplies->Reserve(errands[scene])) return scene;
    }
    return "";
}

void Autoplayer::PlanReturn() {
    // The quests of this place can't begin while others take up all room.
    const QuestManager& quests = *QuestManager::Current();
    const auto countRunning = [](const QuestManager::Groups& groups) {
        int running = 0;
        for (const Shared<QuestList>& group : groups) {
            for (const Ref<QuestActionsOrder>& quest : group->GetCurrents()) running += quest ? 1 : 0;
        }
        return running;
    };
    // With room for 3 quests, 3 running elsewhere and none here, the place is crowded out; a
    // single one running here prevents that.
    const bool isCrowdedOut =
        countRunning(QuestManager::SceneQuestGroups()) == 0 && countRunning(quests.AllQuests) >= quests.MaxQuestsActive;
    if (!isCrowdedOut && supplies->AreHeld() && !UnfinishedQuests(Here()).empty()) return;
    constexpr double EnergyForATrip = 30;
    // Reserved makes new items, so the loop below changes the errand and not the reservation: 120
    // reserved energy becomes 30 in the errand.
    ItemList& needs = errands[Here()] = supplies->Reserved();
    for (const Shared<Item>& item : needs) {
        // The player comes back when the explorer has rested, not when she could do everything at once.
        if (item->Data()->Name() == "energy") item->SetCount(EnergyForATrip);
    }
    PlanTrip(PlayerSceneManager::Instance()->Main());
}

void Autoplayer::PlanEvent(QuestLogic& objective) {
    const Shared<Item> gift = ExQuestLogicItems::IsRequestingItem(objective);
    // When the gift isn't held, the objective has to wait, but the reservation stays and keeps the
    // stock from other uses.
    if (gift && !supplies->Reserve({gift})) return;
    const std::string scene = *ExQuestLogicScenes::GetTargetScene(objective);
    if (scene != Here()) return PlanTrip(scene);
    auto* const logic = dynamic_cast<QuestLogicEvent*>(&objective);
    const Ref<MapEvent> event = logic != nullptr ? logic->GetEvent() : nullptr;
    if (event && ClearWayTo(event->Position())) PlanErrand(event, &event->GetObject());
}

// The expedition ------------------------------------------------------------------------------------------------------

void Autoplayer::PlanErrand(const Ref<Tracked>& target, const Ref<SceneObject>& shown) {
    const Ref<InteractionHandle> handle = EntityAvatarManager::GetInteractionHandle(target);
    if (!shown || !handle || !handle->CanInteract(target)) return;
    const InteractionPayment payment = handle->GetPaymentData(target);
    if (payment.forAd) return;
    // This check comes last because Reserve sets the price aside even when it fails, and an errand
    // that is impossible anyway mustn't tie up goods.
    if (!supplies->Reserve(payment.price)) return;
    const Vec3 place = shown->Position();
    Offer(fmt::format("send the explorer to {} at {:.1f},{:.1f}", shown->Name(), place.x, place.z), [=, this] {
        constexpr int MostWaits = 40;
        hands.LookAt(place);
        hands.Tap(*shown);
        hands.TryTap("interact/canvas");
        // The limit of 40 waits of 0.5 keeps an explorer who stays busy from stalling the run.
        for (int i = 0; i < MostWaits && EntityAvatarManager::IsBusy(); ++i) hands.Do("wait 0.5");
    });
}

// Returns whether the place can be reached now. If not, it plans errands to the blockers instead,
// so the caller must drop its own errand for this time.
bool Autoplayer::ClearWayTo(Vec3 place) {
    if (!PathIndicator::Instance()) return true;
    const PathIndicator::Route route =
        PathIndicator::Instance()->BuildPathAStar(EntityAvatar::Instance()->Position(), place);
    if (!route.isPartial) return true;
    if (route.separatorNode == nullptr) return false;  // The paths are being rebuilt.
    for (const Ref<Tracked>& blocker : route.separatorNode->EnumerateObjects(NodeFlags::Available)) {
        if (const auto* entity = dynamic_cast<EntityBase*>(blocker.Get()))
            PlanErrand(blocker, entity->ViewGameObject());
    }
    return false;
}

void Autoplayer::PlanFinds() {
    for (const Ref<EntityCollectable>& find : PlayerEntities::Current()->FindAll<EntityCollectable>()) {
        if (!find->UseItem() && find->Lives() > 0 && IsInReach(*find)) PlanErrand(find, find->ViewGameObject());
    }
}

// Goes for the first collectable with lives left in an unlocked neighbour, and for the glade
// itself only when there is none. The return stands outside the check of the way, so a blocked
// piece leads to errands for its blockers and not to a try at the next piece.
void Autoplayer::PlanGlade(Area& glade) {
    for (const Ref<Area>& neighbour : glade.Neighbours) {
        if (!neighbour->Unlocked()) continue;
        for (const Ref<EntityBase>& entity : neighbour->GetOwnedEntities()) {
            const auto* const piece = dynamic_cast<const EntityCollectable*>(entity.Get());
            if (piece == nullptr || piece->Lives() == 0) continue;
            if (ClearWayTo(piece->Position())) PlanErrand(entity, piece->ViewGameObject());
            return;
        }
    }
    if (ClearWayTo(glade.Center())) PlanErrand(&glade, &glade.GetObject());
}

}  // namespace Try
