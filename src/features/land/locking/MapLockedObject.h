#pragma once

#include "land/locking/MapLocking.h"

namespace Engine {
class SpriteView;
}

namespace Tolvar::SDK {

/// A decoration that fades in step with the share of the cells under it that have been revealed.
class MapLockedObject final : public Component {
public:
    /// Displays the visibility of a decoration.
    class IAnimation : public Counted {
    public:
        static void Describe(TypeBuilder<IAnimation>& type);

        virtual void Init(MapLockedObject& owner) = 0;
        virtual void Deinit() {}
        virtual void Apply(float visibility) = 0;
    };

    static void Describe(TypeBuilder<MapLockedObject>& type);

    /// Sets the local width and depth of the covered rectangle. It applies from the next load.
    void SetSize(float x, float y) { size = {x, y}; }
    Bounds GetBounds() const;
    /// Returns the visibility that is displayed now, from 0 to 1.
    float CurrentVisibility() const { return currentVisibility; }
    void SetVisible(float visibility, bool instant);

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void Init();
    void DeInit();
    void OnChanged(NodeFlags current, NodeFlags changed);
    float VisibilityOfCells() const;
    Routine<> AnimationRoutine(float target);
    void Apply(float visibility);
    void SetActive(bool active) const;

    std::vector<Shared<IAnimation>> animations;
    bool hiddenWhenGotFlag = true;
    NodeFlags flags = NodeFlags::Visible;
    bool keepActive = false;      // If set, the object is inactive while it is invisible.
    float animationDuration = 1;  // the seconds of a fade over the whole range
    Vec2 size;

    std::vector<Cell> positions;
    RoutineRef<> fade;
    float currentVisibility = 0;
};

/// Enables a component while the decoration is at all visible.
class ComponentToggler final : public MapLockedObject::IAnimation {
public:
    static void Describe(TypeBuilder<ComponentToggler>& type);

    void Init(MapLockedObject& owner) override;
    void Apply(float visibility) override;

private:
    Ref<Component> target;
};

/// Sets the opacity of all sprites of the decoration.
class SpriteAnimation final : public MapLockedObject::IAnimation {
public:
    static void Describe(TypeBuilder<SpriteAnimation>& type);

    void Init(MapLockedObject& owner) override;
    void Apply(float visibility) override;

private:
    std::vector<Ref<SpriteView>> sprites;
};

}  // namespace Tolvar::SDK
