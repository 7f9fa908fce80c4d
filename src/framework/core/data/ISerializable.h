#pragma once

#include "core/data/JsonObject.h"

namespace Tolvar::SDK {

/// A record that saves itself as a value, in this game always a JSON object. None stands for nothing to save.
template<class T = JsonObject>
class ISerializable {
public:
    virtual ~ISerializable() = default;
    virtual Shared<T> Serialize() const = 0;
    virtual void Deserialize(const Shared<T>& saved) = 0;
};

}  // namespace Tolvar::SDK
