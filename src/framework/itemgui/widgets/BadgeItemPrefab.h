#pragma once

#include "itemgui/widgets/ItemPrefab.h"

namespace Tolvar::SDK {

/// An item card with a badge in its corner.
class BadgeItemPrefab final : public ItemPrefab {
public:
    static void Describe(TypeBuilder<BadgeItemPrefab>& type);

    using ItemPrefab::Init;
    /// Also hides the badge.
    void Init(const Ref<DatabaseEntry>& entry, const std::string& label, std::optional<Color> textColor) override;
    void SetBadge(const std::string& label) const;
    void HideBadge() const;

    void OnCreate() override;

private:
    Ref<SceneObject> badge;
    Ref<Label> badgeText;  // Defaults to the first label inside `badge`.
};

}  // namespace Tolvar::SDK
