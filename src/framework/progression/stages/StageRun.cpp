#include "progression/stages/StageRun.h"

#include "engine/log/Log.h"

namespace Tolvar::SDK {

void StageRun::AtEnd(const Ref<const Tracked>& key, std::function<void()> undo) {
    Cancel(key);
    undos.push_back({key, std::move(undo)});
}

void StageRun::Cancel(const Ref<const Tracked>& key) {
    std::erase_if(undos, [&](const Undo& undo) { return undo.key == key; });
}

// Everything is taken out first, because an undo function may start the next run.
void StageRun::End() {
    const auto endedStates = std::exchange(states, {});
    const std::vector<Undo> ended = std::exchange(undos, {});
    for (size_t i = ended.size(); i-- > 0;) Guard(nullptr, ended[i].run);
}

}  // namespace Tolvar::SDK
