#pragma once

#include <concepts>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace Engine {

/// A vector for game code: an invalid index throws instead of crashing. Loop over it by index if the body adds or
/// removes elements.
template<class T>
class List : public std::vector<T> {
public:
    using std::vector<T>::vector;

    int Count() const { return static_cast<int>(this->size()); }

    T& operator[](std::integral auto index) { return std::vector<T>::operator[](Checked(index)); }
    const T& operator[](std::integral auto index) const { return std::vector<T>::operator[](Checked(index)); }

private:
    static_assert(!std::same_as<T, bool>, "a vector of bool holds no bools: take char or an enumeration");

    size_t Checked(std::integral auto index) const {
        if (std::cmp_less(index, 0) || std::cmp_greater_equal(index, this->size())) {
            throw std::out_of_range("There is no item " + std::to_string(index) + " in a list of " +
                                    std::to_string(this->size()));
        }
        return static_cast<size_t>(index);
    }
};

}  // namespace Engine
