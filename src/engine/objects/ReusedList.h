#pragma once

#include <vector>

namespace Engine {

/// An empty vector for one scope. Its memory goes to the next scope that needs such a list, so a step that runs every
/// frame doesn't allocate. Scopes may be nested.
template<class T>
class ReusedList : public std::vector<T> {
public:
    ReusedList() {
        if (spare.empty()) return;
        this->swap(spare.back());
        spare.pop_back();
    }
    explicit ReusedList(const std::vector<T>& source) : ReusedList() { this->assign(source.begin(), source.end()); }
    ReusedList(const ReusedList&) = delete;
    ReusedList& operator=(const ReusedList&) = delete;
    ~ReusedList() {
        this->clear();
        spare.emplace_back().swap(*this);
    }

private:
    static inline std::vector<std::vector<T>> spare;
};

}  // namespace Engine
