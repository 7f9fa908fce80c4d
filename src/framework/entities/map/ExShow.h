#pragma once

#include "core/Interfaces.h"
#include "engine/objects/Object.h"

namespace Tolvar::SDK {

class EntityData;

/// Shows the player something on the map: closes the windows, follows the target with the camera, zooms in, dims the
/// edges of the screen and points at it. A tap or a scroll ends the show. Only one show runs at a time.
class ExShow {
public:
    /// The key of the arrow and of the camera permissions. If it is empty, the camera is the owner.
    using Owner = Ref<const Tracked>;

    struct Options {
        bool showVignette = true;
        /// The arrow's offset. Zero puts it above the target.
        Vec3 offset = {};
        /// Whether the zoom is restored afterwards.
        bool needGetBackZoom = true;
    };
    struct Request {
        /// Without a target, the camera only moves to `position`.
        Ref<SceneObject> target;
        Vec3 position;
        Owner owner;
        Options options;
    };

    // The overloads for several objects show the one that is nearest to the centre of the view. An entity without
    // a view, such as one under fog, can be shown only by a replacement handler, which gets its position.

    /// Shows the exit to the main scene if this scene has no such entity.
    static void ShowObject(const Owner& owner, const EntityData& record);
    static void ShowObject(const Owner& owner, const std::vector<Ref<IObjectGetter>>& things);
    static void ShowObject(const Owner& owner, const IObjectGetter& thing);
    static void ShowObject(const Owner& owner, const std::vector<Ref<SceneObject>>& objects);
    static void ShowObject(const Owner& owner, const Ref<SceneObject>& object) { ShowObject(object, owner, Options()); }
    static void ShowObject(const Ref<SceneObject>& object, const Owner& owner, const Options& options);
    static void ShowObject(Vec3 position, const Owner& owner, const Options& options);
    static void ShowObject(const IPositionDefine& source, const Owner& owner, const Options& options);
    /// Shows the exit to the main scene, where most things are. Returns false if this is the main scene.
    static bool ShowWayHome(const Owner& owner = {});

    /// Replaces the behaviour of all overloads for as long as the handler's owner lives. An empty handler restores it.
    static void OverrideShowObject(const Action<const Request&>& handler);
    static void ShowObjectDefault(const Request& request);
    /// Returns the target of the running show, or none.
    static Ref<SceneObject> Target();
    static void Reset();
};

}  // namespace Tolvar::SDK
