/*
 * Copies a tent prefab into a container and takes the copy from construction to removal. MakeTent
 * begins with Clean, so one tent at most is tracked, and the `tent` reference doubles as the flag
 * that CompleteTent and FinishTent test before acting. FinishTent leaves the tent in place for its
 * opening animation and hands the removal to a delayed Clean.
 */
#include "entities/building/TentSpawner.h"

#include "core/runtime/Delay.h"
#include "engine/scene/SceneObject.h"
#include "entities/building/TentViewController.h"
#include "presentation/animators/AnimatorEventReciever.h"

namespace Tolvar::SDK {

void TentSpawner::Describe(TypeBuilder<TentSpawner>& type) {
    type.Name("Tent.TentSpawner")
        .Base<Component>()
        .Field("tentPrefab", &TentSpawner::tentPrefab)
        .Field("tentContainer", &TentSpawner::tentContainer);
}

Ref<AnimatorEventReciever> TentSpawner::eventReciever() const { return tent ? tent->EventReceiver() : nullptr; }

void TentSpawner::MakeTent() {
    Clean();
    if (!tentPrefab || !tentContainer) return;
    SceneObject& object = tentPrefab->GetObject().Copy(tentContainer.Get());
    tent = object.Find<TentViewController>();
    if (const auto receiver = eventReciever()) receiver->onEvent.Add<&TentSpawner::CheckAnimatorEvent>(this);
    tent->Init(size);
    object.SetActive(true);
}

void TentSpawner::CompleteTent() {
    if (tent) tent->SetComplete(true);
}

void TentSpawner::FinishTent() {
    constexpr double OpeningSeconds = 4;
    if (!tent) return;
    tent->SetFinished();
    // `tent` stays set during the delay, so IsWork still returns true. A MakeTent or Clean in the
    // meantime cancels this call through the same `this` key.
    Delay::CallIn(Bind<&TentSpawner::Clean>(this), OpeningSeconds, this);
}

void TentSpawner::Clean() {
    Delay::CancelCallIn(this);
    // Has to run before `tent` is cleared, because eventReciever() reaches the receiver through
    // it.
    if (const auto receiver = eventReciever()) receiver->onEvent.Remove<&TentSpawner::CheckAnimatorEvent>(this);
    tent = nullptr;
    if (!tentContainer) return;
    for (SceneObject* child : tentContainer->Children()) child->Destroy();
}

}  // namespace Tolvar::SDK
