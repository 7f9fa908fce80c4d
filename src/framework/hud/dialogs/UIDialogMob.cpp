/*
 * Fills a dialog part with a speaker: the bubble text, an animated figure and, where the fields
 * are set, a name and an icon. Name and icon come from the entity record that is looked up by the
 * figure's template, so the figure has to be chosen first. The derived part runs the base Init and
 * then wires the button in the bubble. Since parts are reused, OnDisable puts the portrait's
 * sprite back and drops the click handler.
 */
#include "hud/dialogs/UIDialogMob.h"

#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "engine/assets/Template.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/base/EntityData.h"
#include "units/appearance/MobPrefabPool.h"

namespace Tolvar::SDK {

void UIDialogMob::Describe(TypeBuilder<UIDialogMob>& type) {
    type.Name("UIDialogMob")
        .Base<UIDialogPart>()
        .Field("mobBubble", &UIDialogMob::mobBubble)
        .Field("mobBubbleText", &UIDialogMob::mobBubbleText)
        .Field("mobNameText", &UIDialogMob::mobNameText)
        .Field("prefabPool", &UIDialogMob::prefabPool)
        .Field("portrait", &UIDialogMob::portrait);
}

void UIDialogMob::Init(UIDialog&, const GUIController::DialogElement& element) {
    const auto& data = dynamic_cast<const GUIController::Mob&>(element);
    mobBubbleText->SetText(data.bubbleText);
    mobBubble->SetActive(!data.bubbleText.empty());

    const Ref<CharacterPrefabs> characters = CharacterPrefabs::Instance();
    const CharacterPrefabs::Character* speaker = characters ? characters->GetCharacter(data.id) : nullptr;
    const Ref<Template> figure = speaker != nullptr ? speaker->Prefab : prefabPool->PrefabDefault();
    // A name of nothing but blanks counts as no animation. The default figure gets the pool's
    // first animation even if the element names one.
    const bool hasAnimation = speaker != nullptr && data.animation.find_first_not_of(" \t\r\n") != std::string::npos;
    prefabPool->Init(figure, hasAnimation ? StringHashed(data.animation) : prefabPool->FirstAnimation());

    // Without a record the name is cleared, or a reused part would still show the previous
    // speaker's.
    const Ref<EntityData> record = characters && figure ? characters->GetFromPrefab(*figure) : nullptr;
    if (mobNameText) mobNameText->SetText(record ? ExLocalization::CapitalLocalize(record->Title()) : "");
    if (!portrait || !record || !record->Icon()) return;
    // Saved only while nothing is saved yet, so a second Init without OnDisable in between can't
    // mistake the previous speaker's icon for the original sprite.
    if (!replacedPicture) replacedPicture = portrait->GetSprite();
    portrait->SetSprite(record->Icon());
}

void UIDialogMob::OnDisable() {
    // The exchange empties the saved sprite, so a repeated call changes nothing.
    if (portrait && replacedPicture) portrait->SetSprite(std::exchange(replacedPicture, nullptr));
}

void UIDialogMobButton::Describe(TypeBuilder<UIDialogMobButton>& type) {
    type.Name("UIDialogMobButton")
        .Base<UIDialogMob>()
        .Field("mobBubbleButtonText", &UIDialogMobButton::mobBubbleButtonText)
        .Field("mobBubbleButton", &UIDialogMobButton::mobBubbleButton);
}

void UIDialogMobButton::Init(UIDialog& dialog, const GUIController::DialogElement& element) {
    UIDialogMob::Init(dialog, element);
    const auto& data = dynamic_cast<const GUIController::MobButton&>(element);
    mobBubbleButtonText->SetText(data.buttonText);
    mobBubbleButton->OnClick.Clear();
    if (data.buttonAction) mobBubbleButton->OnClick.Add(this, [action = data.buttonAction] { action(); });
}

// Releases whatever the click handler has captured.
void UIDialogMobButton::OnDisable() {
    UIDialogMob::OnDisable();
    if (mobBubbleButton) mobBubbleButton->OnClick.Clear();
}

}  // namespace Tolvar::SDK
