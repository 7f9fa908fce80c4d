/*
 * Plays sequences for tutorial stages and puts back what was changed for them. The Play stage
 * notes the track bindings as paths, lets entity views take the place and name of placeholders,
 * and resolves the paths again before it starts the player; End returns the views. The
 * PlayAtTarget stage swaps the sequence of a player that already exists and restores it when that
 * player stops, which can be after the stage has completed.
 */
#include "tutorial/stages/CutsceneStages.h"

#include <algorithm>

#include "engine/animation/Sequence.h"
#include "engine/animation/SequencePlayer.h"
#include "engine/animation/StateAnimator.h"
#include "engine/drawing/SortGroup.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "entities/base/EntityBase.h"
#include "tutorial/stages/TargetObjects.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

/// A track's binding, described by a path so that it can be found again after placeholders were replaced.
struct BindInfo {
    std::string key, path;
    const Type* componentType;  // null if the scene object itself is bound
};

/// Lists the bindings to objects below the player. Other bindings can't refer to a placeholder.
std::vector<BindInfo> RecordBindings(const SequencePlayer& director) {
    std::vector<BindInfo> bindings;
    if (!director.GetSequence()) return bindings;
    const SceneObject& root = director.GetObject();
    for (const Shared<SequenceTrack>& track : director.GetSequence()->Tracks()) {
        const Ref<Object> bound = track ? director.Binding(track->Key()) : nullptr;
        const SceneObject* object = bound ? director.ObjectOf(track->Key()) : nullptr;
        // The path loop below stops only at the root. An object outside the root would send it
        // past the top of the scene.
        if (object == nullptr || !object->IsBelow(root)) continue;
        // The path grows from the object upwards: "Hand" becomes "Arm/Hand" and then
        // "Hero/Arm/Hand". The root's own name is left out, because Rebind searches from the root.
        BindInfo binding{track->Key(), object->Name(), bound.Get() == object ? nullptr : &bound->GetType()};
        while ((object = object->Parent()) != &root) binding.path.insert(0, object->Name() + "/");
        bindings.push_back(std::move(binding));
    }
    return bindings;
}

void Rebind(SequencePlayer& director, const BindInfo& binding) {
    const Ref<SceneObject> object = director.GetObject().Descendant(binding.path);
    if (!object) {
        Log::Error("Unable to find object for binding at path {}", binding.path);
        return;
    }
    if (binding.componentType == nullptr) return director.Bind(binding.key, object);
    const auto components = object->Components();
    // The first component that fits the recorded type wins. If the object has none, the track is
    // bound to null and so lets go of its former object.
    const auto found = std::ranges::find_if(
        components, [&](const Component* each) { return each->GetType().Is(*binding.componentType); });
    director.Bind(binding.key, found != components.end() ? *found : nullptr);
}

}  // namespace

void TutorialActionPlayCutscene::Describe(TypeBuilder<TutorialActionPlayCutscene>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Cutscene/Play")
        .Field("Target", &TutorialActionPlayCutscene::Target)
        .Field("WaitForComplete", &TutorialActionPlayCutscene::WaitForComplete)
        .Field("isAsset", &TutorialActionPlayCutscene::isAsset)
        .Field("cutsceneOffset", &TutorialActionPlayCutscene::cutsceneOffset)
        .Field("EndTargetPositions", &TutorialActionPlayCutscene::EndTargetPositions);
}

void TutorialActionPlayCutscene::Begin() {
    if (!Target) {
        Log::Error("The cutscene stage on {} has no sequence player", GetObject().Name());
        return Complete();
    }
    if (GameCamera::Instance()) GameCamera::Instance()->StopFollow();
    const Ref<SequencePlayer> director = isAsset ? Target->GetObject().Spawn().Find<SequencePlayer>() : Target;
    // Has to come before Play, so that the tracks already drive the views and not the
    // placeholders.
    Bind(*director);
    director->Play();
    director->GetObject().SetPosition(cutsceneOffset);
    // On this path realTarget stays null, which makes End leave the player and the views alone.
    if (!WaitForComplete) return Complete();
    realTarget = director;
    // The condition covers a player that is gone or no longer playing, from which no stop event
    // may come.
    CompleteWhen(director->OnStopped, [director] { return !director || !director->IsPlaying(); });
}

void TutorialActionPlayCutscene::End() {
    // Emptied before Stop, so that a call of End caused by the stopping player finds null and
    // returns.
    const Ref<SequencePlayer> director = std::exchange(realTarget, nullptr);
    if (!director) return;
    director->Stop();
    // The views have to leave the player's object before a copy is destroyed, or they would be
    // destroyed with it.
    Unbind();
    if (director != Target) director->GetObject().Destroy();
}

