/*
 * Swaps in a template for each crop and drives its animator. `SelectAnimator` finds the link for
 * the crop; if its template is already there, the base class continues at once, otherwise `Show`
 * loads and spawns it and then runs the callback. `activeLink` points into `prefabLinks`, so that
 * list must not change while a link is active.
 */
#include "entities/production/EntityFarmViewPrefab.h"

#include <algorithm>

#include "core/runtime/Delay.h"
#include "engine/animation/StateAnimator.h"
#include "engine/assets/Template.h"
#include "engine/log/Log.h"
#include "entities/production/EntityProduction.h"

namespace Tolvar::SDK {

void EntityFarmViewPrefab::Describe(TypeBuilder<EntityFarmViewPrefab>& type) {
    type.Name("EntityFarmViewPrefab")
        .Base<EntityFarmView>()
        .Field("prefabParent", &EntityFarmViewPrefab::prefabParent)
        .Field("prefabLinks", &EntityFarmViewPrefab::prefabLinks);
}

void EntityFarmViewPrefab::PrefabLink::Describe(TypeBuilder<PrefabLink>& type) {
    type.Field("prefab", &PrefabLink::prefab).Field("items", &PrefabLink::items);
}

void EntityFarmViewPrefab::OnDestroy() {
    // Stopped first, so that a load still under way can't spawn a template for a destroyed view.
    prefabLoader.Stop();
    EntityFarmView::OnDestroy();
}

void EntityFarmViewPrefab::SelectAnimator(const EntityProduction& production, Action<> onSelect) {
    const auto found = std::ranges::find_if(prefabLinks, [&](const PrefabLink& link) {
        return std::ranges::find(link.items, production.AsItem()) != link.items.end();
    });
    PrefabLink* const link = found != prefabLinks.end() ? &*found : nullptr;
    // If the same template is still loading, the routine is restarted with the new callback. A job
    // that finishes during the load thus ends in `ShowReady` and not in an outdated `Refresh`.
    if (link == activeLink && !prefabLoader.IsRunning()) {
        return EntityFarmView::SelectAnimator(production, std::move(onSelect));
    }
    prefabLoader.Stop();
    // Comes after the stop, because the routine holds a reference to this asset. The asset is kept
    // when the same link is loaded again.
    if (activeLink != nullptr && activeLink != link) activeLink->prefab.Release();
    activeLink = link;
    if (activePrefab) activePrefab->Destroy();
    if (link != nullptr) prefabLoader = Delay::Coroutine(Show(std::move(onSelect)));
}

Routine<> EntityFarmViewPrefab::Show(Action<> onSelect) {
    AssetReference<Template>& asset = activeLink->prefab;
    co_await asset.Load();
    const Ref<Template> prefab = asset.Get();
    if (!prefab) {
        Log::Error("Filed to load prefab at path: {}", asset.Key());
        co_return;
    }
    activePrefab = &prefab->Spawn({.parent = prefabParent ? prefabParent.Get() : &GetObject()});
    anim = activePrefab->FindBelow<StateAnimator>(Search::All);
    // `Refresh` may have recorded a stage during the load, which this new animator has never
    // received, so the stage is forgotten before the callback runs.
    ShowAnew(onSelect);
}

}  // namespace Tolvar::SDK
