#pragma once

#include "hud/hints/UIHint.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class GUIList;

/// A hint with a text and a list of items. It handles all hint requests.
class UIBaseHint final : public UIHint {
public:
    static void Describe(TypeBuilder<UIBaseHint>& type);

    void Init(const Ref<SceneObject>& target, const HintData& data) override;

    void OnCreate() override;

private:
    Ref<Label> descriptionText;
    Ref<GUIList> rewards;  // A list of item cards.
};

}  // namespace Tolvar::SDK
