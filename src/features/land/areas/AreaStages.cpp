/*
 * Lets quests, achievements and tutorial steps wait for the opening of areas, open them or
 * highlight them. The quest objective stores only an area index and looks the area up at each use.
 * It learns of a purchase from Area::OnGlobalUnlocked, or from a check at its start if the area
 * was open before. The achievement and tutorial conditions also rely on area events, whereas the
 * tutorial actions do their work and complete within Begin.
 */
#include "land/areas/AreaStages.h"

#include <limits>

#include "core/config/IconManager.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "engine/types/TypeBuilder.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/ExShow.h"
#include "entities/map/MapObject.h"
#include "land/areas/AreaManager.h"
#include "player/profile/Player.h"
#include "progression/achievements/Achievement.h"
#include "progression/achievements/AchievementObserver.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

// The objective -------------------------------------------------------------------------------------------------------

void QuestLogicBuyArea::Describe(TypeBuilder<QuestLogicBuyArea>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Quests/BuyArea")
        .Constant("Description", "Купить определённую территорию")
        .Field("Kind", &QuestLogicBuyArea::kind)
        .Field("AreaIndex", &QuestLogicBuyArea::areaIndex)
        .Field("RewardPerCoin", &QuestLogicBuyArea::rewardPerCoin);
}

// Null if the index names no area of the scene, so callers must test it. ShouldAbandon treats that
// as a reason to drop the objective.
Ref<Area> QuestLogicBuyArea::Target() const { return AreaManager::GetArea(areaIndex); }

// Away from home the answer is false, whatever the state of the area with this index there.
bool QuestLogicBuyArea::IsBought() const { return Player::IsAtHome() && AreaManager::GetUnlocked(areaIndex); }

// Leaves a manual choice alone, and also the area of a loaded objective, so that a quest under way
// does not switch its target. If nothing qualifies, areaIndex ends as -1, which names no area.
void QuestLogicBuyArea::SelectArea() {
    if (kind != SelectionKind::Auto || IsLoaded) return;
    areaIndex = -1;
    if (!AreaManager::Instance()) return;
    double lowest = std::numeric_limits<double>::max();
    for (const Ref<Area>& area : AreaManager::Instance()->Areas()) {
        // The area's level must be strictly below the player's: at level 5, areas up to level 4
        // are candidates.
        if (area->Unlocked() || area->Level >= Player::Current()->Level()) continue;
        // With equal prices the first area wins, as only a lower price replaces it. Prices of 300,
        // 200 and 200 give the second area.
        if (const double price = area->BasicPrice(); price < lowest) {
            lowest = price;
            areaIndex = area->Index();
        }
    }
}

void QuestLogicBuyArea::InitObjectives(bool forced) {
    // Without force, a target that still exists is kept.
    if (forced || !Target()) SelectArea();
}

void QuestLogicBuyArea::OnQuestBegin() {
    // Picks again, because areas may have been opened or the player's level may have risen since
    // InitObjectives.
    SelectArea();
    // The event is raised for other areas too and also carries a state that is not unlocked, hence
    // the tests. The area is compared by index, as that is all the objective keeps.
    ListenUntilEnd(Area::OnGlobalUnlocked, [this](Area& area, bool isUnlocked) {
        if (isUnlocked && area.Index() == areaIndex && Player::IsAtHome()) ReportProgress(true);
    });
}

void QuestLogicBuyArea::OnObjectiveStart() {
    // An area that was opened before this point raises no further event for the listener, so it is
    // checked here.
    if (IsBought()) Complete();
}

std::optional<QuestLogic::Info> QuestLogicBuyArea::GetObjectivesInfo() {
    const std::string areaName = Target() ? ExLocalization::CapitalLocalize(Target()->Name()) : "???";
    return Info{.Owner = this,
                .Text = Language::Get("QuestBuyArea", {areaName}),
                .progress = IsBought() ? 1.0 : 0.0,
                .icon = IconManager::Get(Icons::area),
                .Hint = Language::Get("QuestBuyArea_hint")};
}

void QuestLogicBuyArea::Show() {
    if (!Target()) return;
    // If the controller finds an obstacle to the area, the player is led to it instead, and the
    // zoom below is skipped.
    if (const Ref<EntityBase> obstacle = AreaManager::Controller()->FindObstacle(*Target())) {
        return ExShow::ShowObject(OwnerActions(), *obstacle);
    }
    ExShow::ShowObject(OwnerActions(), Ref(&Target()->GetObject()));
    // Nearer, nothing but fog would be seen.
    if (GameCamera::Instance()) GameCamera::Instance()->Zoom(ZoomLevel::Far);
}

