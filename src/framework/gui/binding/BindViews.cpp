#include "gui/binding/BindViews.h"

#include "engine/log/Log.h"
#include "gui/lists/GUIItem.h"

namespace Tolvar::SDK {

void BindRawImage::Render() {
    const Ref<Texture> texture = Value();
    target->SetTexture(texture);
    target->SetEnabled(static_cast<bool>(texture));
}

void BindColor::Describe(TypeBuilder<BindColor>& type) {
    type.Base<BindLabel>().Field("recolorOutlines", &BindColor::recolorOutlines);
}

void BindColor::ExtendedChangeColor(Color color) {
    if (!target) return;
    recolorOutlines ? GUIItem::ExtendedChangeColor(color, *target) : target->SetColor(color);
}

void BindActiveStatus::Render() {
    if (const Ref<SceneObject> object = Cast<SceneObject>(target)) {
        object->SetActive(Value());
    } else if (const Ref<Rect> rect = Cast<Rect>(target)) {
        rect->GetObject().SetActive(Value());
    } else if (const Ref<Component> component = Cast<Component>(target)) {
        component->SetEnabled(Value());
    } else {
        Log::Error("Not supported type: {}", target->GetType().ShortName());
    }
}

// Other listeners stay, because the button's own sound and animation are among them.
void BindButton::Render() {
    target->OnClick.Remove<&BindButton::RunAction>(this);
    target->OnClick.Add<&BindButton::RunAction>(this);
    target->SetUsable(static_cast<bool>(Value()));
}

void BindButton::OnDisable() {
    if (target) target->OnClick.Remove<&BindButton::RunAction>(this);
    BindLabel::OnDisable();
}

void BindButton::RunAction() {
    if (const Action<> action = Value()) action();
}

std::optional<int> BindModeSwitcher::GetMode() {
    const std::variant<int, std::string> mode = Value();
    const int index = mode.index() == 0 ? std::get<int>(mode) : target->ModeIndex(std::get<std::string>(mode));
    return index >= 0 && index < target->Count() ? std::optional(index) : std::nullopt;
}

void BindModeSwitcher::RenderValues(bool isModified) {
    const std::optional<int> mode = GetMode();
    if (!mode) return;
    if (!isModified) target->ResetMode();  // applies the whole mode, even if it is already the current one
    target->SetMode(*mode);
}

void BindSlider::Describe(TypeBuilder<BindSlider>& type) {
    type.Base<BindLabelBase>()
        .Field("value", &BindSlider::value)
        .Field("max", &BindSlider::max)
        .Field("instant", &BindSlider::instant);
}

std::vector<IBoundValue*> BindSlider::GetDefinedValues() {
    if (max.Key().empty()) return {&value};
    return {&value, &max};
}

void BindSlider::RenderValues(bool isModified) {
    target->SetMax(max.GetOrDefault(-1));
    instant || !isModified ? target->SetInstant(value.Value()) : target->Set(value.Value());
}

void BindValueSlider::Describe(TypeBuilder<BindValueSlider>& type) {
    type.Base<BindLabel>()
        .Field("ValueMultiplier", &BindValueSlider::valueMultiplier)
        .Field("MaxValue", &BindValueSlider::maxValue)
        .Field("Instant", &BindValueSlider::instant);
}

void BindValueSlider::Render() {
    const float shown = Value() * valueMultiplier;
    instant ? target->SetInstant(shown, maxValue) : target->Set(shown, maxValue);
}

}  // namespace Tolvar::SDK
