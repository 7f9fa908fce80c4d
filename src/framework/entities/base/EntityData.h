#pragma once

#include "core/data/TypeSerialized.h"
#include "core/database/Database.h"
#include "core/Interfaces.h"
#include "entities/components/ComponentController.h"

namespace Engine {
class Template;
}

namespace Tolvar::SDK {

/// Lists of component data or settings. Data files key them by the component's short name: `{ "MAP": { "size": [3, 1,
/// 2] } }`.
class ComponentDataList : public std::vector<Shared<ComponentData>> {};
class ComponentSettingsList : public std::vector<Shared<ComponentSettings>> {};

/// Settings shared by all entity records in a database folder.
class EntityCategorySettings final : public DatabaseSettings {
public:
    static void Describe(TypeBuilder<EntityCategorySettings>& type);

    ComponentSettingsList ComponentSettings;
    /// The entity class used for records that don't specify a `behaviour`.
    TypeSerialized CustomBehaviour = nullptr;
    std::string Notification;
    std::string PaymentTag = "craft";
};

/// The database record that defines one kind of entity, such as a bakery, a cow or a pine.
class EntityData final : public DatabaseEntryOf<EntityCategorySettings>, public ILeveled {
public:
    static void Describe(TypeBuilder<EntityData>& type);
    EntityData();
    ~EntityData() override;

    /// Returns the player level that unlocks the entity: the lowest level among its components. The result is negative
    /// if it never unlocks, and 100 if no component specifies a level.
    int Level() const override { return level; }
    const Ref<Sprite>& IconGUI() const { return iconGUI ? iconGUI : Icon(); }
    /// The localisation key of the display name.
    const std::string& Title() const { return title.empty() ? Name() : title; }
    const Ref<Template>& ViewTemplate() const { return viewTemplate; }
    /// Returns the `EntityBase` subclass that is instantiated for this record.
    const Type& GetBehaviour() const;
    /// The prototype from which new entities copy their initial field values.
    const Shared<EntityBase>& SerializedBahaviour() const { return behaviour; }

    /// Holds one data object for each kind of component.
    const ComponentDataList& DataList() const { return dataList; }
    template<class T>
    Ref<T> GetData() const {
        for (const Shared<ComponentData>& data : dataList) {
            if (T* found = dynamic_cast<T*>(data.Get())) return found;
        }
        return nullptr;
    }

private:
    friend class EntityDatabase;

    static constexpr int Unleveled = 100;

    void Complete();

    // The values as read from the data file.
    Ref<Sprite> iconGUI;
    std::string title;
    Ref<Template> viewTemplate;
    Shared<EntityBase> ownBehaviour;
    ComponentDataList ownData;

    // The same values, completed with defaults.
    Shared<EntityBase> behaviour;
    ComponentDataList dataList;
    int level = Unleveled;
};

/// The database of all entity records.
class EntityDatabase final : public DatabaseOf<EntityDatabase, EntityData> {
public:
    static void Describe(TypeBuilder<EntityDatabase>& type);

    /// Returns the records whose entity class is `type` or a subclass of it.
    std::vector<Ref<EntityData>> GetByBehaviour(const Type& type) const;
    template<class T>
    std::vector<Ref<EntityData>> GetByBehaviour() const {
        return GetByBehaviour(Type::Of<T>());
    }

    void OnFilled() override;
};

}  // namespace Tolvar::SDK
