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

/// Where a position is meant.
enum class CoordSpace {
    UISpace,      // the world of the canvas
    WorldSpace,   // the world of the game
    ScreenSpace,  // pixels
    UISpaceLocal  // inside the root canvas
};

/// The root of the interface: knows all windows, opens and closes them by their classes, decides which parts of the
/// heads-up display are seen, and answers the back key.
class GUIManager final : public Component {
public:
    static void Describe(TypeBuilder<GUIManager>& type);
    static void Reset();

    static const Ref<GUIManager>& Instance() { return instance; }
    /// The windows aren't known yet.
    static bool IsInitializing() { return isInitializing; }
    /// The first one, in which all others lie.
    static const Ref<Engine::Canvas>& Canvas() { return canvas; }
    static Ref<Engine::Camera> Camera() { return instance ? instance->canvasCamera : nullptr; }
    static bool IsLandscape();

    // Windows --------------------------------------------------------------------------------------------------------

    static StaticEvent<WindowBase&>& OnWindowOpened;
    static StaticEvent<WindowBase&>& OnWindowClosed;
    static StaticEvent<> OnCloseAllWindows;
    /// The back key was pressed; with whether a window was open.
    static StaticEvent<bool> OnReturn;
    /// The screen has another size.
    static StaticEvent<> OnDimentionChangeGlobal;

    /// Of this class, else the first heir; none when there is none.
    template<class T>
    static Ref<T> GetWindow() {
        return Type::Cast<T>(GetWindow(Type::Of<T>()).Get());
    }
    static Ref<WindowBase> GetWindow(const Type& type);
    /// All of a class, or with an interface, in the order of the tree.
    template<class T>
    static std::vector<Ref<T>> GetWindows() {
        std::vector<Ref<T>> found;
        for (const Ref<WindowBase>& window : WindowBase::ExistingOrdered()) {
            if (T* cast = Type::Cast<T>(window.Get())) found.emplace_back(cast);
        }
        return found;
    }
    /// The first class counts first; of one class, the window that was opened last.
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
    /// Windows of any of these classes, or of all of them.
    static bool IsWindowOpened(bool any, const std::vector<const Type*>& types);
    static bool IsWindowQueued(const Type& type);
    static bool AnyWindowsOpened(bool ignoreSecondary = true);

    /// The window, opened or not; none when there is none.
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
    /// Forced: those that want to be closed by hand, too.
    static void CloseAllWindows(bool forced = false);
    /// The one that was opened last.
    static void CloseFirstWindow(bool forced = false);
    /// What the back key does.
    void Escape();

    // Parts of the heads-up display: each owner has one wish at a time, and wishes to show win. -----------------------

    /// Once per part and frame.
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
    /// Of an object; of the pointer without one.
    static Vec3 PositionConvert(const Ref<SceneObject>& object, CoordSpace target);
    static CoordSpace GetSpace(const Ref<SceneObject>& object);

    /// Remembers where something is, also when that is gone.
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
    /// What one owner wants to be seen or not.
    struct Wish {
        Parts parts;
        bool isToHide;
    };

    Routine<> Init();
    Routine<> TellUIVisibility(Parts hiddenBefore);
    static void SetUIWish(const OwnerKey& key, Parts parts, bool isToHide);
    void UpdateUIVisibility();

    static constinit Ref<GUIManager> instance;
    static constinit Ref<Engine::Canvas> canvas;
    static constinit bool isInitializing;
    static inline std::unordered_map<OwnerKey, Wish> wishes;
    static inline Parts hiddenParts;

    Parts uiParts{"Main", "Bubbles"}, hiddenByDefault;
    bool forcedCloseOnEscape = false;
    std::string customUIShader;
    Ref<Engine::Camera> canvasCamera;
    RoutineRef<> tellingUIVisibility;
};

}  // namespace Tolvar::SDK
