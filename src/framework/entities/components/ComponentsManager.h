#pragma once

#include "entities/components/ComponentController.h"

namespace Tolvar::SDK {

/// All kinds of components: one controller of each registered class, in the order of the lists in Types.cpp.
class ComponentsManager {
public:
    static const std::vector<Shared<ComponentController>>& GetComponents();
    template<class T>
    static T& GetComponent() {
        return static_cast<T&>(GetComponent(Type::Of<T>()));
    }
    /// Null when there is none of this short name.
    static ComponentController* Find(std::string_view nameShort);

private:
    static ComponentController& GetComponent(const Type& type);
};

}  // namespace Tolvar::SDK
