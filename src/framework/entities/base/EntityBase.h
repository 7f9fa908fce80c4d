#pragma once

#include "core/Interfaces.h"
#include "engine/scene/SceneObject.h"
#include "entities/base/EntityData.h"
#include "entities/base/EntityID.h"
#include "entities/base/EntityState.h"
#include "entities/components/CustomComponent.h"
#include "entities/views/EntityView.h"

namespace Tolvar::SDK {

class Player;
class PlayerEntities;

struct EntityCreation {
    EntityID id = {};                     // of one that is made again
    Ref<PlayerEntities> controller = {};  // that of the shown player by default
    bool isComplete = true;               // or still to be built
};

/// A thing on the player's map: a building, a tree, a cow. It lives without being seen; its view in the scene comes and
/// goes. Its registry owns it: everybody else holds a Ref.
class EntityBase : public Counted, public IPositionDefine, public ISizeDefine, public IObjectGetter, public IGotID {
public:
    static void Describe(TypeBuilder<EntityBase>& type);

    // Events of all entities; the flag of a destruction tells that the whole registry is being emptied ----------------

    static StaticEvent<EntityBase&> OnEntityCreate, OnInit, OnSerialize, OnComplete, OnIsCompleteChanged;
    static StaticEvent<EntityBase&, bool> OnEntityDestroy, OnTemporaryFlagChanged;
    static StaticEvent<EntityView&, bool> OnEntityVisibility;
    /// May keep a view from being made.
    static StaticEvent<bool(EntityBase&)> OnVisibilityConfirm;
    /// The record it had, and the one it has now.
    static StaticEvent<EntityBase&, const SDK::EntityData&, const SDK::EntityData&> OnEntityDataChanged;
    static StaticEvent<EntityBase&, const Shared<JsonObject>&> OnDeserialize;

    // Events of this one ----------------------------------------------------------------------------------------------

    Event<bool> OnThisEntityDestroy;
    Event<EntityView&, bool> OnThisEntityVisibility;
    Event<bool(EntityBase&)> OnThisVisibilityConfirm;
    Event<EntityBase&, EntityState> OnStateChangedEvent;

    // Life ------------------------------------------------------------------------------------------------------------

    /// At a place of the map. None for no record.
    static Ref<EntityBase> Create(const Ref<SDK::EntityData>& data, Vec3 position, const EntityCreation& creation = {});
    /// From a save: a new one, or the one of that id.
    static Ref<EntityBase> Create(const Shared<JsonObject>& saved, PlayerEntities& controller);
    /// With the view left behind when asked to.
    virtual void Destroy(bool isClearing = false, bool removeView = true);
    bool IsDestroyed() const { return isDestroyed; }

    // What it is ------------------------------------------------------------------------------------------------------

    /// The record in force: another may stand in for its own.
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
    /// Tells everybody, also when it is in that state already.
    void StateChange(EntityState newState);
    void StateReset() { StateChange(EntityState::NONE); }

    /// Never saved.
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
    /// Somebody walks to it.
    bool CitizenTargetIsBusy() const;
    void SetCitizenTargetIsBusy(bool value);

    // The view --------------------------------------------------------------------------------------------------------

    /// None while it isn't shown.
    const Ref<EntityView>& ViewObject() const { return view; }
    Ref<SceneObject> ViewGameObject() const { return view ? &view->GetObject() : nullptr; }
    template<class T>
    Ref<T> GetViewComponentInChildren() const {
        return view ? view->GetObject().FindBelow<T>(Search::All) : nullptr;
    }
    Ref<EntityView> ViewObjectCreate();
    void ViewObjectDestroy();
    bool IsInitializing() const { return isInitializing; }

    /// Below the registry, or the node of its parent; with or without a view.
    Vec3 ViewObjectPosition() const;
    void SetViewObjectPosition(Vec3 position);
    Vec3 ViewObjectWorldPosition() const;
    void SetViewObjectWorldPosition(Vec3 position);
    /// In degrees.
    Vec3 ViewObjectRotation() const;
    void SetViewObjectRotation(Vec3 degrees);

    /// Whose view carries this one's.
    const Ref<EntityBase>& Parent() const { return parent; }
    void SetParent(const Ref<EntityBase>& newParent);

    Vec3 Position() const override { return ViewObjectWorldPosition(); }
    Vec3 Size() const override;
    Ref<SceneObject> GetGameObject() const override { return ViewGameObject(); }
    Event<>& OnGameObjectChanged() override { return gameObjectChanged; }

    // Saving ----------------------------------------------------------------------------------------------------------

    /// As it was written or read last.
    const Shared<JsonObject>& JSONData() const { return jsonData; }
    virtual void BeforeSerialize() {}
    virtual Shared<JsonObject> Serialize();
    virtual void Deserialize(const Shared<JsonObject>& saved);
    /// All entities are there now.
    virtual void AfterDeserialize(const Shared<JsonObject>&) {}

    // What kinds of entities override ---------------------------------------------------------------------------------

    /// One frame after it was made.
    virtual void Start() {}
    /// It has been built.
    virtual void OnBuild() {}

protected:
    /// It is made, and not yet known to the others. Heirs call the base.
    virtual void Init();
    virtual void Deinit() {}
    /// May answer another state.
    virtual EntityState OnStateChanged(EntityState newState) { return newState; }
    virtual void OnAfterStateChanged(EntityState, EntityState) {}
    /// The object that shows it, switched off; none to stay unseen.
    virtual Ref<SceneObject> ViewObjectInstantiate(const SDK::EntityData& shown);
    virtual void ViewObjectDestructor();
    virtual void OnViewEnable() {}
    virtual void OnViewDisable() {}

private:
    friend class CustomComponentsController;
    friend class PlayerEntities;

    // The view is made in two steps: that of a parent carries its children before it is complete.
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
