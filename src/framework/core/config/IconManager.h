#pragma once

#include "core/config/DataManager.h"
#include "core/enums/IEnumDictionary.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

/// Pictures that windows, bubbles and buttons share.
enum class Icons : int {
    ok = 1,
    cancel = 2,
    defaultItem = 3,
    basket_start = 4,
    citizen = 14,
    area = 15,
    people = 16,
    wip = 18,
    flip = 19,
    facebook = 20,
    storage = 21,
    time = 100
};

/// Holds the sprite of each of the Icons.
class IconManager final : public DataAssetInstance<IconManager> {
public:
    static void Describe(TypeBuilder<IconManager>& type);

    /// Returns none when it has no sprite.
    static Ref<Sprite> Get(Icons icon);

private:
    IEnumDictionary<Icons, Ref<Sprite>> icons;
};

}  // namespace Tolvar::SDK
