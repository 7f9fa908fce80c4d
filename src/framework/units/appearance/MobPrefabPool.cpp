/*
 * Puts animated copies of characters and map objects into windows and recycles them through one
 * list shared by the whole process. `Init` remembers the template and the animation, and `Pull`
 * exchanges the copy by way of `Push` and `InstantiateProcessed`. The animation routine then runs
 * on the display component rather than on the copy, whose own behaviour is switched off. `Push`
 * must stop that routine and restore the materials before the copy enters the list, because the
 * next display takes it as it is. `CustomMobUI` turns a window's request for a key into a call of
 * `Init`.
 */
#include "units/appearance/MobPrefabPool.h"

#include <algorithm>

#include "core/extensions/Materials.h"
#include "core/IDisableInGUI.h"
#include "engine/assets/Template.h"
#include "engine/drawing/SpriteView.h"
#include "engine/navigation/NavAgent.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Layers.h"
#include "entities/base/EntityData.h"
#include "presentation/behaviours/Billboard.h"
#include "presentation/materials/ShaderBlockProperty.h"
#include "units/appearance/FigureImage.h"
#include "units/appearance/UnitAppearance.h"

namespace Tolvar::SDK {

namespace {

// Ordered from the oldest release to the newest. A copy must not be in here while a display still
// holds it, or two displays would move and animate the same object.
constinit std::vector<Ref<SceneObject>> prefabPool;

/// Removes the most recently released copy with this name from the pool. A copy may have died with its scene.
Ref<SceneObject> TakeFromPool(const std::string& name) {
    // Dead entries go first, because the search below dereferences what is left.
    std::erase_if(prefabPool, [](const Ref<SceneObject>& copy) { return !copy || copy->IsMarkedForDestruction(); });
    for (auto copy = prefabPool.end(); copy != prefabPool.begin();) {
        if ((*--copy)->Name() != name) continue;
        // Taken out by value, since erasing invalidates the iterator.
        const Ref<SceneObject> taken = *copy;
        prefabPool.erase(copy);
        return taken;
    }
    return nullptr;
}

// Needed once per copy, as a pooled copy keeps these parts disabled. A disabled `UnitAppearance`
// still serves as the source of the animator and idle states for the loops that the display runs.
void DisableMapBehaviour(SceneObject& copy) {
    for (Component* part : copy.Components()) {
        if (Type::Cast<UnitAppearance>(part) != nullptr || Type::Cast<NavAgent>(part) != nullptr ||
            Type::Cast<BoxShape>(part) != nullptr || Type::Cast<IDisableInGUI>(part) != nullptr) {
            part->SetEnabled(false);
        }
    }
    if (const Ref<Billboard> billboard = copy.FindBelow<Billboard>(Search::All)) {
        // Disabling the billboard alone would leave its object at whatever rotation it has.
        billboard->GetObject().SetLocalRotation({});
        billboard->SetEnabled(false);
    }
}

// Characters are drawn facing left, and face right in a window.
Vec3 ScaleInWindow(const SceneObject& copy) {
    // Map objects that are not characters keep their natural size and direction.
    if (!copy.Find<UnitAppearance>()) return {1, 1, 1};
    const Ref<UnitAppearanceConfig> config = copy.Find<UnitAppearanceConfig>();
    // A height of 2 gives a scale of 0.5. A height of zero or less counts as 1, which also avoids
    // a division by zero.
    const float scale = config && config->Height > 0 ? 1 / config->Height : 1;
    // The negative x mirrors the art: height 2 gives {-0.5, 0.5, 0.5}, or {0.5, 0.5, 0.5} for
    // inverted art.
    return {config && config->IsInvertedHorizontal ? scale : -scale, scale, scale};
}

}  // namespace

void MobPrefabPool::Describe(TypeBuilder<MobPrefabPool>& type) {
    type.Name("Tolvar.SDK.MobPrefabPool")
        .Base<Component>()
        .Field("prefabParent", &MobPrefabPool::prefabParent)
        .Field("prefabDefault", &MobPrefabPool::prefabDefault)
        .Field("firstAnimation", &MobPrefabPool::firstAnimation)
        .Field("autoDespawn", &MobPrefabPool::autoDespawn)
        .Field("dontApplyUILayer", &MobPrefabPool::dontApplyUILayer)
        .Field("animationTransitionTime", &MobPrefabPool::animationTransitionTime);
}

void MobPrefabPool::OnCreate() {
    if (!prefabDefault) return;
    if (autoDespawn) {
        // `Init` may already have shown a figure by now, and the default must not replace it.
        if (!currentPrefab) lastUsed = prefabDefault;
        delayedInitRoutine = Start(ShowDefaultSoon());
    } else if (!currentPrefab) {
        Init(prefabDefault);
    }
}

// The delay lets the window ask for another figure before the default one is copied in vain.
Routine<> MobPrefabPool::ShowDefaultSoon() {
    co_await Seconds(0.1);
    // `ShowAgain` can reach `Init`, which stops `delayedInitRoutine`. Clearing the reference first
    // keeps this routine from stopping itself halfway.
    delayedInitRoutine = {};
    ShowAgain();
}

void MobPrefabPool::OnEnable() {
    // A pending delayed start will call `ShowAgain` itself.
    if (!delayedInitRoutine.IsRunning()) ShowAgain();
}

void MobPrefabPool::ShowAgain() {
    // This overload of `Init` makes `firstAnimation` the current animation again, so a figure that
    // returns starts with that one.
    if (autoDespawn && !currentPrefab && lastUsed) Init(lastUsed);
    RestartClickerAnim();
}

void MobPrefabPool::OnDisable() {
    delayedInitRoutine.Stop();
    // `lastUsed` survives, unlike in `Deinit`, so that `OnEnable` can show the same figure again.
    if (autoDespawn) Push();
}

// Showing -------------------------------------------------------------------------------------------------------------

Ref<SceneObject> MobPrefabPool::Init(const Ref<Template>& prefab, const StringHashed& animation, Playback playback) {
    // Stored before anything else because `RestartClickerAnim` reads it, now or when the display
    // is enabled later.
    currentAnimation = animation;
    delayedInitRoutine.Stop();
    // A null template is remembered too. The current copy stays, but once it has been released
    // `ShowAgain` has nothing to bring back.
    lastUsed = prefab;
    if (!prefab) return nullptr;
    Pull(*prefab);
    // A disabled display gets its copy ready without animating it; `OnEnable` starts the
    // animation.
    if (!IsActiveAndEnabled()) return currentPrefab;
    if (playback == Playback::Loop) {
        LoopSingleAnimation(currentAnimation);
    } else {
        RestartClickerAnim();
    }
    return currentPrefab;
}

void MobPrefabPool::Deinit(SceneObject* newParent) {
    // Kept here because `Push` clears `currentPrefab`. The copy is already in the pool when it
    // moves to the new parent.
    const Ref<SceneObject> released = currentPrefab;
    Push();
    lastUsed = nullptr;
    if (released && newParent != nullptr) released->SetParent(newParent, SceneObject::Keep::LocalPlace);
}

void MobPrefabPool::RestartClickerAnim(const StringHashed& start) {
    if (!currentPrefab) return;
    UnitAppearance::StartAnimationLoop(currentPrefab->Find<UnitAppearance>(), *this, mobAnimatorRoutine,
                                       start.IsDefined() ? start : currentAnimation, animationTransitionTime);
}

void MobPrefabPool::LoopSingleAnimation(const StringHashed& animation) {
    if (!currentPrefab) return;
    UnitAppearance::StartSingleAnimationLoop(currentPrefab->Find<UnitAppearance>(), *this, mobAnimatorRoutine,
                                             animation, animationTransitionTime);
}

// The pool ------------------------------------------------------------------------------------------------------------

SceneObject& MobPrefabPool::Pull(const Template& prefab) {
    if (!currentPrefab || currentPrefab->Name() != prefab.Root().Name()) {
        // The old copy leaves first, so that its materials are restored before the new figure
        // takes its place.
        Push();
        currentPrefab =
            &InstantiateProcessed(prefab, prefabParent ? *prefabParent : GetObject(), {.keepLayers = dontApplyUILayer});
    }
    return *currentPrefab;
}

void MobPrefabPool::Push() {
    mobAnimatorRoutine.Stop();  // Another display may take the copy next.
    // Has to happen while the saved materials still belong to this copy. It also empties the list,
    // so the next `ReColor` collects the parts of the next figure.
    RestoreColor();
    const Ref<SceneObject> released = std::exchange(currentPrefab, nullptr);
    if (!released) return;
    released->SetActive(false);
    prefabPool.push_back(released);
}

SceneObject& MobPrefabPool::InstantiateProcessed(const Template& prefab, SceneObject& parent,
                                                 const CopyOptions& options) {
    // A reused copy skips the setup in the other branch, so it also keeps the layers it was given
    // when it was built.
    Ref<SceneObject> copy = TakeFromPool(prefab.Root().Name());
    if (copy) {
        copy->SetParent(&parent, SceneObject::Keep::LocalPlace);
    } else {
        copy = &prefab.Build(&parent);
        // The pool finds copies by this name, so it has to equal the name of the template's root.
        copy->SetName(prefab.Root().Name());
        DisableMapBehaviour(*copy);
        if (!options.keepLayers) copy->SetLayerOfAll(Layers::Find("UI").value_or(parent.Layer()));
    }
    // A reused copy brings its local placement from the previous display. The position is reset
    // even with `keepTransform`.
    copy->SetLocalPosition({});
    if (!options.keepTransform) {
        copy->SetLocalScale(ScaleInWindow(*copy));
        copy->SetLocalRotation({});
    }
    // Repeated for reused copies, since the new parent may be on a canvas when the old one was
    // not, or the other way round. It must follow the parenting.
    FigureImage::Adapt(*copy);
    copy->SetActive(true);
    return *copy;
}

// Copies on show are not in the list and stay with their displays.
void MobPrefabPool::ResetPrefabPool() { prefabPool.clear(); }

// Colours -------------------------------------------------------------------------------------------------------------

void MobPrefabPool::MaterialCache::Set(const Ref<Material>& material) const {
    if (auto* view = Type::Cast<SpriteView>(component.Get())) view->SetMaterial(material);
    if (auto* image = Type::Cast<Image>(component.Get())) image->SetMaterial(material);
}

void MobPrefabPool::ReColor(const Ref<Material>& material) {
    if (!currentPrefab) return;
    // The originals are recorded on the first call only. Changing from A to B and then to C still
    // restores A, because the second call doesn't save B.
    if (materialSwaps.empty()) {
        for (const Ref<SpriteView>& view : currentPrefab->FindAllBelow<SpriteView>(Search::All)) {
            materialSwaps.push_back({view, view->GetMaterial()});
        }
        for (const Ref<Image>& image : currentPrefab->FindAllBelow<Image>(Search::All)) {
            materialSwaps.push_back({image, image->GetMaterial()});
        }
    }
    // The shader property is looked up only for figures that have neither sprite views nor images.
    if (materialSwaps.empty() && !recolorProperty) recolorProperty = currentPrefab->FindBelow<ShaderBlockProperty>();
    for (const MaterialCache& swap : materialSwaps) swap.Set(material);
    // The plain sprite material switches the property off, and any other material switches it on.
    if (recolorProperty) recolorProperty->Toggle(material != Materials::Get(MaterialType::Sprite));
}

void MobPrefabPool::RestoreColor() {
    for (const MaterialCache& swap : std::exchange(materialSwaps, {})) swap.Set(swap.originalMaterial);
    if (const Ref<ShaderBlockProperty> property = std::exchange(recolorProperty, nullptr)) property->Deactivate();
}

// CustomMobUI ---------------------------------------------------------------------------------------------------------

void CustomMobUI::IndexItem::Describe(TypeBuilder<IndexItem>& type) {
    type.Field("key", &IndexItem::key).Field("displayCharacter", &IndexItem::displayCharacter);
}

void CustomMobUI::Describe(TypeBuilder<CustomMobUI>& type) {
    type.Name("Tolvar.SDK.CustomMobUI")
        .Base<Component>()
        .Field("index", &CustomMobUI::index)
        .Field("mobPrefabPool", &CustomMobUI::mobPrefabPool)
        .Field("_targetUI", &CustomMobUI::targetUI);
}

void CustomMobUI::OnCreate() {
    if (auto* window = Type::Cast<IUseUIMob>(targetUI.Get())) window->OnUIMobRequest().Add<&CustomMobUI::Show>(this);
}

void CustomMobUI::OnDisable() {
    // `Deinit` also forgets the template, so the figure does not return on enabling until the
    // window asks again.
    if (mobPrefabPool) mobPrefabPool->Deinit();
}

void CustomMobUI::Show(const std::string& key) {
    // With duplicate keys the first entry wins. An unknown key leaves the present figure in place.
    const auto item = std::ranges::find(index, key, &IndexItem::key);
    if (item == index.end()) return;
    const CharacterPrefabs::DisplayCharacter& character = item->displayCharacter;
    mobPrefabPool->Init(character.GetPrefab(), character.Animation, MobPrefabPool::Playback::Loop);
}

}  // namespace Tolvar::SDK
