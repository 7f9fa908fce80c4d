#pragma once

#include "entities/base/EntityBase.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

class TaskData;
class Unit;

/// A clicker that is a saved entity, usually an animal that roams the open land. A tap pays its group's drop and a
/// generated reward.
class EntityClicker : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityClicker>& type);

    const Ref<TaskData>& TaskGenerator() const { return taskGenerator; }
    /// Generates a task and returns the items that it requests.
    ItemList GetDrop() const;
    /// Pays the generated reward and destroys the entity.
    void Collect();

protected:
    void Init() override;
    void OnViewEnable() override;
    /// Returns true if the tap was accepted.
    virtual bool OnTap(bool isCurrentPlayer);

private:
    Ref<TaskData> taskGenerator;

    Ref<Unit> animal;
};

}  // namespace Tolvar::SDK
