#pragma once

#include "entities/components/ComponentController.h"

namespace Tolvar::SDK {

/// Holds one instance of each registered `ComponentController` subclass, in the order of registration in Types.cpp.
class ComponentsManager {
public:
    static const std::vector<Shared<ComponentController>>& GetComponents();
    template<class T>
    static T& GetComponent() {
        return static_cast<T&>(GetComponent(Type::Of<T>()));
    }
    /// Returns the controller with this short name, or null.
    static ComponentController* Find(std::string_view nameShort);

private:
    static ComponentController& GetComponent(const Type& type);
};

}  // namespace Tolvar::SDK
