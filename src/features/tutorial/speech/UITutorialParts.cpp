/*
 * Fills and clears the widgets of a keyed tutorial window. Parts add themselves to
 * UITutorialController on creation and withdraw on destruction. PreOpen resets a part, and Open
 * then gets a record by its base type and casts it to the part's own UIData. A failed cast leaves
 * the part as PreOpen left it, so records of different types can share a key.
 */
#include "tutorial/speech/UITutorialParts.h"

#include "tutorial/speech/UITutorialController.h"

namespace Tolvar::SDK {

void UITutorialPart::Describe(TypeBuilder<UITutorialPart>& type) {
    type.Base<Component>().Field("Key", &UITutorialPart::key);
}

void UITutorialPart::OnCreate() { UITutorialController::RegPart(*this); }

void UITutorialPart::OnDestroy() { UITutorialController::UnregPart(*this); }

void UITutorialText::Describe(TypeBuilder<UITutorialText>& type) {
    type.Base<UITutorialPart>().Field("text", &UITutorialText::text);
}

void UITutorialText::UIData::Describe(TypeBuilder<UIData>& type) {
    // Four records here are called UIData, so the name qualified with the part is what tells them
    // apart in content.
    type.Name("UITutorial.UITutorialText+UIData").Base<UITutorialData>().Field("text", &UIData::text);
}

void UITutorialText::Open(const UITutorialData& data) {
    const auto* record = dynamic_cast<const UIData*>(&data);
    if (record != nullptr && text) text->SetText(record->text.Text());
}

void UITutorialText::PreOpen() {
    if (text) text->SetText("");
}

void UITutorialEntityIcon::Describe(TypeBuilder<UITutorialEntityIcon>& type) {
    type.Base<UITutorialPart>().Field("icon", &UITutorialEntityIcon::icon);
}

void UITutorialEntityIcon::UIData::Describe(TypeBuilder<UIData>& type) {
    type.Name("UITutorial.UITutorialEntityIcon+UIData").Base<UITutorialData>().Field("entity", &UIData::entity);
}

void UITutorialEntityIcon::Open(const UITutorialData& data) {
    const auto* record = dynamic_cast<const UIData*>(&data);
    if (record != nullptr && record->entity && icon) icon->SetSprite(record->entity->Icon());
}

void UITutorialEntityIcon::PreOpen() {
    // An empty sprite removes the icon of an earlier opening, which would stay if the new records
    // bring no entity for this part.
    if (icon) icon->SetSprite({});
}

void UITutorialEntityPrefab::Describe(TypeBuilder<UITutorialEntityPrefab>& type) {
    type.Base<UITutorialPart>().Field("_pool", &UITutorialEntityPrefab::_pool);
}

void UITutorialEntityPrefab::UIData::Describe(TypeBuilder<UIData>& type) {
    type.Name("UITutorial.UITutorialEntityPrefab+UIData").Base<UITutorialData>().Field("entity", &UIData::entity);
}

void UITutorialEntityPrefab::Open(const UITutorialData& data) {
    const auto* record = dynamic_cast<const UIData*>(&data);
    if (record == nullptr || !record->entity || !_pool) return;
    const Ref<SceneObject> figure = _pool->Init(record->entity->ViewTemplate());
    // A figure without a UITutorialEntityView is still shown; it just doesn't react to the key.
    if (const auto view = figure ? figure->Find<UITutorialEntityView>() : nullptr) view->Init(record->key);
}

void UITutorialEntityPrefab::PreOpen() {
    if (_pool) _pool->Deinit();
}

void UITutorialInstantComplete::Describe(TypeBuilder<UITutorialInstantComplete>& type) { type.Base<UITutorialPart>(); }

void UITutorialInstantComplete::UIData::Describe(TypeBuilder<UIData>& type) {
    type.Name("UITutorial.UITutorialInstantComplete+UIData").Base<UITutorialData>();
}

void UITutorialInstantComplete::Open(const UITutorialData& data) {
    // The record has no field of its own: its type alone is the signal to go on.
    if (dynamic_cast<const UIData*>(&data) != nullptr) GUIController::UITutorialNext();
}

void UITutorialEntityView::Describe(TypeBuilder<UITutorialEntityView>& type) {
    type.Base<Component>().Field("animators", &UITutorialEntityView::animators);
}

void UITutorialEntityView::Init(const std::string& key) {
    for (const Ref<StateAnimator>& animator : animators) {
        // The check lets animators with different parameters share the list. With the key "wave",
        // an animator that has no such parameter is passed over.
        if (animator && animator->HasParameter(key)) animator->SetTrigger(key);
    }
}

}  // namespace Tolvar::SDK
