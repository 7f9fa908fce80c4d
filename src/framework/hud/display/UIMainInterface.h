#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"
#include "engine/types/Enumeration.h"

namespace Engine {
class Rect;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

/// The heads-up display, which always lies over the town. Its panels slide out of sight and back as the parts of the
/// display that they belong to are hidden and shown: see GUIManager::UIHide.
class UIMainInterface final : public Component {
public:
    static void Describe(TypeBuilder<UIMainInterface>& type);

    /// None while it is off.
    static Ref<UIMainInterface> MainInterface;
    /// Its widgets look anew at what they show: a window has closed, a level was reached, a profile was loaded.
    static StaticEvent<> callRefresh;
    static void Refresh() { callRefresh.Raise(); }

    enum class Mode { Any, All };

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    struct UIPartTransform {
        static void Describe(TypeBuilder<UIPartTransform>& type);

        Ref<Rect> transform = {};
        // Parts of the display. Only a change of those that show it moves it.
        Mode showIfMode = Mode::Any, hideIfMode = Mode::Any;
        std::vector<std::string> showIf = {}, hideIf = {};
        Vec2 hiddenPivot{-1, -1}, hiddenAnchoredPosition = {};
        bool disableOnHide = false;

        Vec2 shownPivot = {}, shownAnchoredPosition = {};
        bool isVisible = true;
        RoutineRef<> slide = {};
    };
    enum class Way { Slide, Jump };

    void UpdateUIParts(const std::string& part, bool isShown);
    void HandleLoaded();
    void HideAll();
    void UpdateOrientation();
    /// From how many of its parts count as seen.
    void Show(size_t panel, std::ptrdiff_t showing, std::ptrdiff_t hiding, Way way);
    void ShowByParts(size_t panel);
    Routine<> Slide(size_t panel);
    static void Jump(const UIPartTransform& panel);

    std::vector<UIPartTransform> tweeners;
    Ref<StateAnimator> hideAnimation;  // has a flag for each part that it cares for, and maybe IsVertical
};

}  // namespace Tolvar::SDK
