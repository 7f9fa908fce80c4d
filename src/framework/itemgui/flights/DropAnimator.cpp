/*
 * Turns inventory changes into animations and keeps the counters in step. `HandleItems` receives a
 * change, settles how it is displayed and asks `PlayParticleEffect` for an animation. That takes a
 * matching rule, finds the counter with `GetIndicator`, obtains an object from the rule's prefab
 * and plays it. The animation is handed that counter to advance, while `HandleItems` updates the
 * item's other linked counters at once. The static functions that play work through `instance`, so
 * `OnCreate` must have run before them.
 */
#include "itemgui/flights/DropAnimator.h"

#include <algorithm>
#include <memory>

#include "engine/drawing/Camera.h"
#include "engine/pools/Pool.h"
#include "gui/indicators/ResourceIndicator.h"
#include "gui/lists/GUIList.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/flights/DropAnimation.h"
#include "itemgui/flights/ItemDropInterface.h"
#include "itemgui/flights/StorageIndicator.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

constinit StaticEvent<int, Ref<ResourceIndicator>&> DropAnimator::OverrideIndicator;

void DropAnimator::Describe(TypeBuilder<DropAnimator>& type) {
    type.Name("DropAnimator")
        .Base<Component>()
        .Field("Links", &DropAnimator::links)
        .Field("StorageIndicatorList", &DropAnimator::storageIndicatorList)
        .Field("DefaultIndicator", &DropAnimator::defaultIndicator)
        .Field("poolName", &DropAnimator::poolName)
        .Field("rules", &DropAnimator::rules);
}

void DropAnimator::IndicatorLink::Describe(TypeBuilder<IndicatorLink>& type) {
    type.Field("Item", &IndicatorLink::Item).Field("Indicator", &IndicatorLink::Indicator);
}

void DropAnimator::OnCreate() {
    instance = this;
    Player::OnLoadFinished.Add<&DropAnimator::RefreshIndicators>(this);
    PlayerItems::ItemUpdatedEventEndGlobal.Add<&DropAnimator::HandleItems>(this);
}

void DropAnimator::OnStart() {
    if (!storageIndicatorList) return;
    storageIndicatorList->Clear();
    // The order here matters: `GetIndicator` pairs `storageIndicators` with `Storages()` by index.
    for (const Shared<Storage>& storage : PlayerItems::Current()->Storages()) {
        const auto indicator = storageIndicatorList->GetItem<StorageIndicator>(std::ssize(storageIndicators));
        indicator->Init(storage->StorageName());
        storageIndicators.push_back(indicator);
    }
}

// Rules ---------------------------------------------------------------------------------------------------------------

void DropAnimator::Settings::Describe(TypeBuilder<Settings>& type) {
    type.Field("Name", &Settings::Name)
        .Field("Prefab", &Settings::Prefab)
        .Field("Pooling", &Settings::Pooling)
        .Field("From", &Settings::From)
        .Field("To", &Settings::To)
        .Field("Mode", &Settings::Mode)
        .Field("Types", &Settings::Types)
        .Field("Items", &Settings::Items)
        .Field("CountRange", &Settings::CountRange);
}

// A count of 0 is treated as an addition. The range applies to the absolute amount: with a
// `CountRange` of {5, 20}, -12 passes if `Mode` admits removals. If both bounds are below 1, as by
// default, any amount passes; {0, 5} is enforced because one bound reaches 1.
bool DropAnimator::Settings::IsCountValid(double count) const {
    const ModifyMode change = count >= 0 ? ModifyMode::Add : ModifyMode::Remove;
    if (Mode != ModifyMode::Both && Mode != change) return false;
    const double size = std::abs(count);
    return (CountRange.Left < 1 && CountRange.Right < 1) || (CountRange.Left <= size && size <= CountRange.Right);
}

bool DropAnimator::Settings::IsTypeValid(DisplayType type) const {
    return Types.empty() || std::ranges::find(Types, type) != Types.end();
}

bool DropAnimator::Settings::IsItemValid(int itemId) const {
    return Items.empty() || std::ranges::find(Items, Item::Get(itemId)) != Items.end();
}

// A general rule placed before a specific one hides it. Null means that nothing is played.
DropAnimator::Rule DropAnimator::GetRule(int itemId, double count, DisplayType type) const {
    const auto found = std::ranges::find_if(rules, [&](const Rule& rule) {
        return rule->IsCountValid(count) && rule->IsTypeValid(type) && rule->IsItemValid(itemId);
    });
    return found != rules.end() ? *found : nullptr;
}

