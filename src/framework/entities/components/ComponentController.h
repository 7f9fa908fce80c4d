#pragma once

#include <vector>

#include "core/data/ISerializable.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Type.h"
#include "entities/base/EntityState.h"

namespace Tolvar::SDK {

class ComponentData;
class ComponentSettings;
class EntityBase;
class EntityData;

/// Manages one kind of component that every entity has, such as map placement, production or shop offers. Each kind has
/// a single controller, which names the kind's settings and data classes and updates the data objects.
///
/// An entity record sets the data with `"components": { "MAP": { "size": [3, 1, 2] } }`. A folder sets the settings
/// with `"componentSettings": { "MAP": { "storeable": true } }`.
class ComponentController : public Counted {
public:
    static void Describe(TypeBuilder<ComponentController>& type);

    enum UpdateEvent { Noone = 0, PerFrame = 1, PerSecond = 2 };

    /// The key used in records and saves. It must never change.
    virtual std::string_view NameShort() const = 0;
    virtual std::string_view NameFull() const = 0;
    virtual const Type& GetSettingsType() const = 0;
    virtual const Type& GetDataType() const = 0;
    /// Returns the `UpdateEvent` flags that select which updates the data objects receive.
    virtual int Updates() const { return Noone; }
    /// Returns the scene component types that are added to every view that lacks them.
    virtual std::vector<const Type*> GetRequiredComponents() const { return {}; }
    /// Called whenever a `PlayerEntities` registry is created, so possibly more than once.
    virtual void OnInit() {}
    virtual void OnUpdate() {}

    /// The data objects of all existing entities.
    const std::vector<ComponentData*>& Objects() const { return objects; }
    /// The settings used for folders that don't define any for this kind.
    ComponentSettings& DefaultSettings();

    /// Advances by one frame. The per-second update runs at most once per call and receives all the accumulated time;
    /// one second is then subtracted from the accumulator.
    void Update(double seconds);
    /// Like `Update`, but always runs the per-second update.
    void ForceUpdate(double seconds);

private:
    friend class ComponentData;

    void Subscribe(ComponentData& data);
    void Unsubscribe(ComponentData& data);

    std::vector<ComponentData*> objects, listUpdateFrame, listUpdateSecond;
    double timer = 0;
    Shared<ComponentSettings> defaultSettings;
};

/// Base class for the component settings that all records in a database folder share.
class ComponentSettings : public Counted {
public:
    static void Describe(TypeBuilder<ComponentSettings>& type);
};

/// Base class for per-entity component data. The record holds the designer's values, and each entity gets a copy.
class ComponentData : public Counted, public ISerializable<> {
public:
    static void Describe(TypeBuilder<ComponentData>& type);
    ~ComponentData() override;

    ComponentController& Owner() const { return *owner; }
    /// The settings of the record's folder, or the defaults if the folder defines none.
    const ComponentSettings& Settings() const { return *settings; }
    const Ref<EntityData>& Data() const { return data; }
    /// The owning entity, or null if this object belongs to a record.
    const Ref<EntityBase>& Entity() const { return entity; }
    bool IsInstancedData() const { return static_cast<bool>(entity); }
    /// The entity's view object, or null while the entity is not shown.
    const Ref<SceneObject>& View() const { return view; }
    template<class T>
    Ref<T> GetComponent() const {
        return view ? view->FindBelow<T>(Search::All) : nullptr;
    }

    virtual void OnInit() {}
    virtual void OnDestroy() {}
    virtual void UpdateFrame() {}
    /// Called about once per second with the accumulated time in seconds.
    virtual void UpdateSecond(double) {}
    /// Overrides must call the base first.
    virtual void OnViewEnable(SceneObject& shown);
    virtual void OnViewDisable() { view = nullptr; }
    virtual void OnStateChanged(EntityState) {}

    /// Returns null if there is nothing to save.
    Shared<JsonObject> Serialize() const override { return nullptr; }
    void Deserialize(const Shared<JsonObject>&) override {}

private:
    friend class ComponentController;
    friend class EntityBase;
    friend class EntityData;

    /// Returns an initialised copy of this object for `owningEntity`.
    Shared<ComponentData> MakeFor(EntityBase& owningEntity);
    void Destroy();

    Ref<ComponentController> owner;
    Ref<ComponentSettings> settings;
    Ref<EntityData> data;
    Ref<EntityBase> entity;
    Ref<SceneObject> view;
    bool isSubscribed = false;
};

/// Typed base class for controllers, for example `ComponentControllerOf<ComponentSettings, ComponentShopData>`.
template<class TSettings, class TData>
class ComponentControllerOf : public ComponentController {
public:
    const Type& GetSettingsType() const override { return Type::Of<TSettings>(); }
    const Type& GetDataType() const override { return Type::Of<TData>(); }
};

/// Typed base class for component data.
template<class TController, class TSettings = ComponentSettings>
class ComponentDataOf : public ComponentData {
public:
    TController& Owner() const { return static_cast<TController&>(ComponentData::Owner()); }
    const TSettings& Settings() const { return static_cast<const TSettings&>(ComponentData::Settings()); }
};

}  // namespace Tolvar::SDK
