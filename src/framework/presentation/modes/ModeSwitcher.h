#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/events/Event.h"
#include "engine/scene/Component.h"
#include "presentation/modes/SwitchData.h"

namespace Tolvar::SDK {

/// Switches between several looks of a group of objects, such as a card that is empty, ready or selected. A mode lists
/// only its differences from the default state. Nothing is applied until a mode is set.
class ModeSwitcher : public Component {
public:
    static void Describe(TypeBuilder<ModeSwitcher>& type);

    /// Returns the current mode: initially 0, and -1 after ResetMode.
    int Mode() const { return mode; }
    /// Applies a mode. Setting the current mode again only refreshes its texts and animations.
    void SetMode(int index);
    template<class E>
        requires std::is_enum_v<E>
    void SetMode(E newMode) {
        SetMode(static_cast<int>(newMode));
    }
    /// Applies the mode with this name. Returns false and changes nothing if there is none.
    bool SetMode(std::string_view name);
    /// Raised whenever a mode is set, even if it is already current or doesn't exist.
    Event<int> OnSetMode;

    int Count() const { return static_cast<int>(modes.size()); }
    /// Returns the index of the mode with this name, or -1.
    int ModeIndex(std::string_view name) const;
    /// Applies the whole mode once more.
    void Refresh() { Apply(false); }
    /// Forgets the current mode, so that the next one is applied in full.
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
    std::optional<Entries> defaultState;  // if unset, captured from the targets before the first mode is applied

    int mode = 0;
    bool isApplied = false;
};

}  // namespace Tolvar::SDK
