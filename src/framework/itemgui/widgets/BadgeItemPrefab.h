#pragma once

#include "itemgui/widgets/ItemPrefab.h"

namespace Tolvar::SDK {

/// A card with a badge on its corner.
class BadgeItemPrefab final : public ItemPrefab {
public:
    static void Describe(TypeBuilder<BadgeItemPrefab>& type);

    using ItemPrefab::Init;
    /// Without the badge.
    void Init(const Ref<DatabaseEntry>& entry, const std::string& label, std::optional<Color> textColor) override;
    void SetBadge(const std::string& label) const;
    void HideBadge() const;

    void OnCreate() override;

private:
    Ref<SceneObject> badge;
    Ref<Label> badgeText;  // none: the first one in the badge
};

}  // namespace Tolvar::SDK
