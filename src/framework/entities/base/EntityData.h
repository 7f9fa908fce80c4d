#pragma once

#include "core/database/Database.h"
#include "core/Interfaces.h"
#include "entities/components/ComponentController.h"

namespace Engine {
class Template;
}

namespace Tolvar::SDK {

/// The data or settings of some kinds of components, in data files by the short names of these:
/// `{ "MAP": { "size": [3, 1, 2] } }`.
class ComponentDataList : public std::vector<Shared<ComponentData>> {};
class ComponentSettingsList : public std::vector<Shared<ComponentSettings>> {};

/// What holds for all entities of a folder.
class EntityCategorySettings final : public DatabaseSettings {
public:
    static void Describe(TypeBuilder<EntityCategorySettings>& type);

    ComponentSettingsList ComponentSettings;
    /// The class of records that name none.
    const Type* CustomBehaviour = nullptr;
    std::string Notification;
    std::string PaymentTag = "craft";
};

/// One kind of entity: a bakery, a cow, a pine.
class EntityData final : public DatabaseEntryOf<EntityCategorySettings>, public ILeveled {
public:
    static void Describe(TypeBuilder<EntityData>& type);
    EntityData();
    ~EntityData() override;

    /// From which it is available: the lowest of its parts'. Negative when it never is; 100 when no part tells.
    int Level() const override { return level; }
    const Ref<Sprite>& IconGUI() const { return iconGUI ? iconGUI : Icon(); }
    /// The key of its name.
    const std::string& Title() const { return title.empty() ? Name() : title; }
    const Ref<Template>& ViewTemplate() const { return viewTemplate; }
    /// The class of its entities.
    const Type& GetBehaviour() const;
    /// The entity whose fields all others start with.
    const Shared<EntityBase>& SerializedBahaviour() const { return behaviour; }

    /// One for each kind.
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

    // As designers wrote them.
    Ref<Sprite> iconGUI;
    std::string title;
    Ref<Template> viewTemplate;
    Shared<EntityBase> ownBehaviour;
    ComponentDataList ownData;

    // With what they left out.
    Shared<EntityBase> behaviour;
    ComponentDataList dataList;
    int level = Unleveled;
};

/// All kinds of entities.
class EntityDatabase final : public DatabaseOf<EntityDatabase, EntityData> {
public:
    static void Describe(TypeBuilder<EntityDatabase>& type);

    /// Those whose entities are of this class or derive from it.
    std::vector<Ref<EntityData>> GetByBehaviour(const Type& type) const;
    template<class T>
    std::vector<Ref<EntityData>> GetByBehaviour() const {
        return GetByBehaviour(Type::Of<T>());
    }

    void OnFilled() override;
};

}  // namespace Tolvar::SDK
