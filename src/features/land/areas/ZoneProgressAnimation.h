#pragma once

#include <unordered_map>

#include "engine/events/Subscriptions.h"
#include "land/areas/AreaDecorElement.h"

namespace Engine {
class Particles;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

/// Covers an area while work goes on there. Its template is drawn for a unit square.
class ZoneProgressAnimation : public Component {
public:
    static void Describe(TypeBuilder<ZoneProgressAnimation>& type);

    /// Returns a copy of `prefab` below the area's object, or null if there is no prefab.
    template<class T>
    static Ref<T> Instantiate(const Ref<T>& prefab, Area& area) {
        if (!prefab) return nullptr;
        SceneObject& copy = prefab->GetObject().Copy(&area.GetObject());
        copy.SetRotation({});
        copy.SetActive(true);
        const Ref<T> animation = copy.Find<T>();
        animation->Init(area);
        return animation;
    }

    virtual void Init(Area& area);
    /// Destroys the object. Subclasses may play an ending first.
    virtual void DestroyAnimated() { GetObject().Destroy(); }
};

/// Raises dust and makes the area's sprites hop. When it ends, they shrink away.
class ZoneProgressAnimation_Dust final : public ZoneProgressAnimation {
public:
    static void Describe(TypeBuilder<ZoneProgressAnimation_Dust>& type);

    void Init(Area& area) override;
    void DestroyAnimated() override;

    void OnCreate() override;
    void OnDestroy() override { revertData.Revert(); }

private:
    /// What the animation has changed on the area.
    struct RevertData {
        struct SpritePlace {
            Ref<SceneObject> object;
            Vec3 position, scale;
        };

        void Revert() const;

        std::vector<std::pair<Ref<AreaDecorElement>, AreaDecorElement::ShowMode>> elements;
        std::vector<SpritePlace> sprites;
    };

    Routine<> ShakeRoutine(std::vector<RevertData::SpritePlace> sprites);
    Routine<> DestroyWhenDone();

    Ref<Particles> mainSystem;

    RevertData revertData;
    RoutineRef<> spriteAnimation;
    bool isDestroyed = false;
};

/// Keeps one animation on each area whose timer is running.
class ZoneProgressAnimationControl final : public Component {
public:
    static void Describe(TypeBuilder<ZoneProgressAnimationControl>& type);

    void UpdateAreaAnimation(Area& area);

    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<ZoneProgressAnimation> animationPrefab;

    std::unordered_map<int, Ref<ZoneProgressAnimation>> animatedAreas;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
