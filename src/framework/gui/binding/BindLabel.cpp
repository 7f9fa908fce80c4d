#include "gui/binding/BindLabel.h"

#include "engine/log/Log.h"

namespace Tolvar::SDK {

void BoundView::OnEnable() {
    bool gotMissingBindings = false;
    for (IBoundValue* value : GetDefinedValues()) {
        value->SetView(GetObject());
        value->OnValueChanged.Add<&BoundView::OnValueChanged>(this);
        if (!value->IsBound() && value->RequireBinding()) gotMissingBindings = true;
    }
    if (gotMissingBindings) {
        Log::Write({LogMessage::Kind::Warning,
                    fmt::format("[{}: {}] got missing bindings.", GetType().ShortName(), Name()), this});
    } else {
        TryRender(false);
    }
}

void BoundView::OnDisable() {
    for (IBoundValue* value : GetDefinedValues()) {
        value->OnValueChanged.Remove<&BoundView::OnValueChanged>(this);
        value->Release();
    }
}

void BoundView::TryRender(bool isModified) {
    if (HasTarget()) Guard(this, [&] { RenderValues(isModified); });
}

std::vector<std::string> BoundView::FindMistakes(const SceneObject& root, bool isScene) {
    std::vector<std::string> mistakes;
    for (const Ref<BoundView>& view : root.FindAllBelow<BoundView>(Search::All)) {
        for (IBoundValue* value : view->GetDefinedValues()) {
            value->SetView(view->GetObject());
            const char* mistake = nullptr;
            if (value->IsBound()) {
                if (!value->BindingData()->Boxed().IsNone() && !value->CanRead()) mistake = "needs a converter";
            } else if (value->Key().empty() ? isScene && value->RequireBinding() : isScene || value->Owner()) {
                mistake = "leads to no observable";
            }
            if (mistake != nullptr) {
                mistakes.push_back(fmt::format("{}: the path \"{}\" {}", view->ToString(), value->Key(), mistake));
            }
            value->Release();
        }
    }
    return mistakes;
}

}  // namespace Tolvar::SDK