// Grows with the basic price, the same value by which SelectArea compares areas, so a dearer
// target gives a larger bonus.
ItemList QuestLogicBuyArea::GetBonusReward() {
    return Target() ? Scaled(rewardPerCoin, Target()->BasicPrice()) : ItemList();
}

Shared<JsonObject> QuestLogicBuyArea::Serialize() const {
    Shared<JsonObject> saved = QuestLogic::Serialize();
    // A manual index comes from the quest's own settings, so only an automatic choice has to be
    // saved.
    if (kind == SelectionKind::Auto) saved->Set("i", areaIndex);
    return saved;
}

void QuestLogicBuyArea::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    // A save without an index gives -1 and so no target. If there is no saved object at all,
    // areaIndex keeps its value.
    if (kind == SelectionKind::Auto && saved) areaIndex = saved->Get("i").To<int>(-1);
}

// Stages --------------------------------------------------------------------------------------------------------------

void AchievementConditionBuyArea::Describe(TypeBuilder<AchievementConditionBuyArea>& type) {
    type.Base<AchievementCondition>()
        .Constant("Name", "Achievements/BuyArea")
        .Constant("Description", "Расширить территорию для выполнения условия достижения.");
}

void AchievementConditionBuyArea::Begin() {
    const auto* const observer = dynamic_cast<const AchievementObserver*>(Root());
    if (const Ref<AreaManager>& manager = AreaManager::Instance(); observer != nullptr && manager) {
        // Areas that are open by default do not count as the player's. With 7 open areas, 2 of
        // them by default, and 3 steps done, 5 is more than 3 and the condition completes with the
        // missing 2. With 5 steps done it waits for the next event instead.
        const int open = static_cast<int>(manager->AreasUnlocked().size()) - manager->UnlockedByDefaultCount();
        if (open > observer->Owner()->Steps()) return CompleteWith(open - observer->Owner()->Steps());
    }
    Listen(Area::OnZoneUnlock, [this] { CompleteWith(1); });
}

void TutorialConditionAreaUnlocked::Describe(TypeBuilder<TutorialConditionAreaUnlocked>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/AreaUnlocked")
        .Field("AreaIndex", &TutorialConditionAreaUnlocked::areaIndex);
}

void TutorialConditionAreaUnlocked::Begin() {
    // Asks for the state of its own index and ignores which area raised the event, so the opening
    // of another area does not fulfil it.
    CompleteWhen(Area::OnGlobalUnlocked, [this] { return AreaManager::GetUnlocked(areaIndex); });
}

void TutorialActionOpenArea::Describe(TypeBuilder<TutorialActionOpenArea>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/OpenArea")
        .Field("areaIndex", &TutorialActionOpenArea::areaIndex);
}

void TutorialActionOpenArea::Begin() {
    // An index without an area is passed over, but the action still completes, so the tutorial
    // cannot get stuck here. A found area also implies that the manager exists.
    if (AreaManager::GetArea(areaIndex)) AreaManager::Instance()->Open(areaIndex);
    Complete();
}

void TutorialActionSetHighlight::Describe(TypeBuilder<TutorialActionSetHighlight>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/Highlight Set")
        .Field("IsHighlighted", &TutorialActionSetHighlight::isHighlighted);
}

void TutorialActionSetHighlight::Begin() {
    if (isHighlighted) {
        ShowHighlights();
    } else {
        if (SelectionHighlight::Instance()) SelectionHighlight::Instance()->Hide();
        AreaManager::ShowHighlight(nullptr);
    }
    Complete();
}

void TutorialActionSetHighlight::ShowHighlights() {
    // Of several entity targets only the last is highlighted, and only if it has an object on the
    // map.
    const std::vector<Ref<EntityBase>> entities = GetTargets();
    const auto data = entities.empty() ? nullptr : entities.back()->GetData<ComponentMapObjectData>();
    if (data && data->GetMapObject() && SelectionHighlight::Instance()) {
        SelectionHighlight::Instance()->ShowHighlight(*data->GetMapObject(), false);
    }
    for (const Ref<SceneObject>& target : UITargets()) {
        // Targets that are gone or have no area are skipped.
        if (const Ref<Area> area = target ? target->Find<Area>() : nullptr) AreaManager::ShowHighlight(area);
    }
}

}  // namespace Tolvar::SDK
