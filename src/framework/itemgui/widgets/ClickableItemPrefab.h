#pragma once

#include "itemgui/widgets/ItemPrefab.h"

namespace Engine {
class ScaleTween;
}

namespace Tolvar::SDK {

/// An item card with a pulsing icon. It shows counts without abbreviation.
class ClickableItemPrefab final : public ItemPrefab {
public:
    static void Describe(TypeBuilder<ClickableItemPrefab>& type);

    using ItemPrefab::Init;
    /// Shows `count` and `need` as whole numbers, for example "2/5".
    void Init(int id, double count, double need);

    void MaximazeIcon() const;
    void MinIcon() const;

    void OnCreate() override;

private:
    Ref<ScaleTween> iconScaleTweener;
};

}  // namespace Tolvar::SDK
