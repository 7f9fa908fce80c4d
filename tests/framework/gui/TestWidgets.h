#pragma once

#include "engine/assets/Template.h"
#include "engine/canvas/Label.h"
#include "gui/Types.h"
#include "items/TestInventory.h"

namespace Tolvar::SDK {

/// A fixture with a player, an inventory and a canvas of 1280 × 720 units, on which tests build layouts from JSON.
class WidgetTest : public testing::Test, public TestInventory {
protected:
    WidgetTest() {
        RegisterGuiTypes();
        screen = &Build(R"({"name": "screen", "components": [{"type": "Rect"}, {"type": "Canvas", "camera": "#eye"},
                                                             {"type": "GUIManager", "canvasCamera": "#eye"}],
                            "children": [{"name": "eye", "components": [{"type": "Camera", "key": "eye"}]}]})");
    }

    /// Builds an object on the canvas.
    SceneObject& Build(const std::string& object) {
        const std::string id = "layout" + std::to_string(layouts++);
        Write(id + ".json", R"({"object": )" + object + "}");
        return Assets::Get<Template>(id)->Spawn({.parent = screen.Get()});
    }
    /// Builds an object and returns the first T in it.
    template<class T>
    T& Build(const std::string& object) {
        return *Build(object).FindBelow<T>(Search::All);
    }
    template<class T = Label>
    T& Part(std::string_view name) const {
        for (const Ref<T>& part : screen->FindAllBelow<T>(Search::All)) {
            if (part->Name() == name) return *part;
        }
        throw std::out_of_range(std::string(name));
    }

    Ref<SceneObject> screen;

private:
    int layouts = 0;
};

}  // namespace Tolvar::SDK
