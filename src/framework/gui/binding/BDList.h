#pragma once

#include <algorithm>
#include <vector>

#include "engine/values/ValueList.h"
#include "gui/binding/BindingDataType.h"

namespace Tolvar::SDK {

/// One change of an observable list. `index` is the position of the element concerned, after the change.
struct CollectionChange {
    enum class Kind { Add, Remove, Replace, Move, Reset };

    Kind kind;
    int index = -1;
};

/// A list of any element type that reports its changes.
class IObservableList : public Counted {
public:
    Event<CollectionChange> OnCollectionChanged;

    virtual int Count() const = 0;
    virtual Value BoxedAt(int index) const = 0;
};

template<class T>
class ObservableList final : public IObservableList {
public:
    ObservableList() = default;
    explicit ObservableList(std::vector<T> initial) : elements(std::move(initial)) {}

    int Count() const override { return static_cast<int>(elements.size()); }
    Value BoxedAt(int index) const override { return BoxData((*this)[index]); }
    const std::vector<T>& Elements() const { return elements; }
    /// This and all other methods throw std::out_of_range for an invalid index.
    const T& operator[](int index) const { return elements.at(static_cast<size_t>(index)); }

    void Add(T element) { Insert(Count(), std::move(element)); }
    void Insert(int index, T element) {
        elements.insert(index == Count() ? elements.end() : At(index), std::move(element));
        OnCollectionChanged.Raise({Kind::Add, index});
    }
    void Set(int index, T element) {
        *At(index) = std::move(element);
        OnCollectionChanged.Raise({Kind::Replace, index});
    }
    void Move(int from, int to) {
        const auto source = At(from), target = At(to);
        from < to ? std::rotate(source, source + 1, target + 1) : std::rotate(target, source, source + 1);
        OnCollectionChanged.Raise({Kind::Move, to});
    }
    void RemoveAt(int index) {
        elements.erase(At(index));
        OnCollectionChanged.Raise({Kind::Remove, index});
    }
    /// Removes the first equal element. Returns false if there is none.
    bool Remove(const T& element) {
        const auto found = std::find(elements.begin(), elements.end(), element);
        if (found == elements.end()) return false;
        RemoveAt(static_cast<int>(found - elements.begin()));
        return true;
    }
    void Clear() {
        elements.clear();
        OnCollectionChanged.Raise({Kind::Reset});
    }

private:
    using Kind = CollectionChange::Kind;

    auto At(int index) { return elements.begin() + (&(*this)[index] - elements.data()); }

    std::vector<T> elements;
};

/// Marks the observables that hold a list.
class IBDList {
protected:
    ~IBDList() = default;
};

/// An observable list, shown by a BindGUIList. Changes of its elements are reported by the list itself; they also raise
/// OnChanged once a list has been assigned with SetValue or Refresh has been called.
template<class T>
class BDList final : public BindingDataType<Shared<ObservableList<T>>>, public IBDList {
    using Held = Shared<ObservableList<T>>;

public:
    BDList() : BindingDataType<Held>(MakeShared<ObservableList<T>>()) {}

    void SetValue(Held list) override {
        if (this->Value()) this->Value()->OnCollectionChanged.template Remove<&BDList::CheckChanged>(this);
        if (list) list->OnCollectionChanged.template Add<&BDList::CheckChanged>(this);
        BindingDataType<Held>::SetValue(std::move(list));
    }

    int Count() const { return this->Value()->Count(); }
    const std::vector<T>& Elements() const { return this->Value()->Elements(); }
    const T& operator[](int index) const { return (*this->Value())[index]; }

    void Add(T element) { this->Value()->Add(std::move(element)); }
    bool Remove(const T& element) { return this->Value()->Remove(element); }
    void Clear() {
        if (Count() > 0) this->Value()->Clear();
    }
    /// Clears the list, then appends `elements` one by one.
    void Replace(std::vector<T> elements) {
        this->Value()->Clear();
        for (T& element : elements) Add(std::move(element));
    }

private:
    void CheckChanged() { this->OnChanged.Raise(); }
};

/// An observable array. It reports only its replacement, not changes of its elements.
using BDArray = BindingDataType<Shared<ValueList>>;

/// Returns the elements of an observable list or array, or nothing if `boxed` is neither.
std::optional<std::vector<Value>> ElementsOf(const Value& boxed);

}  // namespace Tolvar::SDK
