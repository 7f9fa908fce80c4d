/*
 * Acts on the town, the shop, the main interface and the statistics for a lesson. The actions do
 * their work in Begin and complete at once, even if there was no target or the called system did
 * nothing. Only TutorialActionMainUI registers an undo for the end of the root's run.
 * EventGotCondition works differently: it subscribes to entity events and sets its truth again on
 * each of them.
 */
#include "tutorial/stages/TownStages.h"

#include "core/facades/Statistics.h"
#include "entities/building/EntityBuildingController.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/rewards/FestivalFireworks.h"
#include "itemgui/shop/ShopWindow.h"
#include "presentation/effects/EffectsImplementation.h"
#include "progression/stages/StageRun.h"
#include "tutorial/stages/TargetObjects.h"

namespace Tolvar::SDK {

void TutorialActionEntityDailyToggle::Describe(TypeBuilder<TutorialActionEntityDailyToggle>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Behaviour/IEntityHidden_Toggle")
        .Field("IsHidden", &TutorialActionEntityDailyToggle::IsHidden);
}

void TutorialActionEntityDailyToggle::Begin() {
    // The forced state stays after the lesson, so a later stage with the opposite `IsHidden` has
    // to lift it.
    for (const Ref<IEntityHidden>& target : GetTargets<IEntityHidden>()) target->SetForcedHidden(IsHidden);
    Complete();
}

void TutorialActionOpenShop::Describe(TypeBuilder<TutorialActionOpenShop>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Windows/OpenShop")
        .Field("targetType", &TutorialActionOpenShop::targetType)
        .Field("targetIndex", &TutorialActionOpenShop::targetIndex);
}

void TutorialActionOpenShop::Begin() {
    // `targetIndex` is read as a category or as a record depending on `targetType`, and is ignored
    // for Normal.
    if (targetType == Type::Category) {
        ShopWindow::Show(targetIndex.Category());
    } else if (targetType == Type::Entity) {
        ShopWindow::Show(targetIndex.Record());
    } else {
        ShopWindow::Show();
    }
    Complete();
}

void TutorialActionMainUI::Describe(TypeBuilder<TutorialActionMainUI>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Windows/ShowHideMainUI")
        .Constant("Description", "Скрывает главный интерфейс.")
        .Field("show", &TutorialActionMainUI::show)
        .Field("parts", &TutorialActionMainUI::parts);
}

void TutorialActionMainUI::Begin() {
    // The root is the owner key, not this stage, so stages under the same root change and reset
    // one shared setting. RootComponent throws before anything is hidden if there is no root.
    const OwnerKey root = &RootComponent(*this);
    // The undo is registered before the change. It captures just the key and needs no field of
    // this stage.
    RootRun().AtEnd(this, [root] { GUIManager::UIReset(root); });
    if (show) {
        GUIManager::UIShowAll(root, parts);
    } else {
        GUIManager::UIHideAll(root, parts);
    }
    Complete();
}

void TutorialActionPlayFireworks::Describe(TypeBuilder<TutorialActionPlayFireworks>& type) {
    type.Base<TutorialAction>().Constant("Name", "Visual/Fireworks");
}

void TutorialActionPlayFireworks::Begin() {
    FestivalFireworks::Play();
    Complete();
}

void TutorialActionSendStatisticEvent::Describe(TypeBuilder<TutorialActionSendStatisticEvent>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Statistic/SendEvent")
        .Field("eventName", &TutorialActionSendStatisticEvent::eventName);
}

void TutorialActionSendStatisticEvent::Begin() {
    Statistics::SetEvent(StatEvent::EVENT, {eventName});
    Complete();
}

void EventGotCondition::Describe(TypeBuilder<EventGotCondition>& type) {
    type.Base<Condition>()
        .Field("data", &EventGotCondition::data)
        .Field("onlyCompleted", &EventGotCondition::onlyCompleted);
}

void EventGotCondition::OnInit() {
    // Both events are needed: a building can exist before it is complete, and with `onlyCompleted`
    // the second event is the one that makes the condition true.
    subscriptions.Add<&EventGotCondition::Evaluate>(EntityBase::OnEntityCreate, this);
    subscriptions.Add<&EventGotCondition::Evaluate>(EntityBuildingController::OnComplete, this);
    // Covers an entity that existed before the subscriptions, for which no event would come.
    Evaluate();
}

void EventGotCondition::Evaluate() {
    const Ref<PlayerEntities> entities = PlayerEntities::Current();
    // Without current player entities the result is null, so the condition is false. Ids have 16
    // bits, so `data` should lie between 0 and 65535; the cast would turn 65537 into 1.
    const Ref<EntityBase> entity = entities ? entities->GetEntityByID(EntityID(static_cast<uint16_t>(data))) : nullptr;
    SetTrue(entity && (!onlyCompleted || entity->IsComplete()));
}

}  // namespace Tolvar::SDK

namespace Game {

void TutorialActionPlayEffect::Describe(Engine::TypeBuilder<TutorialActionPlayEffect>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Visual/PlayEffect")
        .Field("EffectName", &TutorialActionPlayEffect::EffectName)
        .Field("OnAllTargets", &TutorialActionPlayEffect::OnAllTargets);
}

void TutorialActionPlayEffect::Begin() {
    // TargetObjects lists entity views before interface targets and leaves out missing ones. With
    // two shown entities and one button, the effect plays at the first entity alone, or at all
    // three if `OnAllTargets` is set.
    for (const auto& object : Tolvar::SDK::TargetObjects(*this)) {
        Tolvar::SDK::EffectsImplementation::SpawnEffect(object->Position(), EffectName);
        if (!OnAllTargets) break;
    }
    Complete();
}

}  // namespace Game
