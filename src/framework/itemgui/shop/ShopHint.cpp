/*
 * Fills and places a pop-up that explains one shop entry. Init() takes the texts, recipes and
 * related entry from an EntityExplanation, and positions the pop-up once its content is complete.
 * currentShown marks what is on display: a second Init() for it hides the pop-up, and OnDisable()
 * clears it so that the same entry can be shown again. OnUpdate() hides the pop-up when a press is
 * released.
 */
#include "itemgui/shop/ShopHint.h"

#include "core/data/NumberShortener.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Rect.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/time/Time.h"
#include "entities/base/EntityData.h"
#include "entities/production/ItemCraftData.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/IconPrefab.h"
#include "gui/windows/GUIManager.h"
#include "hud/hints/UIHint.h"
#include "itemgui/shop/ShopWindow.h"
#include "itemgui/widgets/EntityExplanation.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void ShopHint::Describe(TypeBuilder<ShopHint>& type) {
    type.Name("ShopHint")
        .Base<Component>()
        .Field("descriptionItems", &ShopHint::descriptionItems)
        .Field("hintName", &ShopHint::hintName)
        .Field("produceText", &ShopHint::produceText)
        .Field("showRelated", &ShopHint::showRelated)
        .Field("animalLink", &ShopHint::animalLink)
        .Field("yardLink", &ShopHint::yardLink)
        .Field("iconContainer", &ShopHint::iconContainer)
        .Field("icon", &ShopHint::icon)
        .Field("hintDescription", &ShopHint::hintDescription)
        .Field("populationContainer", &ShopHint::populationContainer)
        .Field("populationDeltaCount", &ShopHint::populationDeltaCount)
        .Field("populationDeltaPattern", &ShopHint::populationDeltaPattern)
        .Field("hintTransform", &ShopHint::hintTransform)
        .Field("cursorOffset", &ShopHint::cursorOffset)
        .Field("pivotBounds", &ShopHint::pivotBounds);
}

void ShopHint::OnCreate() {
    // The lambda reads related at the time of the click, so one subscription serves every entry
    // shown later.
    if (showRelated) showRelated->OnClick.Add(this, [this] { HideAndShow(related); });
}

void ShopHint::Init(const Ref<EntityData>& kind) {
    constexpr double ReleaseOfOpeningTap = 0.1;
    if (!kind || kind == currentShown) return Hide();
    currentShown = kind;
    // The tap that opens the hint also ends with a release. OnUpdate() ignores releases until this
    // time, or that one could close the hint at once.
    openTime = Time::RealNow() + ReleaseOfOpeningTap;
    GetObject().SetActive(true);
    hintName->SetText(ExLocalization::CapitalLocalize(kind->Title()));

    const EntityExplanation about(*kind, animalLink, yardLink);
    related = about.related;
    ShowPopulation(about, kind->IconGUI());
    produceText->SetActive(!about.recipes.empty());
    if (showRelated) showRelated->GetObject().SetActive(static_cast<bool>(related));
    if (hintDescription) {
        std::string text = about.text;
        // The caption stands in for missing recipes. The line break is added only between two
        // non-empty parts: "A" and "B" give "A", a break and "B", while an empty text gives just
        // "B".
        if (about.recipes.empty()) text += (text.empty() || about.caption.empty() ? "" : "\n") + about.caption;
        hintDescription->GetObject().SetActive(!text.empty());
        hintDescription->SetText(text);
    }

    // The list is reused, so rows of the previous entry must go first. The related entry, if there
    // is one, precedes the recipes.
    descriptionItems->Clear();
    descriptionItems->GetObject().SetActive(related || !about.recipes.empty());
    if (related) {
        descriptionItems->GetItem<IconPrefab>()->Init(related->IconGUI(),
                                                      ExLocalization::CapitalLocalize(related->Title()));
    }
    for (const Shared<ItemCraftData>& recipe : about.recipes) {
        descriptionItems->GetItem<IconPrefab>()->Init(
            recipe->Item.data->Icon(),
            Language::Get("shop_yield", {ToStringShortened(recipe->Item.count), Language::SecToTime(recipe->Time)}));
    }
    StayOnScreen();
}

void ShopHint::ShowPopulation(const EntityExplanation& about, const Ref<Sprite>& picture) const {
    // A count of 0 means that the entry has no effect on the population to show. The optional
    // parts are checked one by one, as a layout may have only some of them.
    if (iconContainer) iconContainer->SetActive(about.people > 0);
    if (icon) icon->SetSprite(picture);
    if (populationContainer) {
        populationContainer->GetObject().SetActive(about.people > 0);
        populationContainer->SetMode(about.housesPeople ? 0 : 1);
    }
    if (populationDeltaCount) {
        populationDeltaCount->SetText(Language::Fill(populationDeltaPattern, std::array{std::to_string(about.people)}));
    }
}

// The parameter is a copy, so it stays set even if a caller passes currentShown, which is cleared
// when the object is disabled.
void ShopHint::HideAndShow(Ref<EntityData> kind) {
    Hide();
    if (const auto shop = GUIManager::GetWindow<ShopWindow>(); shop && kind) shop->changeCategory(kind);
}

void ShopHint::StayOnScreen() const {
    const Vec3 place =
        GUIManager::PositionConvert(CoordSpace::UISpace, CoordSpace::ScreenSpace, GetObject().Position());
    const float height = place.y / Screen::Size().y;
    // The pivot follows the relative height on the screen. With the default bounds and offset, a
    // height of 0.9 gives a pivot of 0.9 and a shift of (0.9 - 0.5) * 2 * 8 = 6.4. The middle
    // gives no shift, and the ends give -8 and 8.
    const float pivot = Clamp(height, pivotBounds.x, pivotBounds.y);
    hintTransform->SetPivot({0, pivot});
    hintTransform->SetAnchoredPosition({0, (pivot - 0.5f) * 2 * cursorOffset});
    // The layout is rebuilt first, so that the correction below works with the size of the new
    // content.
    Layout::Rebuild(hintTransform->GetObject());
    UIHint::KeepOnScreen(*hintTransform);
}

void ShopHint::Hide() { GetObject().SetActive(false); }

void ShopHint::OnUpdate() {
    if (currentShown && Time::RealNow() > openTime && Input::WentUp()) Hide();
}

}  // namespace Tolvar::SDK
