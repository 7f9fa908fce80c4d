#pragma once

#include "engine/input/PointerEvent.h"
#include "gui/binding/BDValues.h"
#include "gui/binding/BindText.h"
#include "gui/lists/IBindableViewModel.h"

namespace Tolvar::SDK {

/// Types the bound string out character by character; a tap completes it. The string is typed as it is, so bind it to
/// text that is already translated.
class BindTextAnimated final : public BindText, public IPointerClick, public IViewModel {
public:
    static void Describe(TypeBuilder<BindTextAnimated>& type);

    /// True once the whole text is shown.
    BDBool AnimationFinished;

    /// Completes the text at the next step.
    void Skip() { skip = true; }
    void OnPointerClick(PointerEvent&) override { Skip(); }

private:
    void Render() override;
    Routine<> TypeOut(std::string text);

    float tickDelay = 0.04f;  // seconds per character
    int trailLength = 1;      // the number of half-transparent characters ahead of the typed ones

    RoutineRef<> routine;
    bool skip = false;
};

}  // namespace Tolvar::SDK
