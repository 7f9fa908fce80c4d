#pragma once

#include "core/Core.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// Something whose properties bound views show.
class IViewModel {
public:
    virtual ~IViewModel() = default;
};

/// Shows whatever it is given, as far as it knows how: a sprite, an item, a record.
class IBindableViewModel : public IViewModel {
public:
    virtual const Value& DataContext() const = 0;
    virtual void SetDataContext(const Value& data) = 0;
};

}  // namespace Tolvar::SDK
