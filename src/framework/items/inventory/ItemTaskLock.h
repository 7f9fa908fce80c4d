#pragma once

#include "core/runtime/Condition.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class ItemData;

/// Blocks the production of items, and therefore their use in tasks, until a condition is met.
class ItemTaskLock final : public Component {
public:
    static void Describe(TypeBuilder<ItemTaskLock>& type);

    struct ItemLock {
        static void Describe(TypeBuilder<ItemLock>& type);

        std::vector<Ref<ItemData>> itemList;
        Shared<ICondition> condition;

        bool IsLocked(const ItemData& data) const;
    };

    void OnCreate() override;
    void OnDestroy() override;

private:
    void CheckLock(const ItemData& data, bool& isLocked) const;

    std::vector<ItemLock> locks;
};

}  // namespace Tolvar::SDK
