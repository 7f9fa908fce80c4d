#pragma once

#include <array>
#include <string>

#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture.h"
#include "engine/math/Math.h"
#include "gui/binding/BindingDataType.h"

namespace Tolvar::SDK {

/// An observable flag. It raises OnChanged only when the value changes. Numbers above 0 count as true.
class BDBool final : public BindingDataType<bool>,
                     public IBindingDataTypeOf<int>,
                     public IBindingDataTypeOf<float>,
                     public IBindingDataTypeOf<double>,
                     public IBindingDataTypeOf<std::string> {
public:
    using BindingDataType::BindingDataType;

    void SetValue(bool newValue) override;
    void Refresh() override { OnChanged.Raise(); }

private:
    using BindingDataType::Read, BindingDataType::Write;
    void Read(int& result) const override { result = Value(); }
    void Read(float& result) const override { result = Value(); }
    void Read(double& result) const override { result = Value(); }
    void Read(std::string& result) const override { result = Value() ? "true" : "false"; }
    void Write(const int& number) override { SetValue(number > 0); }
    void Write(const float& number) override { SetValue(number > 0); }
    void Write(const double& number) override { SetValue(number > 0); }
    void Write(const std::string& text) override;
};

/// An observable number. As an int it is truncated and clamped; as a string it is abbreviated ("1.25M").
class BDNumber final : public BindingDataType<double>,
                       public IBindingDataTypeOf<int>,
                       public IBindingDataTypeOf<float>,
                       public IBindingDataTypeOf<std::string> {
public:
    using BindingDataType::BindingDataType;

private:
    using BindingDataType::Read, BindingDataType::Write;
    void Read(int& result) const override;
    void Read(float& result) const override { result = static_cast<float>(Value()); }
    void Read(std::string& result) const override;
    void Write(const int& number) override { SetValue(number); }
    void Write(const float& number) override { SetValue(number); }
    void Write(const std::string& text) override;
};

/// An observable string. Until it is first set, converters see it as missing rather than empty.
class BDString final : public BindingDataType<std::string> {
public:
    BDString() = default;
    explicit BDString(std::string text) : BindingDataType(std::move(text)), isSet(true) {}

    void SetValue(std::string text) override;
    void Refresh() override { OnChanged.Raise(); }
    Engine::Value Boxed() const override { return isSet ? Engine::Value(Value()) : Engine::Value(); }

private:
    bool isSet = false;
};

/// An observable callback, usually for a BindButton. It raises OnChanged only when the callback changes. Unlike a plain
/// Action it doesn't pin the callback's owner, so a window may store its own methods here without clearing them.
class BDAction final : public IBindingDataType, public IBindingDataTypeOf<Action<>> {
public:
    /// Returns an empty action if none is set or its owner is dead.
    Action<> Value() const { return handler.IsSet() && handler.IsLiving() ? Action<>(handler) : Action<>(); }
    void SetValue(const Action<>& action);
    void Refresh() override { OnChanged.Raise(); }

    Engine::Value Boxed() const override;
    void SetBoxed(const Engine::Value& boxed) override;

private:
    void Read(Action<>& result) const override { result = Value(); }
    void Write(const Action<>& action) override { SetValue(action); }

    Handler<void()> handler;
};

/// An observable colour, initially white.
class BDColor final : public BindingDataType<Color>, public IBindingDataTypeOf<Color8> {
public:
    explicit BDColor(Color color = White) : BindingDataType(color) {}

private:
    using BindingDataType::Read, BindingDataType::Write;
    void Read(Color8& result) const override;
    void Write(const Color8& color) override;
};

/// An observable member of an enumeration. It can be read as its number or its name.
template<class T>
class BDEnum final : public BindingDataType<T>,
                     public IBindingDataTypeOf<int>,
                     public IBindingDataTypeOf<float>,
                     public IBindingDataTypeOf<double>,
                     public IBindingDataTypeOf<std::string> {
public:
    using BindingDataType<T>::BindingDataType;

private:
    using BindingDataType<T>::Read, BindingDataType<T>::Write;
    int Number() const { return static_cast<int>(this->Value()); }
    void Read(int& result) const override { result = Number(); }
    void Read(float& result) const override { result = static_cast<float>(Number()); }
    void Read(double& result) const override { result = Number(); }
    void Read(std::string& result) const override { result = this->Boxed().template To<std::string>(); }
    void Write(const int& number) override { this->SetValue(Engine::Value(number).To<T>()); }
    void Write(const float& number) override { Write(static_cast<double>(number)); }
    void Write(const double& number) override { Write(Engine::Value(std::trunc(number)).To<int>()); }
    void Write(const std::string& name) override {
        if (const std::optional<T> member = Engine::Value(name).TryTo<T>()) this->SetValue(*member);
    }
};

/// Returns the name of an engine object, the text form of another value, or an empty string for none.
std::string DisplayText(const Value& boxed);

/// An observable object, such as a `Ref<EntityData>` or a `Shared<Quest>`. As a string it is the object's name.
template<class T>
class BDObject final : public BindingDataType<T>, public IBindingDataTypeOf<std::string> {
public:
    using BindingDataType<T>::BindingDataType;

private:
    using BindingDataType<T>::Read, BindingDataType<T>::Write;
    void Read(std::string& result) const override { result = DisplayText(this->Boxed()); }
    void Write(const std::string&) override {}
};

using BDSprite = BindingDataType<Ref<Sprite>>;
using BDTexture2D = BindingDataType<Ref<Texture>>;
using BDVector2 = BindingDataType<Vec2>;
using BDVector2Int = BindingDataType<std::array<int, 2>>;
using BDVector3Int = BindingDataType<std::array<int, 3>>;

class BDVector3 final : public BindingDataType<Vec3>, public IBindingDataTypeOf<Vec2> {
public:
    using BindingDataType::BindingDataType;
    explicit BDVector3(Vec2 point) : BindingDataType({point.x, point.y, 0}) {}

private:
    using BindingDataType::Read, BindingDataType::Write;
    void Read(Vec2& result) const override { result = {Value().x, Value().y}; }
    void Write(const Vec2& point) override { SetValue({point.x, point.y, 0}); }
};

/// An observable vector of four numbers. Writing a shorter vector sets the remaining ones to 0.
class BDVector final : public BindingDataType<std::array<float, 4>>,
                       public IBindingDataTypeOf<Vec3>,
                       public IBindingDataTypeOf<Vec2> {
public:
    using BindingDataType::BindingDataType;
    explicit BDVector(Vec3 point) : BindingDataType({point.x, point.y, point.z, 0}) {}
    explicit BDVector(Vec2 point) : BindingDataType({point.x, point.y, 0, 0}) {}

private:
    using BindingDataType::Read, BindingDataType::Write;
    void Read(Vec3& result) const override { result = {Value()[0], Value()[1], Value()[2]}; }
    void Read(Vec2& result) const override { result = {Value()[0], Value()[1]}; }
    void Write(const Vec3& point) override { SetValue({point.x, point.y, point.z, 0}); }
    void Write(const Vec2& point) override { SetValue({point.x, point.y, 0, 0}); }
};

}  // namespace Tolvar::SDK
