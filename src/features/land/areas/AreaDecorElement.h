#pragma once

#include "land/areas/Area.h"

namespace Tolvar::SDK {

/// Shows or hides its object depending on the state of some areas. The object must start active.
class AreaDecorElement final : public Component {
public:
    /// A negative mode shows the object exactly when the positive one would hide it.
    enum class ShowMode {
        ShowWhenClosed = 0,
        ShowWhenOpenable = 1,
        ShowAlways = 2,
        ShowWhenAllClosed = 3,
        ShowWhenAnyClosed = 4,
        ShowWhenAnyOpenable = 5,
        ShowWhenAllOpenable = 6,
        ShowWhenAllSameUnlockedState = 7,
        HideAlways = -2,
        HideWhenAllClosed = -3,
        HideWhenAnyClosed = -4,
        HideWhenAnyOpenable = -5,
        HideWhenAllOpenable = -6,
        HideWhenAllSameUnlockedState = -7
    };

    static void Describe(TypeBuilder<AreaDecorElement>& type);

    std::vector<Ref<Area>> Dependencies;
    ShowMode Mode = ShowMode::ShowWhenAnyClosed;

    /// Applies the mode now.
    void Check();

    void OnCreate() override;

private:
    bool Holds(ShowMode rule) const;
};

}  // namespace Tolvar::SDK
