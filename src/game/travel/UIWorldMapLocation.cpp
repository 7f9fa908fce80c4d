/*
 * Keeps the state of one place on the world map: whether it is blocked, selected or the place
 * where the player stands. Init ties it to the map window and subscribes to the window's selection
 * signal, and from then on each signal recomputes SelectionMode. The click handler reads that
 * stored mode instead of checking the conditions again. Scene names, matched against the place and
 * its sub-locations, decide whether the player or a quest objective belongs here.
 */
#include "game/travel/UIWorldMapLocation.h"

#include <algorithm>

#include "characters/events/QuestObjectiveUtilities.h"
#include "core/localisation/Language.h"
#include "game/travel/UIWorldMap.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestLogic.h"
#include "progression/quests/QuestManager.h"

namespace Tolvar::SDK {

void UIWorldMapLocation::Describe(TypeBuilder<UIWorldMapLocation>& type) {
    using Self = UIWorldMapLocation;
    type.Name("Tolvar.SDK.GUI.Map.UIWorldMapLocation")
        .Base<Component>()
        .Field("location", &Self::location)
        .Field("locationLocale", &Self::locationLocale)
        .Field("subLocations", &Self::subLocations)
        .Field("requiredLevel", &Self::requiredLevel)
        .Property("LocationName", &Self::LocationName)
        .Property("LockText", &Self::LockText)
        .Property("SelectionMode", &Self::SelectionMode)
        .Property("IsVisible", &Self::IsVisible)
        .Operation("ChangeBlock", &Self::ChangeBlock);
}

bool UIWorldMapLocation::IsTargetLocation(const std::string& scene) const {
    return scene == location || std::ranges::count(subLocations, scene) > 0;
}

bool UIWorldMapLocation::IsCurrentLocation() const {
    const Ref<Scene> active = PlayerSceneManager::ActiveScene();
    return active && IsTargetLocation(active->Name());
}

std::vector<const QuestLogic*> UIWorldMapLocation::QuestTargets() const {
    std::vector<const QuestLogic*> logics;
    const Ref<QuestManager> quests = QuestManager::Current();
    if (!quests) return logics;
    for (const auto& current : QuestObjectiveUtilities::GetAllObjectives(*quests)) {
        const QuestLogic* const logic = current.objective.Owner.Get();
        const std::optional<std::string> scene = ExQuestLogicScenes::GetTargetScene(*logic);
        // An objective without a target scene is skipped. Nothing here removes duplicates.
        if (scene && IsTargetLocation(*scene)) logics.push_back(logic);
    }
    return logics;
}

void UIWorldMapLocation::Init(UIWorldMap& window) {
    owner = &window;
    LockText.SetValue(Language::Get("FailInsufficientLevel", {std::to_string(requiredLevel)}));
    // The signal reports later changes, so the first mode has to be set by hand.
    OnSelectionChanged(nullptr);
    window.OnSelectionChanged.Add<&UIWorldMapLocation::OnSelectionChanged>(this);
}

void UIWorldMapLocation::DeInit(UIWorldMap& window) {
    // Must get the same window as Init, or the subscription stays.
    window.OnSelectionChanged.Remove<&UIWorldMapLocation::OnSelectionChanged>(this);
}

void UIWorldMapLocation::ChangeBlock(bool isBlocked) {
    externalBlock = isBlocked;
    OnSelectionChanged(nullptr);
}

bool UIWorldMapLocation::IsBlocked() const {
    // With a required level of 5, level 4 blocks and level 5 doesn't. While there is no player,
    // the level isn't checked.
    return location.empty() || externalBlock || (Player::Current() && Player::Current()->Level() < requiredLevel);
}

void UIWorldMapLocation::OnSelectionChanged(const Ref<UIWorldMapLocation>& selected) {
    // A block outranks both the selection and the player's presence.
    if (IsBlocked()) {
        SelectionMode.SetValue(Mode::Blocked);
    } else if (IsCurrentLocation()) {
        // While nothing is selected, the player's own place counts as the selected one.
        SelectionMode.SetValue(!selected || selected == this ? Mode::CurrentSelected : Mode::CurrentNotSelected);
    } else {
        SelectionMode.SetValue(selected == this ? Mode::Selected : Mode::NotSelected);
    }
}

void UIWorldMapLocation::OnPointerClick(PointerEvent& event) {
    if (!owner || SelectionMode.Value() == Mode::Blocked) return;
    event.isUsed = true;
    owner->OnTapped(*this);
}

}  // namespace Tolvar::SDK