void TutorialActionPlayCutscene::Bind(SequencePlayer& director) {
    SceneObject& root = director.GetObject();
    // Has to be recorded before the loop, which destroys placeholders and with them the objects
    // that the bindings point to.
    const std::vector<BindInfo> bindings = RecordBindings(director);
    entititesUsed.clear();
    const std::vector<Ref<EntityBase>> entities = Targets();
    // Paths and entities are paired by index, and a surplus on either side is ignored: three paths
    // and two targets use the first two paths.
    for (size_t i = 0; i < std::min(EndTargetPositions.size(), entities.size()); ++i) {
        std::string path = EndTargetPositions[i];
        if (path.empty() || !entities[i]) continue;
        // Accepts paths written with either separator, since the lookup uses forward slashes.
        std::ranges::replace(path, '\\', '/');
        if (const Ref<SceneObject> placeholder = root.Descendant(path)) {
            PlaceEntity(*entities[i], *placeholder);
        } else {
            Log::Error("Unable to find object at path {}", EndTargetPositions[i]);
        }
    }
    for (const BindInfo& binding : bindings) Rebind(director, binding);
}

// Puts the view where the placeholder was and notes the old state for Unbind. The view also takes
// the placeholder's name, because Rebind finds it by path.
void TutorialActionPlayCutscene::PlaceEntity(EntityBase& entity, SceneObject& placeholder) {
    entity.ViewObjectCreate();
    const Ref<SceneObject> view = entity.ViewGameObject();
    if (!view) {
        Log::Error("Can't create view object for {}", entity.ToString());
        return;
    }
    // The parent has to be read before SetParent below replaces it.
    EntityInfo info{.Entity = &entity, .OriginalParent = view->Parent()};
    view->SetParent(placeholder.Parent());
    view->SetPosition(placeholder.Position());
    view->SetName(placeholder.Name());
    if (const Ref<SortGroup> group = view->FindBelow<SortGroup>()) {
        // Without a sort group the optional stays empty, and Unbind then leaves the sorting alone.
        info.SortingOrder = group->SortingOrder();
        group->SetSortingOrder(0);
    }
    info.Animator = view->FindBelow<StateAnimator>(Search::All);
    if (info.Animator) {
        info.Controller = info.Animator->Machine();
        // Takes the state machine away for the cutscene, so that it doesn't compete with the
        // sequence over the same animator.
        info.Animator->SetMachine(nullptr);
    }
    entititesUsed.push_back(info);
    // Taken out of the tree first, so that Rebind can't find it under the name it now shares with
    // the view, even if the destruction takes effect later.
    placeholder.SetParent(nullptr);
    placeholder.Destroy();
}

void TutorialActionPlayCutscene::Unbind() {
    // Empties the list while walking through it, so a second call restores nothing twice. An
    // entity or view that has vanished in the meantime is skipped.
    for (const EntityInfo& info : std::exchange(entititesUsed, {})) {
        const Ref<SceneObject> view = info.Entity ? info.Entity->ViewGameObject() : nullptr;
        if (!view) continue;
        view->SetName(info.Entity->Name());
        view->SetParent(info.OriginalParent.Get());
        if (info.Animator) info.Animator->SetMachine(info.Controller);
        const Ref<SortGroup> group = view->FindBelow<SortGroup>();
        if (group && info.SortingOrder) group->SetSortingOrder(*info.SortingOrder);
    }
}

void TutorialActionPlayCutsceneAtTarget::Describe(TypeBuilder<TutorialActionPlayCutsceneAtTarget>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Cutscene/PlayAtTarget")
        .Field("Timeine", &TutorialActionPlayCutsceneAtTarget::Timeine)
        .Field("WaitForComplete", &TutorialActionPlayCutsceneAtTarget::WaitForComplete);
}

void TutorialActionPlayCutsceneAtTarget::Begin() {
    for (const Ref<SceneObject>& view : TargetViews(*this)) {
        if (const Ref<SequencePlayer> director = view->Find<SequencePlayer>()) return PlayOn(*director);
    }
    Log::Error("No sequence player was found on the targets of {}", GetObject().Name());
}

void TutorialActionPlayCutsceneAtTarget::PlayOn(SequencePlayer& director) {
    director.Stop();  // lets an earlier stage restore the player's own sequence first
    const Ref<Sequence> originalAsset = director.GetSequence();
    director.SetSequence(Timeine);
    director.Play();
    // A player that didn't start won't report a stop, so its sequence is restored here and the
    // stage goes on.
    if (!director.IsPlaying()) {
        director.SetSequence(originalAsset);
        return Complete();
    }
    playback.Add(director.OnStopped, this, [this, originalAsset, begunIn = Phase()](SequencePlayer& stopped) {
        stopped.SetSequence(originalAsset);
        // Compared before Clear drops the subscription that holds begunIn. If the stage has moved
        // on to another phase, the event only restores the sequence.
        const bool isAwaited = Phase() == begunIn;
        playback.Clear();
        if (isAwaited) Complete();
    });
    // The subscription stays in place, so the sequence is still restored when the player stops
    // later.
    if (!WaitForComplete) Complete();
}

}  // namespace Tolvar::SDK
