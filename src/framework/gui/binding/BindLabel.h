#pragma once

#include "engine/scene/SceneObject.h"
#include "gui/binding/BoundValue.h"

namespace Tolvar::SDK {

/// A component that shows observable values on a target. It renders when it is enabled and after every change, and it
/// costs nothing while it is disabled.
class BoundView : public Component {
public:
    static void Describe(TypeBuilder<BoundView>& type) { type.Base<Component>(); }

    /// Returns one line for each binding below `root` that leads nowhere or to a value of the wrong type. Bindings
    /// without an owner inside `root` are reported only if `root` is a whole scene.
    static std::vector<std::string> FindMistakes(const SceneObject& root, bool isScene);

    // Overrides must call the base.

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual std::vector<IBoundValue*> GetDefinedValues() = 0;
    virtual bool HasTarget() const = 0;
    /// Shows the values on the target, which exists. `isModified` is false for the first render after enabling.
    virtual void RenderValues(bool isModified) = 0;
    /// Renders if there is a target. An exception is logged.
    void TryRender(bool isModified);

private:
    void OnValueChanged() { TryRender(true); }
};

/// A bound view whose target is a TComponent, by default the one on its own object.
template<class TComponent>
class BindLabelBase : public BoundView {
public:
    static void Describe(TypeBuilder<BindLabelBase>& type) {
        type.template Base<BoundView>().Field("target", &BindLabelBase::target);
    }

    void OnCreate() override {
        if constexpr (!std::is_same_v<TComponent, Object>) {
            if (target.Id() == 0) target = Find<TComponent>();
        }
    }

protected:
    bool HasTarget() const final { return static_cast<bool>(target); }

    Ref<TComponent> target;
};

/// A bound view of a single value. Subclasses override Render.
template<class TValue, class TComponent>
class BindLabel : public BindLabelBase<TComponent> {
public:
    static void Describe(TypeBuilder<BindLabel>& type) {
        type.template Base<BindLabelBase<TComponent>>()
            .Field("owner", &BindLabel::owner)
            .Field("path", &BindLabel::key)
            .Field("converter", &BindLabel::converter);
    }

    /// Returns the converted value, or the type's default if it can't be read.
    TValue Value() { return boundValue.Value(); }
    bool GotValue() { return boundValue.IsBound(); }
    IBindingDataType* BindedObject() { return boundValue.BindingData(); }

    void OnFilled() override { boundValue.Set(owner, key, converter); }
    void OnEnable() override {
        boundValue.OnBindingChanged.template Add<&BindLabel::OnBindingChanged>(this);
        BoundView::OnEnable();
    }
    void OnDisable() override {
        boundValue.OnBindingChanged.template Remove<&BindLabel::OnBindingChanged>(this);
        BoundView::OnDisable();
    }

protected:
    virtual void Render() {}
    virtual void OnBindingChanged(IBindingDataType* /*previous*/, IBindingDataType* /*current*/) {}
    void RenderValues(bool) override { Render(); }
    std::vector<IBoundValue*> GetDefinedValues() final { return {&boundValue}; }

private:
    Ref<Component> owner;
    std::string key;
    Shared<BindingConverter> converter;
    BoundValue<TValue> boundValue;
};

template<class TValue, class TComponent>
using DirectBindLabel = BindLabel<TValue, TComponent>;

}  // namespace Tolvar::SDK
