#pragma once

#include "core/Core.h"
#include "engine/objects/Shared.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// One thing that a mode changes, and what becomes of it there.
class ISwitchData : public Counted {
public:
    /// As a part of a mode, or of the default state that comes before every mode.
    virtual void Apply(bool isDefault) = 0;
    /// Whether it applies again when a mode is set that is on already.
    virtual bool AlwaysUpdate() const { return false; }
    /// The entry of the default state that undoes this one: this one itself, or one that holds how its target looks
    /// now. None when nothing is to be undone.
    virtual Shared<ISwitchData> GetDefault() { return nullptr; }
    /// Whether the other one does the same to the same target.
    virtual bool Equals(const ISwitchData& other) const = 0;
};

/// The base of a kind of entry T, which describes its fields, applies them, and compares them:
/// `bool operator==(const T&) const = default;`. Once registered, data files can name it.
template<class T>
class SwitchData : public ISwitchData {
public:
    bool Equals(const ISwitchData& other) const final {
        const auto* same = dynamic_cast<const T*>(&other);
        return same != nullptr && static_cast<const T&>(*this) == *same;
    }

private:
    // Has no fields of its own: what T compares are all there are.
    friend bool operator==(const SwitchData&, const SwitchData&) { return true; }
};

}  // namespace Tolvar::SDK
