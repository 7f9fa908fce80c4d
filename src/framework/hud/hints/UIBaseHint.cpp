/*
 * Answers each `CallHint` event by opening the window, filling in items and text and then placing
 * it. Both the list and the label are optional.
 */
#include "hud/hints/UIBaseHint.h"

#include <algorithm>

#include "engine/canvas/Label.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/IconPrefab.h"
#include "gui/windows/GUIController.h"

namespace Tolvar::SDK {

void UIBaseHint::Describe(TypeBuilder<UIBaseHint>& type) {
    type.Name("Tolvar.SDK.GUI.UIBaseHint")
        .Base<UIHint>()
        .Field("descriptionText", &UIBaseHint::descriptionText)
        .Field("Rewards", &UIBaseHint::rewards);
}

void UIBaseHint::OnCreate() { GUIController::CallHint.Add<&UIBaseHint::Init>(this); }

void UIBaseHint::Init(const Ref<SceneObject>& target, const HintData& data) {
    // A repeated request for the same target closes the hint, so there is nothing left to fill.
    if (!TryOpenHint(target, target)) return;
    if (rewards) {
        rewards->Clear();
        for (const Shared<Item>& item : data.items) rewards->GetItem<IconPrefab>()->Init(Shared<ILabeledIcon>(item));
    }
    if (descriptionText) {
        const StringLocale& text = data.description;
        const bool isRaw = std::ranges::count(data.flags, HintFlags::CleanDescription) > 0;
        descriptionText->GetObject().SetActive(text.IsAssigned());
        descriptionText->SetText(isRaw ? text.Tag() : text.Text());
    }
    // Placement comes last because it measures the panel, whose size depends on the contents set
    // above.
    OnInit(target);
}

}  // namespace Tolvar::SDK
