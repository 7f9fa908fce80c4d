#pragma once

#include <string>

#include "core/data/ISerializable.h"
#include "engine/types/TypeBuilder.h"

namespace Tolvar::SDK {

class EntityCompanion;

/// Marks a field that the designer tools edit as a list of pet states. It has no effect at run time.
struct CompanionStateAttribute {};

/// One phase in the cycle of a pet, such as being hungry or preparing a present.
class CompanionState : public Counted, public ISerializable<> {
public:
    static void Describe(TypeBuilder<CompanionState>& type);

    /// Returns the designer's name, or else the class name without "State". Saves and window routes use it.
    const std::string& Name() const;
    const Ref<EntityCompanion>& Owner() const { return owner; }

protected:
    friend class EntityCompanion;

    virtual void Activate() = 0;
    virtual void Deactivate() = 0;
    /// Called on the active state once the pet has been restored, whether or not the state had a saved record.
    virtual void OnRestored() {}

private:
    mutable std::string name;
    Ref<EntityCompanion> owner;
};

}  // namespace Tolvar::SDK
