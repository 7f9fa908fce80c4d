#pragma once

#include <typeinfo>

#include "gui/binding/BoxedData.h"
#include "gui/lists/GUIItem.h"
#include "gui/lists/IBindableViewModel.h"

namespace Tolvar::SDK {

class BDBool;

/// A list item that animates its disappearance.
class IGUIItemAnimation {
public:
    virtual ~IGUIItemAnimation() = default;
    /// Returns the routine that plays the animation, or nothing to disappear at once.
    virtual std::optional<Routine<>> GetHideAnimation() = 0;
};

/// A list item that reports whether its animation has finished.
class IBindingAnimated {
public:
    virtual ~IBindingAnimated() = default;
    virtual BDBool& AnimationFinished() = 0;
};

/// A list item that shows one element of a `BDList<T>`. Subclasses implement ApplyData.
template<class T>
class BindableGUIItem : public GUIItem, public IBindableViewModel {
public:
    static void Describe(TypeBuilder<BindableGUIItem>& type) { type.template Base<GUIItem>(); }

    using GUIItem::Init;
    void Init(T newData) {
        OnBeforeApplyData(data, newData);
        data = std::move(newData);
        dataContext = BoxData(data);
        GUIItem::Init();
        ApplyData(data);
    }
    const T& Data() const { return data; }

    const Value& DataContext() const final { return dataContext; }
    /// Throws std::bad_cast unless `boxed` is none or a T.
    void SetDataContext(const Value& boxed) final {
        std::optional<T> unboxed = boxed.IsNone() ? T() : UnboxData<T>(boxed);
        if (!unboxed) throw std::bad_cast();
        Init(*std::move(unboxed));
    }

protected:
    virtual void ApplyData(const T& shown) = 0;
    virtual void OnBeforeApplyData(const T& /*previous*/, const T& /*next*/) {}

private:
    T data{};
    Value dataContext;
};

}  // namespace Tolvar::SDK
