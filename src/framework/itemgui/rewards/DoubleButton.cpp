/*
 * Offers the item on a reward widget once more in return for a video. The widget's init event
 * subscribes the button's click; the click notes the item and its count, chooses an ad action ID
 * and hands WatchVideo a callback that does the giving. The subscription ends only inside that
 * callback, together with the change of the widget's mode, and the next init sets it up again.
 */
#include "itemgui/rewards/DoubleButton.h"

#include <charconv>

#include "engine/canvas/widgets/Button.h"
#include "gui/videos/IAdActionIdProvider.h"
#include "gui/videos/WatchVideo.h"
#include "gui/windows/WindowBase.h"
#include "itemgui/widgets/ItemPrefabCustom.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

namespace {

/// Returns the first number in `text`, or 0 if there is none.
double FirstNumberIn(std::string_view text) {
    double number = 0;
    const size_t start = text.find_first_of("0123456789");
    if (start != std::string_view::npos) {
        // from_chars doesn't skip leading text, hence the search for a digit, and it stops at the
        // first character that can't continue the number: "x25 pcs" gives 25.
        std::from_chars(text.data() + start, text.data() + text.size(), number, std::chars_format::fixed);
    }
    return number;
}

}  // namespace

void DoubleButton::Describe(TypeBuilder<DoubleButton>& type) {
    type.Name("DoubleButton")
        .Base<Component>()
        .Field("owner", &DoubleButton::owner)
        .Field("button", &DoubleButton::button)
        .Field("getAdTagFromParent", &DoubleButton::getAdTagFromParent)
        .Field("adTag", &DoubleButton::adTag)
        .Field("mode", &DoubleButton::mode);
}

// A widget in a closed window is filled before its components are created.
void DoubleButton::OnCreate() {
    owner->OnInit.Add<&DoubleButton::OnInit>(this);
    if (owner->IsInitialized()) OnInit();
}

void DoubleButton::OnInit() { click.Add<&DoubleButton::HandleClick>(button->OnClick, this); }

void DoubleButton::HandleClick() {
    // Item and count are taken at the click and captured by value, so refilling the widget while
    // the video runs doesn't change what is given. The text is only the fallback for a widget
    // without a count.
    const auto give = [this, item = owner->GetItemData(),
                       count = owner->ShownCount().value_or(FirstNumberIn(owner->ItemText()))] {
        click.Clear();
        owner->SetMode(mode);
        // Without an item the offer is still used up and the mode still changes; only the
        // inventory stays as it was.
        if (!item) return;
        PlayerItems::Current()->AddItem(item->ID(), count, &GetObject(), ProcessMethod::NoCheck, DisplayType::Hidden);
    };
    WatchVideo(GetAdActionId(), Action<>(this, give), 1);
}

std::string DoubleButton::GetAdActionId() const {
    if (!getAdTagFromParent) return adTag;
    const IAdActionIdProvider* chosen = nullptr;
    // The walk starts at the button's own object. A closed window is remembered, but the search
    // goes on, and from then on only an open window can replace it; a provider that isn't a window
    // ends the search only if nothing was chosen before it.
    for (Ref<SceneObject> object = &GetObject(); object; object = object->Parent()) {
        const IAdActionIdProvider* provider = object->Find<IAdActionIdProvider>().Get();
        if (provider == nullptr) continue;
        const auto* window = dynamic_cast<const WindowBase*>(provider);
        // The nearest provider wins, unless it is a closed window inside an open one.
        const bool isFinal = window != nullptr ? window->IsOpened() : chosen == nullptr;
        if (isFinal || chosen == nullptr) chosen = provider;
        if (isFinal) break;
    }
    const std::string tag = chosen != nullptr ? chosen->AdActionId() : "";
    return tag.empty() ? adTag : tag;
}

}  // namespace Tolvar::SDK
