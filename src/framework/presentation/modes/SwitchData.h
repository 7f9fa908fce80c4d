#pragma once

#include "core/Core.h"
#include "engine/objects/Shared.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// One change that a mode makes.
class ISwitchData : public Counted {
public:
    /// Applies the change. `isDefault` is true when it is part of the default state, which is applied before every
    /// mode.
    virtual void Apply(bool isDefault) = 0;
    /// Returns whether the entry is applied again when the current mode is set a second time.
    virtual bool AlwaysUpdate() const { return false; }
    /// Returns the default-state entry that undoes this one: either this entry itself or a snapshot of its target.
    /// Returns none if there is nothing to undo.
    virtual Shared<ISwitchData> GetDefault() { return nullptr; }
    /// Returns whether the other one does the same to the same target.
    virtual bool Equals(const ISwitchData& other) const = 0;
};

/// The CRTP base of an entry class T, which must describe its fields, implement Apply and define `bool operator==(const
/// T&) const = default;`. Register T so that data files can name it.
template<class T>
class SwitchData : public ISwitchData {
public:
    bool Equals(const ISwitchData& other) const final {
        const auto* same = dynamic_cast<const T*>(&other);
        return same != nullptr && static_cast<const T&>(*this) == *same;
    }

private:
    // The base has no fields, so T's defaulted comparison covers only its own.
    friend bool operator==(const SwitchData&, const SwitchData&) { return true; }
};

}  // namespace Tolvar::SDK
