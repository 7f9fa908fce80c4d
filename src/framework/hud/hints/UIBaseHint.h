#pragma once

#include "hud/hints/UIHint.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class GUIList;

/// A hint with a text and some items. It answers all wishes for a hint.
class UIBaseHint final : public UIHint {
public:
    static void Describe(TypeBuilder<UIBaseHint>& type);

    void Init(const Ref<SceneObject>& target, const HintData& data) override;

    void OnCreate() override;

private:
    Ref<Label> descriptionText;
    Ref<GUIList> rewards;  // of cards
};

}  // namespace Tolvar::SDK