// Counters ------------------------------------------------------------------------------------------------------------

Ref<ResourceIndicator> DropAnimator::GetIndicator(int itemId) const {
    const Ref<ItemData>& item = Item::Get(itemId);
    Ref<ResourceIndicator> chosen;
    for (const IndicatorLink& link : links) {
        if (link.Item != item || !link.Indicator) continue;
        // Keeps the first counter as a fallback in case none is active. With links to A
        // (inactive), B (active) and C (active), `chosen` becomes A, then B, and the search ends.
        if (!chosen) chosen = link.Indicator;
        if (!link.Indicator->IsActiveAndEnabled()) continue;
        chosen = link.Indicator;
        break;
    }
    if (!chosen && item) {
        const auto& storages = PlayerItems::Current()->Storages();
        for (size_t i = 0; !chosen && i < storageIndicators.size(); ++i) {
            if (storages[i]->FilteredItems().contains(itemId)) chosen = storageIndicators[i];
        }
    }
    if (!chosen) chosen = defaultIndicator;
    // Listeners come last, so they can replace even the default or supply a counter where there
    // was none. Their answers have to be consistent, because `HandleItems` calls this again after
    // playing to learn which counter the animation was given.
    OverrideIndicator.Raise(itemId, chosen);
    return chosen;
}

void DropAnimator::RefreshIndicators(Player& player) {
    if (!player.IsCurrent()) return;
    for (const IndicatorLink& link : links) {
        link.Indicator->Init(PlayerItems::Current()->ItemCount(link.Item->ID()));
    }
    if (defaultIndicator) defaultIndicator->Init(0);
}

// Changes of the inventory --------------------------------------------------------------------------------------------

void DropAnimator::HandleItems(const ItemChange& change) {
    constexpr double Smallest = 0.01;
    // The binding is a copy, so changing `type` below doesn't alter the event for other listeners.
    auto [player, itemId, count, object, type, isFirst] = change;
    const Ref<ItemData>& item = Item::Get(itemId);
    // A change that ends here also leaves the linked counters as they are.
    if (!player.IsCurrent() || !item || type == DisplayType::Hidden || std::abs(count) <= Smallest) return;

    type = TypeToShow(*item, count, type, isFirst);
    if (count > 0 && type == DisplayType::Popup) {
        if (const auto popup = GUIManager::GetWindow<ItemDropInterface>()) popup->Show(item);
    }
    const bool canBeSeen = type != DisplayType::DoNotShow && Camera::Main();  // No camera between scenes.
    const bool isShown = canBeSeen && PlayParticleEffect(itemId, count, object, type);
    // Counters that no animation targets show the new count immediately.
    const Ref<ResourceIndicator> reached = isShown ? GetIndicator(itemId) : nullptr;
    const double now = PlayerItems::Current()->ItemCount(itemId);
    for (const IndicatorLink& link : links) {
        // The counter in `reached` is left to the animation; setting it here would show the final
        // count before anything arrives.
        if (link.Item != item || link.Indicator == reached) continue;
        link.Indicator->SetTargetValue(now, 0);
        link.Indicator->SetValue(now);
    }
}

// Losses keep their type. For gains, `Normal` is replaced by the category's `DropEffect`, and if
// the result is still `Normal`, a unique item is shown only the first time. While clicks are
// restricted, a non-unique item whose `DropEffect` is `Popup` goes from `Normal` to `Popup` and
// back to `Normal`, so no popup opens.
DisplayType DropAnimator::TypeToShow(const ItemData& item, double count, DisplayType type, bool isFirst) const {
    if (count < 0) return type;
    const ItemCategorySettings& folder = item.Settings();
    if (type == DisplayType::Normal) type = folder.DropEffect;
    if (type == DisplayType::Normal && folder.IsUnique && !isFirst) return DisplayType::DoNotShow;
    if (type == DisplayType::Popup && !folder.IsUnique && GameCamera::IsRestricted(Restrictions::Clicks)) {
        return DisplayType::Normal;
    }
    return type;
}

// Playing -------------------------------------------------------------------------------------------------------------

