#pragma once

#include <utility>

namespace Tolvar::SDK {

/// Gives a variable another value, and restores the previous one when the scope ends.
template<class T>
class Restored {
public:
    Restored(T& changed, T meanwhile) : variable(changed), before(std::exchange(changed, meanwhile)) {}
    Restored(const Restored&) = delete;
    Restored& operator=(const Restored&) = delete;
    ~Restored() { variable = before; }

private:
    T& variable;
    T before;
};

}  // namespace Tolvar::SDK
