/*
 * Makes the construction feature known to the engine in one call: it registers the progression
 * types, then the feature's own types, and then the hooks that start its handlers and reset its
 * sites.
 */
#include "construction/Types.h"

#include "construction/sites/CCConstructionSite.h"
#include "construction/sites/ConstructionObjectives.h"
#include "construction/sites/ConstructionQuests.h"
#include "construction/sites/ConstructionSite.h"
#include "construction/sites/ConstructionSiteShoppingController.h"
#include "construction/sites/ConstructionViews.h"
#include "construction/sites/ResourceItemPrefab.h"
#include "construction/sites/UIConstruction.h"
#include "engine/frame/Hooks.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterConstructionTypes() {
    // Progression comes first, because `TutorialConditionUpgradeLevel` below builds on its
    // `TutorialCondition`.
    RegisterProgressionTypes();
    Type::Register<CCConstructionSite>();
    Type::Register<ConditionConstructionComplete>();
    Type::Register<ConstructionSite>();
    Type::Register<ConstructionSiteBuildBubbleCreator>();
    Type::Register<ConstructionSiteIsReady>();
    Type::Register<ConstructionSiteStateController>();
    Type::Register<ConstructionView>();
    Type::Register<ConstructionViewController>();
    Type::Register<QuestConstructionComplete>();
    Type::Register<QuestLogicDoUpgrade>();
    Type::Register<ResourceItemPrefab>();
    Type::Register<TutorialConditionUpgradeLevel>();
    Type::Register<UIConstruction>();
    Type::Register<UIConstructionInfoPanel>();

    // Only the types are registered at once; these four calls are deferred until the first scene
    // is there.
    Hooks::AfterFirstScene(ConstructionBubblesHandler::Init);
    Hooks::AfterFirstScene(ConstructionEffectsHandler::Init);
    Hooks::AfterFirstScene(ConstructionSiteShoppingController::RunInit);
    Hooks::AfterFirstScene(UpgradeEvents::SubscribeEvents);
    // The sites are kept behind static functions, so no object's destruction clears them; this
    // hook does it.
    Hooks::Reset(ConstructionSites::Reset);
}

}  // namespace Tolvar::SDK
