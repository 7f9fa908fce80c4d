#pragma once

#include "characters/people/EntityCitizen.h"
#include "characters/people/TutorialActionMoveReactor.h"

namespace Tolvar::SDK {

/// An entity that moves the camera to a fixed point when it is tapped. The tap still has its usual effect.
class EntityCameraMover final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityCameraMover>& type);

private:
    void Init() override;
    void Deinit() override { subscriptions.Clear(); }
    bool MoveCamera();

    Vec3 CameraTarget;
    Subscriptions subscriptions;
};

/// A marker that a lesson moves about for the camera to follow.
class EntityCameraMask final : public EntityBase, public TutorialActionMoveReactor {
public:
    static void Describe(TypeBuilder<EntityCameraMask>& type) { type.Base<EntityBase>(); }

    void TutorialMoveBegin() override {}
    void TutorialMoveEnd() override {}
};

/// A vehicle that only lessons move.
class EntitySubmarine final : public EntityBase, public TutorialActionMoveReactor {
public:
    static void Describe(TypeBuilder<EntitySubmarine>& type) { type.Base<EntityBase>(); }

    void TutorialMoveBegin() override {}
    void TutorialMoveEnd() override {}
};

/// A citizen for cutscenes, which never walks by itself and takes its quest as soon as it has been loaded.
class EntityCutsceneSheep final : public EntityCitizen {
public:
    static void Describe(TypeBuilder<EntityCutsceneSheep>& type) { type.Base<EntityCitizen>(); }

    void StartMoving() override {}
    void StartMoving(Ref<EntityBase>) override {}
    void AfterDeserialize(const Shared<JsonObject>& saved) override;
};

}  // namespace Tolvar::SDK
