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

/// The heads-up display. Each panel is tied to named UI parts and slides in or out when those are shown or hidden; see
/// `GUIManager::UIHide`.
class UIMainInterface final : public Component {
public:
    static void Describe(TypeBuilder<UIMainInterface>& type);

    /// Null while the component is disabled.
    static Ref<UIMainInterface> MainInterface;
    /// Requests a refresh of the widgets. Raised after a window closes, a level is reached or a profile is loaded.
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
        // The panel is visible if any or all of the `showIf` parts are shown, unless any or all of the `hideIf` parts
        // are. It is re-evaluated only when a `showIf` part changes.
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
    /// Shows or hides a panel. `showing` and `hiding` count its visible `showIf` and `hideIf` parts.
    void Show(size_t panel, std::ptrdiff_t showing, std::ptrdiff_t hiding, Way way);
    void ShowByParts(size_t panel);
    Routine<> Slide(size_t panel);
    static void Jump(const UIPartTransform& panel);

    std::vector<UIPartTransform> tweeners;
    Ref<StateAnimator> hideAnimation;  // May have a bool parameter for each UI part, and "IsVertical".
};

}  // namespace Tolvar::SDK
