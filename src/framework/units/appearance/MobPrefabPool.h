#pragma once

#include <optional>
#include <vector>

#include "core/data/StringHashed.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"
#include "units/appearance/CharacterPrefabs.h"

namespace Engine {
class Material;
}

namespace Tolvar::SDK {

class ShaderBlockProperty;

/// Shows a living figure in a window: a copy of a character or map object, without the parts that act on the map.
/// Copies that are no longer shown go to a pool that all displays share. The pool distinguishes templates by the name
/// of their root object.
class MobPrefabPool final : public Component {
public:
    static void Describe(TypeBuilder<MobPrefabPool>& type);

    /// Whether a figure goes on to its idle animations or repeats the one it was given.
    enum class Playback { ThenIdle, Loop };

    struct CopyOptions {
        bool keepLayers = false;     // Don't move a new copy to the UI layer.
        bool keepTransform = false;  // Don't reset the scale and rotation.
    };

    /// Shows a figure and returns the copy. A null template changes nothing on the screen and returns null.
    Ref<SceneObject> Init(const Ref<Template>& prefab) { return Init(prefab, firstAnimation); }
    Ref<SceneObject> Init(const Ref<Template>& prefab, const StringHashed& animation,
                          Playback playback = Playback::ThenIdle);
    /// Releases the figure and forgets it. The pooled copy moves below `newParent` if that is given.
    void Deinit(SceneObject* newParent = nullptr);

    /// Shows a copy of `prefab` without animating it. Keeps the current copy if it is of the same template.
    SceneObject& Pull(const Template& prefab);
    /// Hides the current copy and returns it to the pool.
    void Push();

    /// Plays `start`, or the animation last passed to `Init`, followed by the idle animations.
    void RestartClickerAnim(const StringHashed& start = {});
    void LoopSingleAnimation(const StringHashed& animation);

    /// Draws the figure with another material until `RestoreColor` is called or the figure is released.
    void ReColor(const Ref<Material>& material);
    void RestoreColor();

    const Ref<SceneObject>& CurrentPrefab() const { return currentPrefab; }
    const Ref<Template>& PrefabDefault() const { return prefabDefault; }
    const StringHashed& FirstAnimation() const { return firstAnimation; }

    /// Returns an active copy below `parent`, from the pool if it has one. A character is scaled to a height of 1.
    static SceneObject& InstantiateProcessed(const Template& prefab, SceneObject& parent, const CopyOptions& options);
    /// Empties the pool without destroying the copies.
    static void ResetPrefabPool();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    /// A sprite view or an image, with the material that it had before `ReColor`.
    struct MaterialCache {
        Ref<Component> component;
        Ref<Material> originalMaterial;

        void Set(const Ref<Material>& material) const;
    };

    Routine<> ShowDefaultSoon();
    void ShowAgain();

    Ref<SceneObject> prefabParent;  // Defaults to this component's object.
    Ref<Template> prefabDefault;
    StringHashed firstAnimation;
    bool autoDespawn = true;  // Release the copy while disabled.
    bool dontApplyUILayer = false;
    float animationTransitionTime = 0.1f;

    Ref<SceneObject> currentPrefab;
    Ref<Template> lastUsed;
    StringHashed currentAnimation;
    std::vector<MaterialCache> materialSwaps;
    Ref<ShaderBlockProperty> recolorProperty;
    RoutineRef<> delayedInitRoutine, mobAnimatorRoutine;
};

/// A window that asks for a figure by a key.
class IUseUIMob {
public:
    virtual ~IUseUIMob() = default;
    virtual Event<const std::string&>& OnUIMobRequest() = 0;
};

/// Answers the requests of an `IUseUIMob` window from a table of characters.
class CustomMobUI final : public Component {
public:
    static void Describe(TypeBuilder<CustomMobUI>& type);

    void OnCreate() override;
    void OnDisable() override;

private:
    struct IndexItem {
        static void Describe(TypeBuilder<IndexItem>& type);

        std::string key;
        CharacterPrefabs::DisplayCharacter displayCharacter;
    };

    void Show(const std::string& key);

    std::vector<IndexItem> index;
    Ref<MobPrefabPool> mobPrefabPool;
    Ref<Component> targetUI;
};

}  // namespace Tolvar::SDK
