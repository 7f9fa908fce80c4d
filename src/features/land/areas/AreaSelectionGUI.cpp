/*
 * Decides what a tap on a locked area leads to. While the component is enabled, OnSelected listens
 * to AreaManager::OnAreaSelected and tries its cases in a fixed order: a started timer, a level
 * that is too low, a refusal by the controller, a purchase, and last a hint to a neighbour that
 * can be opened. If several cases hold, the order settles which one the player sees.
 */
#include "land/areas/AreaSelectionGUI.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "core/runtime/AudioController.h"
#include "core/runtime/Delay.h"
#include "core/runtime/Messages.h"
#include "engine/types/TypeBuilder.h"
#include "entities/base/EntityData.h"
#include "entities/population/ComponentPopulations.h"
#include "entities/population/Population.h"
#include "entities/shop/ComponentShop.h"
#include "gui/windows/GUIController.h"
#include "land/areas/AreaManager.h"
#include "player/profile/Player.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

constexpr float AreaToastSeconds = 2.5f;

void ShowAreaTimer(Area& area) {
    GUIController::ShowProgress(&area, {.finishTime = area.UnlockFinishTime(),
                                        .seconds = area.UnlockTimeCashed,
                                        .name = Language::Get("area"),
                                        .speedUp = Bind<&Area::SpeedUp>(&area),
                                        .tapSpeedUp = Bind<&Area::SpeedUpTapTap>(&area)});
}

void OfferArea(Area& area) {
    // The button may be pressed long after the dialog was built, so the area is held by a Ref and
    // tested again before the purchase.
    const Action<> buy(&area, [offered = Ref(&area)] {
        if (offered) offered->TryUnlock();
    });
    GUIController::ShowDialog(
        Language::Get("expand_territory_name"),
        {GUIController::AddTextLabel(Language::Get("expand_territory_text")),
         GUIController::AddItemsListBuy({}, area.Price(), Area::paymentTag), GUIController::AddButtonConfirm(buy)});
}

// Takes the first openable neighbour in list order, not the nearest. If there is none, the player
// gets neither message nor highlight.
void PointAtOpenableNeighbour(const Area& area) {
    const auto next = std::ranges::find_if(area.Neighbours, [](const auto& other) { return other->EnabledForOpen(); });
    if (next == area.Neighbours.end()) return;
    Messages::Show(Language::Get("NeighboursFirst"), AreaToastSeconds);
    AreaManager::ShowHighlight(*next);
    if (GameCamera::Instance()) GameCamera::Instance()->Show((*next)->Position());
}

/// Returns a record that adds people, or room for them if no home fits into the town. It is the first such record that
/// the player can buy, or else the last one.
Ref<EntityData> FindBuildingForPopulation() {
    // True if no record both adds people and has room in the town. The search below then looks for
    // records that raise the population limit, otherwise for records that add people.
    const bool isFull = std::ranges::none_of(EntityDatabase::Instance()->Entries(), [](const Ref<EntityData>& record) {
        return ComponentPopulations::GetPopulationAddInfo(record->ID()) > 0 && Population::HasRoomFor(*record);
    });
    Ref<EntityData> candidate;
    for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
        const auto people = record->GetData<ComponentPopulationsData>();
        if (!people || (isFull ? people->AddPopulationLimit.empty() : people->AddPopulation == 0)) continue;
        // Set before the shop test, so that a search without a purchasable record ends with the
        // last match. With matches A, B and C of which only B can be bought, the loop stops at B;
        // if none can be bought, the result is C. Without a match it stays null.
        candidate = record;
        if (const auto shop = record->GetData<ComponentShopData>(); shop && shop->CanBuy()) break;
    }
    return candidate;
}

// The reason is shown in any case. The shop opens at a suitable building only if one was found and
// the active player is loaded.
void ExplainRefusal(Area& area, const std::string& reason) {
    const Ref<EntityData> building = FindBuildingForPopulation();
    if (building && Player::Active()->Loaded()) GUIController::ShowShop(building.Get());
    // An opening window dismisses the toast, so the toast comes later.
    Delay::CallIn(Action(&area, [reason] { Messages::Show(reason, AreaToastSeconds); }), 0.2);
}

}  // namespace

void AreaSelectionGUI::Describe(TypeBuilder<AreaSelectionGUI>& type) {
    type.Name("AreaSelectionGUI").Base<Component>();
}

void AreaSelectionGUI::OnEnable() { AreaManager::OnAreaSelected.Add<&AreaSelectionGUI::OnSelected>(); }

void AreaSelectionGUI::OnDisable() { AreaManager::OnAreaSelected.Remove<&AreaSelectionGUI::OnSelected>(); }

void AreaSelectionGUI::OnSelected(Area& area) {
    if (area.Unlocked()) return;
    // A set finish time means that opening has already begun, so this case comes before the level
    // and controller checks and a started area is not refused. TryUnlock goes first, and the timer
    // window appears only if it fails.
    if (area.UnlockFinishTime().IsSet()) {
        AreaManager::ShowHighlight(&area);
        if (!area.TryUnlock()) ShowAreaTimer(area);
        return;
    }
    // An equal level is enough: a player at level 5 gets past this test for an area of level 5.
    if (Player::Current()->Level() < area.Level) {
        Messages::Show(Language::Get("Level_needed", {std::to_string(area.Level)}), AreaToastSeconds);
    } else if (const std::optional<std::string> reason = AreaManager::Controller()->GetAreaUnlockable(area)) {
        return ExplainRefusal(area, *reason);
    } else if (area.EnabledForOpen()) {
        OfferArea(area);
    } else {
        // Returns early, because the code at the end would call for a highlight on the tapped area
        // right after the one on the neighbour.
        return PointAtOpenableNeighbour(area);
    }
    AudioController::Play(AudioController::SoundUITap);
    AreaManager::ShowHighlight(&area);
}

}  // namespace Tolvar::SDK
