#pragma once

#include "itemgui/widgets/ItemPrefab.h"

namespace Engine {
class ScaleTween;
}

namespace Tolvar::SDK {

/// A card with a pulse, which shows counts in full.
class ClickableItemPrefab final : public ItemPrefab {
public:
    static void Describe(TypeBuilder<ClickableItemPrefab>& type);

    using ItemPrefab::Init;
    /// "2/5", in whole numbers.
    void Init(int id, double count, double need);

    void MaximazeIcon() const;
    void MinIcon() const;

    void OnCreate() override;

private:
    Ref<ScaleTween> iconScaleTweener;
};

}  // namespace Tolvar::SDK
