#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A row of a PooledScrollPanel. It shows one element of the list after the other, so OnShow fills it from its Data.
class IPooledScrollPanelItem {
public:
    virtual ~IPooledScrollPanelItem() = default;

    virtual const Value& Data() const = 0;
    virtual void SetData(const Value& data) = 0;
    /// It has its data and its place.
    virtual void OnShow() {}
    /// It still has its data.
    virtual void OnHide() {}
};

/// The base of rows that are nothing else.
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
