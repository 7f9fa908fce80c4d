#pragma once

#include <array>
#include <string>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Drawable;
class Texture;
}  // namespace Engine

namespace Tolvar::SDK {

/// Overrides one shader value for a single drawable, so that objects sharing a material can look different. The
/// material's value applies until the first use.
class ShaderBlockProperty : public Component {
public:
    static void Describe(TypeBuilder<ShaderBlockProperty>& type);

    virtual void Activate() = 0;
    virtual void Deactivate() = 0;
    void Toggle(bool isActive) { isActive ? Activate() : Deactivate(); }
};

/// A ShaderBlockProperty for values of type T. Files, events and scripts can also set "Value" by name.
template<class T>
class ShaderBlock final : public ShaderBlockProperty {
public:
    static void Describe(TypeBuilder<ShaderBlock>& type);

    /// Returns the value that was last set.
    const T& PropertyValue() const { return propertyValue; }
    void SetPropertyValue(const T& value);

    void Activate() override { SetPropertyValue(enableValue); }
    void Deactivate() override { SetPropertyValue(disableValue); }

private:
    Ref<Drawable> meshRenderer;
    std::string propertyName;
    T enableValue{}, disableValue{}, propertyValue{};
    int propertyId = -1;  // looked up at the first use
};

using ShaderBlockColor = ShaderBlock<Color>;
using ShaderBlockFloat = ShaderBlock<float>;
using ShaderBlockInt = ShaderBlock<int>;
using ShaderBlockTexture = ShaderBlock<Ref<Texture>>;
using ShaderBlockVector = ShaderBlock<std::array<float, 4>>;

extern template class ShaderBlock<Color>;
extern template class ShaderBlock<float>;
extern template class ShaderBlock<int>;
extern template class ShaderBlock<Ref<Texture>>;
extern template class ShaderBlock<std::array<float, 4>>;

}  // namespace Tolvar::SDK
