#pragma once

#include <unordered_map>

#include "gui/windows/WindowBase.h"

namespace Engine {
class Camera;
class Canvas;
class Image;
}  // namespace Engine

namespace Tolvar::SDK {

enum class SpriteMode : int;

/// The coordinate space of a position.
enum class CoordSpace {
    UISpace,      // world coordinates of the canvas
    WorldSpace,   // world coordinates of the game
    ScreenSpace,  // pixels
    UISpaceLocal  // local to the root canvas
};

/// The root of the UI. Opens and closes windows by class, controls which parts of the heads-up display (HUD) are
/// visible, and handles the back key.
class GUIManager final : public Component {
public:
    static void Describe(TypeBuilder<GUIManager>& type);
    static void Reset();

    static const Ref<GUIManager>& Instance() { return instance; }
    /// Returns true until the windows have been collected.
    static bool IsInitializing() { return isInitializing; }
    /// Returns the root canvas, which contains all others.
    static const Ref<Engine::Canvas>& Canvas() { return canvas; }
    static Ref<Engine::Camera> Camera() { return instance ? instance->canvasCamera : nullptr; }
    static bool IsLandscape();

    // Windows --------------------------------------------------------------------------------------------------------

    static StaticEvent<WindowBase&>& OnWindowOpened;
    static StaticEvent<WindowBase&>& OnWindowClosed;
    static StaticEvent<> OnCloseAllWindows;
    /// Raised when the back key is pressed, with whether a window was open.
    static StaticEvent<bool> OnReturn;
    /// Raised when the screen size changes.
    static StaticEvent<> OnDimentionChangeGlobal;

    /// Returns the window of class T, else the first one of a subclass, else null.
    template<class T>
    static Ref<T> GetWindow() {
        return Type::Cast<T>(GetWindow(Type::Of<T>()).Get());
    }
    static Ref<WindowBase> GetWindow(const Type& type);
    /// Returns all windows that derive from the class or interface T, in hierarchy order.
    template<class T>
    static std::vector<Ref<T>> GetWindows() {
        std::vector<Ref<T>> found;
        for (const Ref<WindowBase>& window : WindowBase::ExistingOrdered()) {
            if (T* cast = Type::Cast<T>(window.Get())) found.emplace_back(cast);
        }
        return found;
    }
    /// Returns an open window of the first of `types` that has one. Within a class, the most recently opened wins.
    static Ref<WindowBase> GetOpened(const std::vector<const Type*>& types);
    template<class T>
    static Ref<T> GetOpened() {
        const Ref<T> window = GetWindow<T>();
        return window && window->IsOpened() ? window : nullptr;
    }
    static bool IsWindowOpened(const Type& type);
    template<class T>
    static bool IsWindowOpened() {
        return IsWindowOpened(Type::Of<T>());
    }
    /// Returns whether a window is open for any of `types` (if `any` is true) or for each of them.
    static bool IsWindowOpened(bool any, const std::vector<const Type*>& types);
    static bool IsWindowQueued(const Type& type);
    static bool AnyWindowsOpened(bool ignoreSecondary = true);

    /// Tries to open the window of class T and returns it, even if it didn't open. Returns null if it doesn't exist.
    template<class T>
    static Ref<T> OpenWindow() {
        const Ref<T> window = GetWindow<T>();
        if (window) static_cast<WindowBase&>(*window).Open();
        return window;
    }
    template<class T>
    static Ref<T> OpenWindowQueued(Delay::Priority priority = {}) {
        const Ref<T> window = GetWindow<T>();
        if (window) window->OpenWindowQueued(priority);
        return window;
    }
    template<class T>
    static void CloseWindow() {
        if (const Ref<T> window = GetOpened<T>()) static_cast<WindowBase&>(*window).Close();
    }
    /// With `forced`, also closes windows that are ManualCloseOnly.
    static void CloseAllWindows(bool forced = false);
    /// Closes the most recently opened window.
    static void CloseFirstWindow(bool forced = false);
    /// Performs the action of the back key.
    void Escape();

    // HUD parts. Each owner has one request at a time, which ends with the owner. Showing wins over hiding. -----------

    /// Raised at most once per part and frame.
    static StaticEvent<const std::string&, bool> OnUIVisibilityChanged;
    using Parts = std::vector<std::string>;

    static Parts UIParts() { return instance ? instance->uiParts : Parts(); }
    static bool IsUIHidden(std::string_view part);
    static bool IsAnyUIHidden() { return !hiddenParts.empty(); }
    static void UIHide(const OwnerKey& key, Parts parts);
    static void UIShow(const OwnerKey& key, Parts parts);
    static void UIHideAll(const OwnerKey& key, const Parts& except = {});
    static void UIShowAll(const OwnerKey& key, const Parts& except = {});
    static void UIReset(const OwnerKey& key);

    // Positions ------------------------------------------------------------------------------------------------------

    static Vec3 PositionConvert(CoordSpace source, CoordSpace target, Vec3 position);
    /// Returns the position of `object`, or of the pointer if it is null, in the `target` space.
    static Vec3 PositionConvert(const Ref<SceneObject>& object, CoordSpace target);
    static CoordSpace GetSpace(const Ref<SceneObject>& object);

    /// Stores a position, which stays valid after its object is destroyed.
    class MultispacePosition {
    public:
        MultispacePosition() = default;
        explicit MultispacePosition(SceneObject& object) : MultispacePosition(object, GetSpace(&object)) {}
        MultispacePosition(SceneObject& object, CoordSpace space)
            : sourceSpace(space), target(&object), lastPosition(object.Position()) {}
        MultispacePosition(Vec3 position, CoordSpace space) : sourceSpace(space), lastPosition(position) {}
        Vec3 GetPosition(CoordSpace space);

    private:
        CoordSpace sourceSpace = CoordSpace::WorldSpace;
        Ref<SceneObject> target;
        Vec3 lastPosition;
    };

    static void ToggleSpriteMode(const std::vector<Ref<Image>>& images, SpriteMode mode);

    void OnCreate() override;
    void OnUpdate() override;

private:
    /// One owner's request to show or hide HUD parts.
    struct PartRequest {
        Parts parts;
        bool isToHide;
    };

    Routine<> Init();
    Routine<> ReportUIVisibility(Parts hiddenBefore);
    static void SetPartRequest(const OwnerKey& key, Parts parts, bool isToHide);
    void UpdateUIVisibility();

    static constinit Ref<GUIManager> instance;
    static constinit Ref<Engine::Canvas> canvas;
    static constinit bool isInitializing;
    static inline std::unordered_map<OwnerKey, PartRequest> partRequests;
    static inline Parts hiddenParts;

    Parts uiParts{"Main", "Bubbles"}, hiddenByDefault;
    bool forcedCloseOnEscape = false;
    std::string customUIShader;
    Ref<Engine::Camera> canvasCamera;
    RoutineRef<> reporting;
};

}  // namespace Tolvar::SDK
