#pragma once

#include "core/TestCore.h"
#include "engine/canvas/Canvas.h"
#include "engine/types/Fields.h"
#include "engine/types/NoMistakes.h"
#include "engine/values/Json.h"
#include "gui/Types.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

/// A fixture with a GUIManager. Add the windows first, then call `Begin` so that the manager finds them.
class TestWindows : public TestCore {
public:
    TestWindows() { RegisterGuiTypes(); }

    template<class T = WindowBase>
    T& Add(WindowSettings settings = WindowSettings::Normal, const char* fields = "{}") {
        SceneObject& object = SceneObject::Create(std::string(Type::Of<T>().ShortName()), &canvas);
        object.SetActive(false);
        T& window = object.Add<T>();
        Fill(window, fields);
        window.SetSettings(settings);
        return window;
    }
    /// Sets the fields of `object` from JSON, as loading a content file would.
    static void Fill(Tracked& object, const char* fields) {
        NoMistakes context;
        const Value map = Json::Read(fields);
        ReadFields(object, *map.Map(), context);
    }
    /// Starts the manager and runs frames until it has initialised.
    void Begin(const char* managerFields = "{}") {
        Fill(manager, managerFields);
        root.SetActive(true);
        Step(10);
    }

    SceneObject& root = MakeRoot();
    SceneObject& canvas = MakeCanvas();
    GUIManager& manager = root.Add<GUIManager>();

private:
    static SceneObject& MakeRoot() {
        SceneObject& made = SceneObject::Create("interface");
        made.SetActive(false);
        return made;
    }
    SceneObject& MakeCanvas() const {
        SceneObject& made = SceneObject::Create("canvas", &root);
        made.Add<Canvas>();
        return made;
    }
};

}  // namespace Tolvar::SDK
