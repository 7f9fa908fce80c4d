#pragma once

#include "engine/assets/Asset.h"
#include "engine/scene/Place.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// An object with all below it, as content describes it, to be copied into scenes. Also a scene as a whole.
class Template final : public Asset {
public:
    static void Describe(TypeBuilder<Template>& type);

    /// What copies are made of. Its hooks never run, yet it can be read, changed and called.
    SceneObject& Root() const { return *root; }

    /// A copy that is off, so that its maker can fill and move it first and then activate it.
    SceneObject& Build(SceneObject* parent = nullptr) const { return root->Copy(parent); }
    /// A copy in its place, on if the template's own flag is.
    SceneObject& Spawn(const Place& place = {}) const;

    void OnUnloaded() override { root = {}; }

private:
    friend class ContentLoad;

    Owned<SceneObject> root;
};

}  // namespace Engine
