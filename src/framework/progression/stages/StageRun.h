#pragma once

#include <functional>
#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "core/Core.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

/// State that stages keep beyond their own end, for as long as their root runs. It is released when the run really
/// ends: when the root is stopped, broken off or destroyed, but not when it merely refuses a second begin.
class StageRun {
public:
    StageRun() = default;
    /// A copy of a root starts without a run.
    StageRun(const StageRun&) {}
    StageRun& operator=(const StageRun&) { return *this; }

    /// Calls `undo` when the run ends, later ones first. A second call with the same `key` replaces the first. The
    /// stage may be gone by then, so `undo` should capture what it needs by value.
    void AtEnd(const Ref<const Tracked>& key, std::function<void()> undo);
    /// Drops the function registered under `key` without calling it.
    void Cancel(const Ref<const Tracked>& key);

    /// Returns the run's one object of type T, which is default-constructed on first use and destroyed with the run.
    template<class T>
    T& State() {
        std::shared_ptr<void>& state = states[typeid(T)];
        if (!state) state = std::make_shared<T>();
        return *static_cast<T*>(state.get());
    }

    /// Called by the root.
    void End();

private:
    struct Undo {
        Ref<const Tracked> key;
        std::function<void()> run;
    };

    std::vector<Undo> undos;
    std::unordered_map<std::type_index, std::shared_ptr<void>> states;
};

}  // namespace Tolvar::SDK
