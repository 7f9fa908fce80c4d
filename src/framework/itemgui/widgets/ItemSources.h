#pragma once

#include "engine/scene/Component.h"
#include "entities/components/CustomComponent.h"
#include "itemgui/widgets/ExItems.h"

namespace Tolvar::SDK {

/// Declares the entities of a record to be a source of some item.
struct EntityMark {
    static void Describe(TypeBuilder<EntityMark>& type);

    /// Returns null if there is no such record.
    Ref<EntityData> Target() const;

    int target = -1;  // the id of the entity record
    ExItems::ProducerType Mark = ExItems::ProducerType::Entity;
};

/// Lists sources of items that ExItems can't find by itself. The marks are added each time the component is created
/// and are never removed, so it belongs in a scene that is loaded only once.
class ShowMeSettings final : public Component {
public:
    static void Describe(TypeBuilder<ShowMeSettings>& type);
    static void Reset();

    static const std::vector<EntityMark>& GetMarks(int itemId);
    /// Returns the records that are marked as a source of any of these types.
    static std::vector<Ref<EntityData>> GetMarks(int itemId, ExItems::ProducerType type);
    /// Returns the id of the first item that has a mark for this record, or -1.
    static int GetItemByEntity(const EntityData& entity);

    void OnCreate() override;

private:
    struct ItemSetting {
        static void Describe(TypeBuilder<ItemSetting>& type);

        int Item = -1;
        EntityMark Mark;
    };

    std::vector<ItemSetting> settings;
};

/// Makes its entity count as a source of the listed items when nothing on the map produces them.
class CCProducerLabel final : public CustomComponent {
public:
    static void Describe(TypeBuilder<CCProducerLabel>& type);

    const std::vector<Ref<ItemData>>& Products() const { return products; }

    // The list is designer data, so saves don't hold it.
    Shared<JsonObject> Serialize() const override { return MakeShared<JsonObject>(); }
    void Deserialize(const Shared<JsonObject>&) override {}

private:
    std::vector<Ref<ItemData>> products;
};

/// Does the same as CCProducerLabel for an object that isn't an entity, such as the ferry to the scene where the items
/// are found.
class ProducerLabel final : public Component {
public:
    static void Describe(TypeBuilder<ProducerLabel>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void AddTo(ExItems::ProducerSearch& search);

    std::vector<Ref<ItemData>> products;
};

}  // namespace Tolvar::SDK
