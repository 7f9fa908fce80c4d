/*
 * Adds a badge to an item card, hidden by each Init and shown again by SetBadge, so SetBadge has
 * to be called after Init.
 */
#include "itemgui/widgets/BadgeItemPrefab.h"

#include "engine/canvas/Label.h"

namespace Tolvar::SDK {

void BadgeItemPrefab::Describe(TypeBuilder<BadgeItemPrefab>& type) {
    type.Name("BadgeItemPrefab")
        .Base<ItemPrefab>()
        .Field("badge", &BadgeItemPrefab::badge)
        .Field("badgeText", &BadgeItemPrefab::badgeText);
}

void BadgeItemPrefab::OnCreate() {
    ItemPrefab::OnCreate();
    // A label that was assigned explicitly takes precedence over the search.
    if (badge && !badgeText) badgeText = badge->FindBelow<Label>(Search::All);
}

void BadgeItemPrefab::Init(const Ref<DatabaseEntry>& newEntry, const std::string& label,
                           std::optional<Color> textColor) {
    ItemPrefab::Init(newEntry, label, textColor);
    // Cards can be initialised again for another entry, which must not inherit the previous badge.
    HideBadge();
}

void BadgeItemPrefab::SetBadge(const std::string& label) const {
    if (!badge) return;
    badge->SetActive(true);
    if (badgeText) badgeText->SetText(label);
}

void BadgeItemPrefab::HideBadge() const {
    if (badge) badge->SetActive(false);
}

}  // namespace Tolvar::SDK
