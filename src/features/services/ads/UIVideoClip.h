#pragma once

#include <functional>

#include "gui/windows/WindowBase.h"

namespace Engine {
class Label;
class Rect;
}  // namespace Engine

namespace Tolvar::SDK {

/// The game's own advert: an animation with a countdown, which closes by itself. The player may close it earlier.
class UIVideoClip final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIVideoClip>& type);

    /// Opens the window. When it closes, `onEnd` is told whether the clip ran to its end. Returns false if the clip is
    /// already playing.
    bool Play(std::function<void(bool)> onEnd);

    void OnUpdate() override;

private:
    void OnClose() override;
    void ShowTime() const;

    float duration = 5;
    Ref<Label> countdown;
    Ref<Rect> progress;  // stretched across its parent as the clip plays

    double played = 0;
    std::function<void(bool)> reportEnd;
};

}  // namespace Tolvar::SDK
