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

/// One kind of component that every entity has: its place on the map, its production, its price. There is a single
/// controller for each kind. It knows the two classes that go with it, and updates the entities that ask for it.
///
/// Designers write, in the record of an entity, `"components": { "MAP": { "size": [3, 1, 2] } }`, and in the settings
/// of a folder `"componentSettings": { "MAP": { "storeable": true } }`.
class ComponentController : public Counted {
public:
    static void Describe(TypeBuilder<ComponentController>& type);

    enum UpdateEvent { Noone = 0, PerFrame = 1, PerSecond = 2 };

    /// Its key in records and saves, which never changes.
    virtual std::string_view NameShort() const = 0;
    virtual std::string_view NameFull() const = 0;
    virtual const Type& GetSettingsType() const = 0;
    virtual const Type& GetDataType() const = 0;
    /// Which updates the data get.
    virtual int Updates() const { return Noone; }
    /// Parts that every view gets.
    virtual std::vector<const Type*> GetRequiredComponents() const { return {}; }
    /// A registry of entities begins; there may be several.
    virtual void OnInit() {}
    virtual void OnUpdate() {}

    /// Those of living entities.
    const std::vector<ComponentData*>& Objects() const { return objects; }
    /// Of folders that say nothing of this kind.
    ComponentSettings& DefaultSettings();

    /// One frame. The updates of each second come in it at most once, with all the time that has gathered; then one
    /// second of that is taken off.
    void Update(double seconds);
    /// With the updates of a second.
    void ForceUpdate(double seconds);

private:
    friend class ComponentData;

    void Subscribe(ComponentData& data);
    void Unsubscribe(ComponentData& data);

    std::vector<ComponentData*> objects, listUpdateFrame, listUpdateSecond;
    double timer = 0;
    Shared<ComponentSettings> defaultSettings;
};

/// What all records of a folder share of a kind.
class ComponentSettings : public Counted {
public:
    static void Describe(TypeBuilder<ComponentSettings>& type);
};

/// What one entity has of a kind: first what designers wrote in its record, then its own copy of that.
class ComponentData : public Counted, public ISerializable<> {
public:
    static void Describe(TypeBuilder<ComponentData>& type);
    ~ComponentData() override;

    ComponentController& Owner() const { return *owner; }
    /// Of the record's folder; defaults when it has none.
    const ComponentSettings& Settings() const { return *settings; }
    const Ref<EntityData>& Data() const { return data; }
    /// None in a record.
    const Ref<EntityBase>& Entity() const { return entity; }
    bool IsInstancedData() const { return static_cast<bool>(entity); }
    /// The object in the scene, while it is shown.
    const Ref<SceneObject>& View() const { return view; }
    template<class T>
    Ref<T> GetComponent() const {
        return view ? view->FindBelow<T>(Search::All) : nullptr;
    }

    virtual void OnInit() {}
    virtual void OnDestroy() {}
    virtual void UpdateFrame() {}
    /// With the seconds that have gathered.
    virtual void UpdateSecond(double) {}
    /// Heirs call the base first.
    virtual void OnViewEnable(SceneObject& shown);
    virtual void OnViewDisable() { view = nullptr; }
    virtual void OnStateChanged(EntityState) {}

    /// None when there is nothing to save.
    Shared<JsonObject> Serialize() const override { return nullptr; }
    void Deserialize(const Shared<JsonObject>&) override {}

private:
    friend class ComponentController;
    friend class EntityBase;
    friend class EntityData;

    /// A copy for an entity, told that it has begun.
    Shared<ComponentData> MakeFor(EntityBase& owningEntity);
    void Destroy();

    Ref<ComponentController> owner;
    Ref<ComponentSettings> settings;
    Ref<EntityData> data;
    Ref<EntityBase> entity;
    Ref<SceneObject> view;
    bool isSubscribed = false;
};

/// The base of each kind: `class ComponentShop final : public ComponentControllerOf<ComponentShopSettings,
/// ComponentShopData>`.
template<class TSettings, class TData>
class ComponentControllerOf : public ComponentController {
public:
    const Type& GetSettingsType() const override { return Type::Of<TSettings>(); }
    const Type& GetDataType() const override { return Type::Of<TData>(); }
};

/// The base of the data of a kind.
template<class TController, class TSettings = ComponentSettings>
class ComponentDataOf : public ComponentData {
public:
    TController& Owner() const { return static_cast<TController&>(ComponentData::Owner()); }
    const TSettings& Settings() const { return static_cast<const TSettings&>(ComponentData::Settings()); }
};

}  // namespace Tolvar::SDK
