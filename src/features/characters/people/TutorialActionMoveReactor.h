#pragma once

namespace Tolvar::SDK {

/// Implemented by entities that need to know when TutorialActionMove takes over their walking and when it hands it
/// back.
class TutorialActionMoveReactor {
public:
    virtual ~TutorialActionMoveReactor() = default;

    virtual void TutorialMoveBegin() = 0;
    virtual void TutorialMoveEnd() = 0;
};

}  // namespace Tolvar::SDK
