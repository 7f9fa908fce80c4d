/*
 * Provides a small heating component for tests: a controller, its settings, the data kept for each
 * entity and a part for views. The controller asks for updates by frame and by second, and the
 * data object notes those calls in public members that tests read and reset. RegisterHeating has
 * to be run before the types are used, which tests do by passing it to TestEntities.
 */
#pragma once

#include "entities/components/ComponentController.h"

namespace Tolvar::SDK {

// The controller's base names the data class and the data's base names the controller, so one of
// them must be declared ahead.
class ComponentHeatingData;

class ComponentHeatingSettings final : public ComponentSettings {
public:
    static void Describe(TypeBuilder<ComponentHeatingSettings>& type) {
        type.Base<ComponentSettings>()
            .Field("fuel", &ComponentHeatingSettings::fuel)
            .Field("price", &ComponentHeatingSettings::price);
    }
    std::string fuel = "coal";
    int price = 1;
};

/// A test-only entity component that records every call it receives.
class ComponentHeating final : public ComponentControllerOf<ComponentHeatingSettings, ComponentHeatingData> {
public:
    static void Describe(TypeBuilder<ComponentHeating>& type) {
        type.Name("ComponentHeating").Base<ComponentController>();
    }
    std::string_view NameShort() const override { return "HEAT"; }
    std::string_view NameFull() const override { return "Heating"; }
    int Updates() const override { return PerFrame | PerSecond; }
    std::vector<const Type*> GetRequiredComponents() const override;
};

/// A test component for entity views.
class Chimney final : public Component {
public:
    static void Describe(TypeBuilder<Chimney>& type) { type.Name("Chimney").Base<Component>(); }
};

// Defined after Chimney, which it needs, and inline because more than one source file may include
// this header.
inline std::vector<const Type*> ComponentHeating::GetRequiredComponents() const { return {&Type::Of<Chimney>()}; }

class ComponentHeatingData final : public ComponentDataOf<ComponentHeating, ComponentHeatingSettings> {
public:
    static void Describe(TypeBuilder<ComponentHeatingData>& type) {
        type.Name("ComponentHeatingData").Base<ComponentData>().Field("degrees", &ComponentHeatingData::degrees);
    }

    int degrees = 20;
    int frames = 0;
    std::vector<double> seconds;
    std::vector<EntityState> states;
    std::function<void()> onFrame;

    void UpdateFrame() override {
        // Counted before the callback, so a frame in which onFrame throws or destroys the entity
        // still shows up. Nothing of this object is touched after the callback.
        ++frames;
        if (onFrame) onFrame();
    }
    void UpdateSecond(double delta) override { seconds.push_back(delta); }
    void OnStateChanged(EntityState state) override { states.push_back(state); }
    Shared<JsonObject> Serialize() const override {
        // At the default of 20 there is nothing to save and the result is null; 25 would give
        // {"d": 25}.
        if (degrees == 20) return nullptr;
        return MakeShared<JsonObject>(std::initializer_list<JsonObject::Member>{{"d", degrees}});
    }
    // A record without "d" brings back 20. The record itself must not be null, since it is
    // dereferenced at once.
    void Deserialize(const Shared<JsonObject>& saved) override { degrees = saved->Get("d").To<int>(20); }
};

inline void RegisterHeating() {
    Type::Register<Chimney>();
    Type::Register<ComponentHeating>();
}

}  // namespace Tolvar::SDK
