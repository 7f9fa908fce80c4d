#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A row of a PooledScrollPanel. Rows are reused for different elements, so OnShow must fill the row from its Data.
class IPooledScrollPanelItem {
public:
    virtual ~IPooledScrollPanelItem() = default;

    virtual const Value& Data() const = 0;
    virtual void SetData(const Value& data) = 0;
    /// Called after the row's data and position have been set.
    virtual void OnShow() {}
    /// Called before the row is released, while its data is still set.
    virtual void OnHide() {}
};

/// Base class for rows that need no other base.
class PooledScrollPanelItem : public Component, public IPooledScrollPanelItem {
public:
    static void Describe(TypeBuilder<PooledScrollPanelItem>& type) {
        type.Name("PooledScrollPanelItem").Base<Component>();
    }

    const Value& Data() const override { return data; }
    void SetData(const Value& newData) override { data = newData; }

private:
    Value data;
};

}  // namespace Tolvar::SDK
