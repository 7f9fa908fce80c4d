#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/events/Event.h"
#include "engine/scene/Component.h"
#include "presentation/modes/SwitchData.h"

namespace Tolvar::SDK {

/// Gives what stands around it one of several looks: a card that is empty, ready or chosen. A mode says only what is
/// different in it; all else is as in the default state. Nothing happens before somebody sets a mode.
class ModeSwitcher : public Component {
public:
    static void Describe(TypeBuilder<ModeSwitcher>& type);

    /// 0 at first, -1 after ResetMode.
    int Mode() const { return mode; }
    /// Setting the one that is on already only brings its texts and animations up to date.
    void SetMode(int index);
    template<class E>
        requires std::is_enum_v<E>
    void SetMode(E newMode) {
        SetMode(static_cast<int>(newMode));
    }
    /// False, and nothing changes, when there is no mode of this name.
    bool SetMode(std::string_view name);
    /// With each mode that is set, also when it was on already, or doesn't exist.
    Event<int> OnSetMode;

    int Count() const { return static_cast<int>(modes.size()); }
    /// -1 when there is none of this name.
    int ModeIndex(std::string_view name) const;
    /// Applies the whole mode once more.
    void Refresh() { Apply(false); }
    /// Forgets which mode is on, so that the next one applies whole.
    void ResetMode() { mode = -1; }

private:
    using Entries = std::vector<Shared<ISwitchData>>;
    struct ObjectArray {
        static void Describe(TypeBuilder<ObjectArray>& type);

        std::string name;
        Entries data;  // of two that change the same thing, the first wins
    };

    void Apply(bool isSoft);
    static void Apply(const Entries& entries, bool isDefault, bool isSoft);
    Entries GetDefaults() const;

    std::vector<ObjectArray> modes;
    std::optional<Entries> defaultState;  // none: all that the modes touch, as it looks before the first of them

    int mode = 0;
    bool isApplied = false;
};

}  // namespace Tolvar::SDK
