#pragma once

#include "core/Core.h"
#include "core/data/TypeSerialized.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class WindowBase;

/// Lets buttons open and close a window: one of a given class, or the window that contains them.
class WindowLink final : public Component {
public:
    static void Describe(TypeBuilder<WindowLink>& type);

    void Open();
    void OpenQueued();
    void Close();

private:
    Ref<WindowBase> Target() const;

    TypeSerialized window = nullptr;
};

}  // namespace Tolvar::SDK
