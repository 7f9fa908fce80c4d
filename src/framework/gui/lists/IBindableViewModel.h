#pragma once

#include "core/Core.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// An object whose properties are displayed by bound views.
class IViewModel {
public:
    virtual ~IViewModel() = default;
};

/// A view model that accepts any value and displays the kinds it supports, such as a sprite, item or record.
class IBindableViewModel : public IViewModel {
public:
    virtual const Value& DataContext() const = 0;
    virtual void SetDataContext(const Value& data) = 0;
};

}  // namespace Tolvar::SDK
