#include "engine/animation/Animated.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/time/Time.h"

namespace Engine {

void Animated::OnEnable() {
    NoteBeginning();
    running[static_cast<size_t>(turn)].push_back(this);
}

void Animated::NoteBeginning() { frameOfBeginning = Time::FrameNumber(); }

// The slot is kept, because the list may be being iterated.
void Animated::OnDisable() {
    std::ranges::replace(running[static_cast<size_t>(turn)], this, static_cast<Animated*>(nullptr));
}

void Animated::AnimateAll() {
    for (std::vector<Animated*>& list : running) {
        std::erase(list, nullptr);
        const size_t count = list.size();  // components added meanwhile start in the next frame
        for (size_t i = 0; i < count; ++i) {
            Animated* animated = list[i];
            if (animated == nullptr) continue;
            const double seconds = animated->frameOfBeginning == Time::FrameNumber() ? 0 : Time::Delta();
            Guard(animated, [&] { animated->Animate(seconds); });
        }
    }
}

}  // namespace Engine
