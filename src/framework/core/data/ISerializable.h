#pragma once

#include "core/data/JsonObject.h"

namespace Tolvar::SDK {

/// A record that can be saved as a value, in practice a JSON object. Serialize returns none if there is nothing to
/// save.
template<class T = JsonObject>
class ISerializable {
public:
    virtual ~ISerializable() = default;
    virtual Shared<T> Serialize() const = 0;
    virtual void Deserialize(const Shared<T>& saved) = 0;
};

}  // namespace Tolvar::SDK
