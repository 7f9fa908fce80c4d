#pragma once

#include "engine/assets/Asset.h"
#include "engine/scene/Place.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// An object tree from a content file, from which copies are made. A whole scene is a template too.
class Template final : public Asset {
public:
    static void Describe(TypeBuilder<Template>& type);

    /// Returns the original tree. Its hooks never run, but it can be read, changed and called.
    SceneObject& Root() const { return *root; }

    /// Creates an inactive copy, so that the caller can set it up before activating it.
    SceneObject& Build(SceneObject* parent = nullptr) const { return root->Copy(parent); }
    /// Creates a copy at `place`. It is active if the template's root is.
    SceneObject& Spawn(const Place& place = {}) const;

    void OnUnloaded() override { root = {}; }

private:
    friend class ContentLoad;

    Owned<SceneObject> root;
};

}  // namespace Engine
