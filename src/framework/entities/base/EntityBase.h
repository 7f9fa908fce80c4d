#pragma once

#include "core/Interfaces.h"
#include "engine/scene/SceneObject.h"
#include "entities/base/EntityData.h"
#include "entities/base/EntityID.h"
#include "entities/base/EntityState.h"
#include "entities/components/CustomComponent.h"
#include "entities/views/EntityView.h"
#include "world/navigation/IGotEntrance.h"

namespace Tolvar::SDK {

class Player;
class PlayerEntities;

struct EntityCreation {
    EntityID id = {};                     // Set to reuse the id of an entity that is being recreated.
    Ref<PlayerEntities> controller = {};  // Defaults to the registry of the player being shown.
    bool isComplete = true;               // False if the entity still has to be built.
};

struct EntityDestruction {
    bool isClearing = false;  // The whole registry is being emptied, as before a load.
    bool removeView = true;   // If false, the view stays in the scene.
};

/// An object on the player's map, such as a building, a tree or a cow. The entity exists independently of its view, the
/// scene object that displays it. `PlayerEntities` owns it; all other code holds a `Ref`.
class EntityBase : public Counted,
                   public IPositionDefine,
                   public ISizeDefine,
                   public IObjectGetter,
                   public IGotID,
                   public IGotEntrance {
public:
    static void Describe(TypeBuilder<EntityBase>& type);

    // Global events. The flag of `OnEntityDestroy` is true when the whole registry is being cleared. ------------------

    static StaticEvent<EntityBase&> OnEntityCreate, OnInit, OnSerialize, OnComplete, OnIsCompleteChanged;
    static StaticEvent<EntityBase&, bool> OnEntityDestroy, OnTemporaryFlagChanged;
    static StaticEvent<EntityView&, bool> OnEntityVisibility;
    /// Lets listeners veto the creation of a view.
    static StaticEvent<bool(EntityBase&)> OnVisibilityConfirm;
    struct DataChange {
        EntityBase& entity;
        const SDK::EntityData &previous, &next;
    };
    /// Raised just before an entity's effective record is replaced.
    static StaticEvent<const DataChange&> OnEntityDataChanged;
    static StaticEvent<EntityBase&, const Shared<JsonObject>&> OnDeserialize;

    // Events of this entity -------------------------------------------------------------------------------------------

    Event<bool> OnThisEntityDestroy;
    Event<EntityView&, bool> OnThisEntityVisibility;
    Event<bool(EntityBase&)> OnThisVisibilityConfirm;
    Event<EntityBase&, EntityState> OnStateChangedEvent;

    // Creation and destruction ----------------------------------------------------------------------------------------

    /// Creates an entity from the record `data` at `position`. Returns null if `data` is null.
    static Ref<EntityBase> Create(const Ref<SDK::EntityData>& data, Vec3 position, const EntityCreation& creation = {});
    /// Restores an entity from saved data. Reuses the entity with the saved id if it already exists.
    static Ref<EntityBase> Create(const Shared<JsonObject>& saved, PlayerEntities& controller);
    virtual void Destroy(EntityDestruction destruction = {});
    bool IsDestroyed() const { return isDestroyed; }

    // Identity and state ----------------------------------------------------------------------------------------------

    /// Returns the effective record: the override if one is set, otherwise the entity's own record.
    const SDK::EntityData& EntityData() const { return dataOverride ? *dataOverride : *data; }
    const SDK::EntityData& EntityDataActual() const { return *data; }
    void SetEntityData(const Ref<SDK::EntityData>& replacement);
    const std::string& Name() const { return EntityData().Name(); }
    std::string ToString() const;

    int ID() const override { return id.GetValue(); }
    EntityID GetEntityID() const { return id; }
    int IDLocal() const { return id.GetID(); }
    bool IsDefault() const { return id.GetDefault(); }
    bool IsGlobal() const { return id.GetGlobal(); }
    const Ref<PlayerEntities>& Controller() const { return controller; }
    Ref<SDK::Player> Player() const;

    EntityState CurrentEntityState() const { return state; }
    /// Sets the state and notifies listeners, even if the state is unchanged.
    void StateChange(EntityState newState);
    void StateReset() { StateChange(EntityState::NONE); }

    /// Temporary entities are not saved.
    bool IsTemporary() const { return isTemporary; }
    void SetTemporary(bool value);
    bool IsComplete() const { return isComplete; }
    void SetComplete(bool value);

    // Components ------------------------------------------------------------------------------------------------------

    const std::vector<Shared<ComponentData>>& GetData() const { return componentData; }
    template<class T>
    Ref<T> GetData() const {
        for (const Shared<ComponentData>& component : componentData) {
            if (T* found = dynamic_cast<T*>(component.Get())) return found;
        }
        return nullptr;
    }
    const std::vector<Shared<CustomComponent>>& Components() const { return components; }
    /// Whether a citizen is currently walking to this entity.
    bool CitizenTargetIsBusy() const;
    void SetCitizenTargetIsBusy(bool value);

    // The view --------------------------------------------------------------------------------------------------------

    /// Returns the view, or null while the entity is not shown.
    const Ref<EntityView>& ViewObject() const { return view; }
    Ref<SceneObject> ViewGameObject() const { return view ? &view->GetObject() : nullptr; }
    template<class T>
    Ref<T> GetViewComponentInChildren() const {
        return view ? view->GetObject().FindBelow<T>(Search::All) : nullptr;
    }
    Ref<EntityView> ViewObjectCreate();
    void ViewObjectDestroy();
    bool IsInitializing() const { return isInitializing; }

    /// The position relative to the registry's object, or to the parent's child node. Valid even without a view.
    Vec3 ViewObjectPosition() const;
    void SetViewObjectPosition(Vec3 position);
    Vec3 ViewObjectWorldPosition() const;
    void SetViewObjectWorldPosition(Vec3 position);
    /// The rotation as Euler angles in degrees.
    Vec3 ViewObjectRotation() const;
    void SetViewObjectRotation(Vec3 degrees);

    /// The entity whose view contains this entity's view, or null.
    const Ref<EntityBase>& Parent() const { return parent; }
    void SetParent(const Ref<EntityBase>& newParent);
    /// The entity that this one lives in, such as an animal's yard. It is null for most entities.
    virtual Ref<EntityBase> Home() const { return nullptr; }

    Vec3 Position() const override { return ViewObjectWorldPosition(); }
    Vec3 Size() const override;
    std::optional<Vec3> Entrance() const override;
    Ref<SceneObject> GetGameObject() const override { return ViewGameObject(); }
    Event<>& OnGameObjectChanged() override { return gameObjectChanged; }

    // Saving ----------------------------------------------------------------------------------------------------------

    /// The JSON that was most recently saved or loaded for this entity.
    const Shared<JsonObject>& JSONData() const { return jsonData; }
    virtual void BeforeSerialize() {}
    virtual Shared<JsonObject> Serialize();
    virtual void Deserialize(const Shared<JsonObject>& saved);
    /// Called after all saved entities have been loaded.
    virtual void AfterDeserialize(const Shared<JsonObject>&) {}

    // Hooks for subclasses --------------------------------------------------------------------------------------------

    /// Called one frame after the entity was created.
    virtual void Start() {}
    /// Called when construction has finished.
    virtual void OnBuild() {}

protected:
    /// Called during creation, before `OnEntityCreate` is raised. Overrides must call the base.
    virtual void Init();
    virtual void Deinit() {}
    /// Called on a state change. Returns the state to enter, which may differ from `newState`.
    virtual EntityState OnStateChanged(EntityState newState) { return newState; }
    virtual void OnAfterStateChanged(EntityState, EntityState) {}
    /// Creates the view's scene object in the inactive state. Returning null leaves the entity without a view.
    virtual Ref<SceneObject> ViewObjectInstantiate(const SDK::EntityData& shown);
    virtual void ViewObjectDestructor();
    virtual void OnViewEnable() {}
    virtual void OnViewDisable() {}

private:
    friend class CustomComponentsController;
    friend class PlayerEntities;

    // A view is created in two steps, so that child views can be attached to it before it is finished.
    Ref<EntityView> ViewObjectCreateBase();
    Ref<EntityView> ViewObjectFinish();
    void ViewObjectUpdateParent();
    void NoteViewHidden(EntityView& hidden);
    void TellDestroyed(bool isClearing);

    EntityID id;
    Ref<SDK::EntityData> data, dataOverride;
    Ref<PlayerEntities> controller;
    EntityState state = EntityState::NONE;
    bool isTemporary = false, isComplete = true, isDestroyed = false, isInitializing = false;
    std::vector<Shared<ComponentData>> componentData;
    std::vector<Shared<CustomComponent>> components;
    Ref<EntityView> view;
    Vec3 viewObjectPosition, viewObjectRotation;
    Ref<EntityBase> parent;
    Event<> gameObjectChanged;
    Shared<JsonObject> jsonData;
};

}  // namespace Tolvar::SDK
