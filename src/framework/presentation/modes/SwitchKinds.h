#pragma once

#include <string>
#include <vector>

#include "core/localisation/StringLocale.h"
#include "engine/math/Math.h"
#include "engine/types/DesignerEvent.h"
#include "presentation/modes/SwitchData.h"

namespace Engine {
class Component;
class Material;
class SceneObject;
class Sprite;
class StateAnimator;
class StateMachine;
class Tween;
class Writing;
}  // namespace Engine

namespace Tolvar::SDK {

class UILocale;

// The general-purpose entries of modes. An entry whose target is missing does nothing.

/// Shows objects; the default state hides them.
class SwitchObjects final : public SwitchData<SwitchObjects> {
public:
    static void Describe(TypeBuilder<SwitchObjects>& type);
    void Apply(bool isDefault) override;
    Shared<ISwitchData> GetDefault() override { return Shared<ISwitchData>(this); }
    bool operator==(const SwitchObjects&) const = default;

private:
    std::vector<Ref<SceneObject>> objects;
};

/// Enables components; the default state disables them.
class SwitchComponents final : public SwitchData<SwitchComponents> {
public:
    static void Describe(TypeBuilder<SwitchComponents>& type);
    void Apply(bool isDefault) override;
    Shared<ISwitchData> GetDefault() override { return Shared<ISwitchData>(this); }
    bool operator==(const SwitchComponents&) const = default;

private:
    std::vector<Ref<Component>> components;
};

/// Puts a text of the language tables into a label.
class SwitchLocale final : public SwitchData<SwitchLocale> {
public:
    static void Describe(TypeBuilder<SwitchLocale>& type);
    void Apply(bool isDefault) override;
    bool AlwaysUpdate() const override { return true; }
    bool operator==(const SwitchLocale&) const = default;

private:
    Ref<Writing> text;
    StringLocale tag;
};

/// Changes the text key of a UILocale.
class SwitchUILocale final : public SwitchData<SwitchUILocale> {
public:
    static void Describe(TypeBuilder<SwitchUILocale>& type);
    void Apply(bool isDefault) override;
    bool AlwaysUpdate() const override { return true; }
    bool operator==(const SwitchUILocale&) const = default;

private:
    Ref<UILocale> component;
    std::string tag;
};

/// Changes the picture of an object with a SpriteView or an Image.
class SwitchSprite final : public SwitchData<SwitchSprite> {
public:
    static void Describe(TypeBuilder<SwitchSprite>& type);
    void Apply(bool isDefault) override;
    Shared<ISwitchData> GetDefault() override;
    bool operator==(const SwitchSprite&) const = default;

private:
    Ref<SceneObject> image;
    Ref<Sprite> sprite;
};

/// Changes the colour of an object's SpriteView or UI graphic.
class SwitchColor final : public SwitchData<SwitchColor> {
public:
    static void Describe(TypeBuilder<SwitchColor>& type);
    void Apply(bool isDefault) override;
    Shared<ISwitchData> GetDefault() override;
    bool operator==(const SwitchColor&) const = default;

private:
    Ref<SceneObject> graphic;
    Color color;
};

/// Changes the material of an object that shows something.
class SwitchMaterial final : public SwitchData<SwitchMaterial> {
public:
    static void Describe(TypeBuilder<SwitchMaterial>& type);
    void Apply(bool isDefault) override;
    Shared<ISwitchData> GetDefault() override;
    bool operator==(const SwitchMaterial&) const = default;

private:
    Ref<SceneObject> graphic;
    Ref<Material> material;
};

/// Changes the material of everything drawn on an object and its descendants. The default state doesn't undo it.
class SwitchMaterials final : public SwitchData<SwitchMaterials> {
public:
    static void Describe(TypeBuilder<SwitchMaterials>& type);
    void Apply(bool isDefault) override;
    bool operator==(const SwitchMaterials&) const = default;

private:
    Ref<SceneObject> parent;
    Ref<Material> material;
};

/// Plays a tween towards one of its ends, or puts it there at once.
class SwitchTweener final : public SwitchData<SwitchTweener> {
public:
    static void Describe(TypeBuilder<SwitchTweener>& type);
    void Apply(bool isDefault) override;
    bool operator==(const SwitchTweener&) const = default;

private:
    Ref<Tween> tweener;
    bool forward = true, hardSwitch = false;
};

/// Sets parameters of a state machine, or begins one of its states.
class ModeSwitcherAnimator final : public SwitchData<ModeSwitcherAnimator> {
public:
    struct Controls {
        static void Describe(TypeBuilder<Controls>& type);
        bool operator==(const Controls&) const = default;

        std::string name;
        bool value = false;
    };

    static void Describe(TypeBuilder<ModeSwitcherAnimator>& type);
    void Apply(bool isDefault) override;
    bool AlwaysUpdate() const override { return true; }
    bool operator==(const ModeSwitcherAnimator&) const = default;

private:
    Ref<StateAnimator> animator;
    Ref<StateMachine> controller;  // if set, replaces the animator's state machine
    std::string forceState;
    std::vector<Controls> controls;
    std::vector<std::string> triggers;
};

/// Raises a designer event.
class ModeSwitcherEvent final : public SwitchData<ModeSwitcherEvent> {
public:
    static void Describe(TypeBuilder<ModeSwitcherEvent>& type);
    void Apply(bool isDefault) override;
    bool AlwaysUpdate() const override { return isSoft; }
    bool operator==(const ModeSwitcherEvent&) const = default;

private:
    DesignerEvent onMode;
    bool isSoft = false;  // also raise it when the current mode is set again
};

}  // namespace Tolvar::SDK
