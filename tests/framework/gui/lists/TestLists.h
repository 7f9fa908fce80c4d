#pragma once

#include "core/runtime/AudioController.h"
#include "engine/canvas/TestCanvas.h"
#include "engine/types/Fields.h"
#include "engine/types/NoMistakes.h"
#include "engine/values/Json.h"
#include "engine/values/ValueList.h"

namespace Tolvar::SDK {

/// A canvas fixture that fills components from JSON fields and records the sounds requested.
class GUITest : public CanvasTest {
protected:
    GUITest() {
        AudioController::OnAudioRequested2D.Add(&root,
                                                [this](std::string_view sound) { sounds += sound, sounds += ' '; });
    }

    template<class T>
    static T& Fill(T& component, const ValueMap& fields) {
        NoMistakes context;
        ReadFields(component, fields, context);
        return component;
    }
    static Value ListOf(std::initializer_list<Value> values) { return MakeShared<ValueList>(values); }
    /// Adds an inactive object to use as a template.
    template<class T>
    T& AddTemplate(std::string name, Vec2 size = {100, 100}) {
        return Add<T>(std::move(name), templates, {}, size);
    }

    std::string sounds;
    SceneObject& templates = [this]() -> SceneObject& {
        SceneObject& object = SceneObject::Create("templates", &root);
        object.SetActive(false);
        return object;
    }();
};

}  // namespace Tolvar::SDK
