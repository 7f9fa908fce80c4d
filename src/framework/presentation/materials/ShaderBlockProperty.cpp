/*
 * Writes one named value into the ShaderValues of a drawable. Activate, Deactivate and the "Value"
 * entry points all end in SetPropertyValue, which looks up the name's id once, remembers the value
 * and passes it to the Put overload for its type.
 */
#include "presentation/materials/ShaderBlockProperty.h"

#include "engine/drawing/Drawable.h"
#include "engine/drawing/Texture.h"

namespace Tolvar::SDK {

namespace {

// Each T needs its own specialisation, since this general case leaves the stored name null.
template<class T>
constexpr const char* StoredName = nullptr;
template<>
constexpr const char* StoredName<Color> = "ShaderBlockColor";
template<>
constexpr const char* StoredName<float> = "ShaderBlockFloat";
template<>
constexpr const char* StoredName<int> = "ShaderBlockInt";
template<>
constexpr const char* StoredName<Ref<Texture>> = "ShaderBlockTexture";
template<>
constexpr const char* StoredName<std::array<float, 4>> = "ShaderBlockVector";

void Put(ShaderValues& values, int name, Color value) { values.Set({name, value}); }
void Put(ShaderValues& values, int name, float value) { values.Set({name, value}); }
// Ints travel as floats, which hold every whole number exactly only up to 2^24 = 16777216.
void Put(ShaderValues& values, int name, int value) { values.Set({name, static_cast<float>(value)}); }
void Put(ShaderValues& values, int name, const Ref<Texture>& value) { values.Set(name, value); }
// The four numbers take the places of r, g, b and a, in that order.
void Put(ShaderValues& values, int name, const std::array<float, 4>& value) {
    values.Set({name, Color{value[0], value[1], value[2], value[3]}});
}

}  // namespace

void ShaderBlockProperty::Describe(TypeBuilder<ShaderBlockProperty>& type) {
    type.Name("ShaderBlockProperty")
        .Base<Component>()
        .Operation("Activate", &ShaderBlockProperty::Activate)
        .Operation("Deactivate", &ShaderBlockProperty::Deactivate)
        .Operation("Toggle", &ShaderBlockProperty::Toggle);
}

template<class T>
void ShaderBlock<T>::Describe(TypeBuilder<ShaderBlock>& type) {
    type.Name(StoredName<T>)
        .template Base<ShaderBlockProperty>()
        .Field("meshRenderer", &ShaderBlock::meshRenderer)
        .Field("propertyName", &ShaderBlock::propertyName)
        .Field("enableValue", &ShaderBlock::enableValue)
        .Field("disableValue", &ShaderBlock::disableValue)
        .Operation("Value", &ShaderBlock::SetPropertyValue)
        .Property("Value", &ShaderBlock::PropertyValue);
}

template<class T>
void ShaderBlock<T>::SetPropertyValue(const T& value) {
    // A negative id means that the name hasn't been looked up. Once an id is stored, a later
    // change of propertyName has no effect.
    if (propertyId < 0) propertyId = Gpu::ShaderValue::Name(propertyName);
    propertyValue = value;
    Put(meshRenderer->Values(), propertyId, value);
}

// The bodies of Describe and SetPropertyValue are visible only here, so each T used elsewhere must
// be instantiated here, to match the extern declarations in the header.
template class ShaderBlock<Color>;
template class ShaderBlock<float>;
template class ShaderBlock<int>;
template class ShaderBlock<Ref<Texture>>;
template class ShaderBlock<std::array<float, 4>>;

}  // namespace Tolvar::SDK