Ref<IDropAnimation> DropAnimator::PlayParticleEffect(int itemId, double count, const Ref<SceneObject>& object,
                                                     DisplayType type, bool allowIndicator) {
    const Rule rule = instance->GetRule(itemId, count, type);
    if (!rule) return nullptr;
    const Ref<ResourceIndicator> indicator = allowIndicator ? instance->GetIndicator(itemId) : nullptr;
    // `Cursor` gives null, as does `Indicator` when there is no counter.
    const auto place = [&](SpawnPosition position) -> Ref<SceneObject> {
        if (position == SpawnPosition::Target) return object;
        if (position == SpawnPosition::Indicator && indicator) return &indicator->target();
        return nullptr;
    };
    return PlayParticleEffect(rule, itemId, count, type, place(rule->From), place(rule->To), indicator);
}

// The given objects take precedence over the rule's `From` and `To`; the rule still supplies the
// prefab and the pooling.
Ref<IDropAnimation> DropAnimator::PlayParticleEffect(int itemId, double count, const Ref<SceneObject>& from,
                                                     const Ref<SceneObject>& to, DisplayType type,
                                                     bool allowIndicator) {
    const Rule rule = instance->GetRule(itemId, count, type);
    if (!rule) return nullptr;
    return PlayParticleEffect(rule, itemId, count, type, from, to,
                              allowIndicator ? instance->GetIndicator(itemId) : nullptr);
}

Ref<IDropAnimation> DropAnimator::PlayParticleEffect(const Rule& rule, int itemId, double count, DisplayType type,
                                                     const Ref<SceneObject>& from, const Ref<SceneObject>& to,
                                                     const Ref<ResourceIndicator>& indicator) {
    Ref<SceneObject> object = rule->Prefab;
    if (!object) return nullptr;
    // Goes unused with `DoNotInstantiate`, which leaves the scene object where it stands.
    const Place place{.position = GUIManager::PositionConvert(from, GUIManager::GetSpace(object))};
    if (rule->Pooling == PoolingMode::Pooled) {
        Pool& pool = Pool::FindOrMake(instance->poolName);
        object = &pool.TakeCopyOf(*object, place);
    } else if (rule->Pooling == PoolingMode::NotPooled) {
        object = &object->Copy();
        place.Put(*object);
        object->SetActive(true);
    }
    const Ref<IDropAnimation> animation = object->Find<IDropAnimation>();
    // Has to precede `Play`, since despawning reads the rule to learn what to do with the object.
    animation->SetSettings(rule);
    animation->Play(Item::Get(itemId), count, type, from, to, indicator);
    return animation;
}

Ref<IDropAnimation> DropAnimator::PlayParticleEffect(int itemId, double count, const Ref<SceneObject>& from,
                                                     const Ref<SceneObject>& to, const Action<>& onHit,
                                                     const Action<>& onFinalHit, bool useAlternativeParticles) {
    const Ref<ResourceIndicator> indicator = instance->GetIndicator(itemId);
    const Ref<IDropAnimation> animation = PlayParticleEffect(
        itemId, count, from, to, useAlternativeParticles ? DisplayType::Fountain : DisplayType::Normal, true);
    // Arrivals are learned through the counter's events, so without a counter they can't be
    // followed, even if an animation is playing.
    if (!indicator || !animation) {
        if (onFinalHit) onFinalHit();
        return animation;
    }
    // Several flights can share a counter, so the animation's component identifies this one.
    // `AttractedParticles` passes itself as the key, and the cast is needed because
    // `IDropAnimation` isn't a `Component`.
    const OwnerKey flight = dynamic_cast<const Component*>(animation.Get());
    // Shared so that the finish handler can end both subscriptions, including its own, whose token
    // is stored only after the lambda has been created.
    const auto handlers = std::make_shared<std::vector<Token>>();
    handlers->push_back(indicator->OnAnimationStep.Add(indicator.Get(), [flight, onHit](const OwnerKey& key) {
        if (key == flight && onHit) onHit();
    }));
    handlers->push_back(indicator->OnAnimationFinish.Add(indicator.Get(), [=](const OwnerKey& key) {
        if (key != flight) return;
        for (Token& handler : *handlers) handler.End();
        if (onFinalHit) onFinalHit();
    }));
    return animation;
}

void DropAnimator::DespawnParticleEffect(const Ref<IDropAnimation>& animation) {
    if (!animation) return;
    SceneObject& object = animation->GetObject();
    // Without a rule the object goes to the pool. With `DoNotInstantiate` it is neither destroyed
    // nor returned and stays in the scene.
    const PoolingMode pooling = animation->Settings() ? animation->Settings()->Pooling : PoolingMode::Pooled;
    if (pooling == PoolingMode::NotPooled) object.Destroy();
    if (pooling == PoolingMode::Pooled) Pool::FindOrMake(instance->poolName).Return(object);
}

}  // namespace Tolvar::SDK
