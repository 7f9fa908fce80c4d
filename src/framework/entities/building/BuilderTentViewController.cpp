/*
 * Shows a tent prefab that suits the entity's class or size and plays its opening. OnEnable finds
 * the entity and subscribes to its final click, SetSize picks a prefab and puts a copy in the
 * container, and AnimateOpen finishes the tent. The building appears through the owner's Build,
 * called by the animation event or by a timer. The completion flag is kept here, so it outlives a
 * change of prefab.
 */
#include "entities/building/BuilderTentViewController.h"

#include <algorithm>

#include "core/runtime/Delay.h"
#include "entities/base/EntityBase.h"
#include "presentation/animators/AnimatorEventReciever.h"

namespace Tolvar::SDK {

void TentPrefabController::Describe(TypeBuilder<TentPrefabController>& type) {
    type.Name("TentPrefabController").Base<TentViewController>();
}

void BuilderTentViewController::Describe(TypeBuilder<BuilderTentViewController>& type) {
    type.Base<Component>()
        .Field("tentPrefabs", &BuilderTentViewController::tentPrefabs)
        .Field("specTentPrefabs", &BuilderTentViewController::specTentPrefabs)
        .Field("container", &BuilderTentViewController::container);
}

void BuilderTentViewController::SpecialTent::Describe(TypeBuilder<SpecialTent>& type) {
    type.Field("key", &SpecialTent::key).Field("tentPrefab", &SpecialTent::tentPrefab);
}

void BuilderTentViewController::OnEnable() {
    const Ref<EntityView> view = GetObject().Find<EntityView>();
    if (!view || !view->Entity()) return;
    tentType = &view->Entity()->EntityData().GetBehaviour();
    owner = dynamic_cast<ITent*>(view->Entity().Get());
    if (owner) subscriptions.Add<&BuilderTentViewController::AnimateOpen>(owner->OnFinalClick(), this);
}

// The tent ------------------------------------------------------------------------------------------------------------

void BuilderTentViewController::SetSize(Vec3 newSize) {
    size = TentViewController::WholeCells(newSize);
    Resize();
}

void BuilderTentViewController::Resize() {
    // A prefab registered for the entity's class takes precedence over the choice by size.
    const auto special = std::ranges::find(specTentPrefabs, tentType, &SpecialTent::key);
    if (special != specTentPrefabs.end()) return Resize(*special->tentPrefab);
    if (tentPrefabs.empty()) return;
    // The prefabs must be ordered from small to large, because the one before the first that is
    // too large gets chosen. With prefabs of 1x1, 2x2 and 3x3 cells and a size of 2x3, 3x3 is too
    // wide, so 2x2 is used. If none is too large, the last one is taken; if the first already is,
    // it is used anyway.
    const auto tooLarge = std::ranges::find_if(tentPrefabs, [this](const Ref<TentPrefabController>& prefab) {
        return prefab->DefaultSize().x > size.x || prefab->DefaultSize().z > size.z;
    });
    Resize(tooLarge == tentPrefabs.begin() ? **tooLarge : **std::prev(tooLarge));
}

void BuilderTentViewController::Resize(const TentPrefabController& prefab) {
    if (!container) return;
    Clean();
    SceneObject& object = prefab.GetObject().Copy(container.Get());
    currentPrefabClone = object.Find<TentPrefabController>();
    currentPrefabClone->Init(size);
    if (const auto& receiver = currentPrefabClone->EventReceiver()) {
        receiver->onEvent.Add<&BuilderTentViewController::OnAnimationEvent>(this);
    }
    object.SetActive(true);
    // A fresh copy doesn't know the state that was set earlier, so it is applied again.
    SetComplete(isComplete);
}

void BuilderTentViewController::Clean() {
    currentPrefabClone = nullptr;
    if (!container) return;
    for (SceneObject* child : container->Children()) child->Destroy();
}

void BuilderTentViewController::SetComplete(bool value) {
    isComplete = value;
    if (currentPrefabClone) currentPrefabClone->SetComplete(value);
}

// Opening -------------------------------------------------------------------------------------------------------------

void BuilderTentViewController::AnimateOpen() {
    constexpr double OpeningSeconds = 4;
    // The flag is shared with AnimateOpenReward, so only the first of the two calls has an effect.
    if (std::exchange(buildComplete, true)) return;
    if (currentPrefabClone) currentPrefabClone->SetFinished();
    const auto vanish = [self = Ref(this)] {
        if (!self) return;
        // A tent whose animation lacks the event must not keep the building from appearing.
        if (self->owner) self->owner->Build();
        self->GetObject().Destroy();
    };
    // The animation event may have called Build before this delay ends, so Build can run twice for
    // one tent.
    Delay::CallIn(Action<>(this, vanish), OpeningSeconds);
}

void BuilderTentViewController::AnimateOpenReward(Action<> action) {
    constexpr double RevealSeconds = 1.7;
    // If the tent is already opening, the action is dropped without being called.
    if (std::exchange(buildComplete, true)) return;
    if (currentPrefabClone) currentPrefabClone->SetFinished();
    Delay::CallIn(std::move(action), RevealSeconds);
}

void BuilderTentViewController::OnAnimationEvent(const std::string& name) {
    if (name == "OpenTent" && owner) owner->Build();
}

}  // namespace Tolvar::SDK
