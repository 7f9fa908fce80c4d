#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Looks for wasted texture memory while the remote log is active. It logs, once each, the atlases that have several
/// pages in use and the objects that draw with a texture outside any atlas.
class GDC final : public Component {
public:
    static void Describe(TypeBuilder<GDC>& type);
    /// Starts the search, unless it is running. It ends with the remote log.
    static void CreateCheckObject();

    /// Returns whether the delivery catalogue lists `key` as an id or a label.
    static bool DeliverableResourceExists(std::string_view key);
    /// Returns the names from the root down to `target`, joined by dots.
    static std::string Hierarchy(const SceneObject& target);

    void OnStart() override;

private:
    struct User {
        Ref<Component> view;
        Ref<Texture> texture;
        bool isImage;
    };

    Routine<> Track();
    Routine<> Collect();
    Routine<> Report();
    void Examine(Component& view);
    std::string FindSplitAtlas(const std::string& atlas);
    std::string FindUsers(const Texture& texture);

    std::string firstScene = "boot";  // the tracking starts once another scene is active

    // What the current pass has found.
    std::vector<User> users;
    std::vector<Ref<Texture>> _textures;
    std::vector<std::string> _atlases;

    std::set<std::string> _reported;  // atlas names and object paths
};

}  // namespace Tolvar::SDK
