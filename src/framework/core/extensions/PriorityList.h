#pragma once

#include <stdexcept>
#include <vector>

#include "core/extensions/ExList.h"
#include "core/runtime/DelayPriority.h"

namespace Tolvar::SDK {

/// A list ordered from the highest priority to the lowest, and by time of adding within a priority. Bad indices throw.
template<class T>
class PriorityList {
public:
    int Count() const { return static_cast<int>(elements.size()); }
    auto begin() const { return elements.begin(); }
    auto end() const { return elements.end(); }
    T& operator[](int index) { return elements.at(index); }
    const T& operator[](int index) const { return elements.at(index); }
    DelayPriority GetPriority(int index) const { return priorities.at(index); }

    void Add(T element, DelayPriority priority = DelayPriority::Normal) {
        InsertAt(std::ranges::upper_bound(priorities, priority, std::greater()) - priorities.begin(),
                 std::move(element), priority);
    }
    /// Inserts before the element at `index`, with its priority.
    void Insert(int index, T element) {
        InsertAt(index, std::move(element),
                 index == 0 && elements.empty() ? DelayPriority::Normal : GetPriority(index));
    }

    /// IndexOf and Remove find the last equal element.
    int IndexOf(const T& element) const { return ExList::IndexOf(elements, element); }
    bool Contains(const T& element) const { return IndexOf(element) >= 0; }
    bool Remove(const T& element) {
        const int index = IndexOf(element);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    void RemoveAt(int index) {
        if (!ExList::IsInRange(elements, index)) throw std::out_of_range("PriorityList::RemoveAt");
        elements.erase(elements.begin() + index);
        priorities.erase(priorities.begin() + index);
    }
    void Clear() { *this = {}; }

private:
    void InsertAt(std::ptrdiff_t index, T element, DelayPriority priority) {
        elements.insert(elements.begin() + index, std::move(element));
        priorities.insert(priorities.begin() + index, priority);
    }

    std::vector<T> elements;
    std::vector<DelayPriority> priorities;
};

}  // namespace Tolvar::SDK
