/*
 * Tracks whether a reusable item is set up, announces changes of that state, and colours a graphic
 * together with its outline and shadow.
 */
#include "gui/lists/GUIItem.h"

#include "core/runtime/AudioController.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Outline.h"
#include "engine/canvas/Shadow.h"
#include "gui/fonts/FontColorSettings.h"

namespace Tolvar::SDK {

void GUIItem::Describe(TypeBuilder<GUIItem>& type) {
    type.Name("GUIItem")
        .Base<Component>()
        .Field("SoundOnAppear", &GUIItem::soundOnAppear)
        .Property("index", &GUIItem::index);
}

void GUIItem::Init() {
    // Only the first Init after creation or Deinit plays the sound, so refreshing an item in use
    // stays silent. The flag is set before the event, so listeners already see the item as
    // initialised.
    if (!isInitialized) PlaySoundOnAppear();
    isInitialized = true;
    OnInit.Raise(*this);
}

void GUIItem::Deinit() {
    isInitialized = false;
    OnDeInit.Raise(*this);
}

void GUIItem::PlaySoundOnAppear() const {
    if (!soundOnAppear.empty()) AudioController::Play(soundOnAppear);
}

void GUIItem::ExtendedChangeColor(Color color, Graphic& text) {
    text.SetColor(color);
    // Only exact matches count as bad or good; other colours, even close ones, get the standard
    // outline.
    const Color back = color == FontColorSettings::BadColor()    ? FontColorSettings::BadOutlineColor()
                       : color == FontColorSettings::GoodColor() ? FontColorSettings::GoodOutlineColor()
                                                                 : FontColorSettings::StandartOutlineColor();
    if (const Ref<Outline> outline = text.Find<Outline>()) outline->SetColor(back);
    if (const Ref<Shadow> shadow = text.Find<Shadow>()) shadow->SetColor(back);
}

}  // namespace Tolvar::SDK
