#pragma once

#include "itemgui/widgets/ItemPrefab.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Engine {
class Tween;
}

namespace Tolvar::SDK {

/// An item card that shows a check mark once the player has enough of the item.
class MarkedItemPrefab : public ItemPrefab {
public:
    static void Describe(TypeBuilder<MarkedItemPrefab>& type);

    enum class ItemMode : uint8_t { Marked, NotMarked };

    using ItemPrefab::Init;
    void Init(const Ref<DatabaseEntry>& entry, const std::string& label, std::optional<Color> textColor) override;
    void Init(const Ref<DatabaseEntry>& entry, double needed, double owned) override { Init(entry, needed, owned, 0); }
    /// Plays the card's entrance animation after `delay` seconds.
    void Init(const Ref<DatabaseEntry>& entry, double needed, double owned, float delay);
    virtual void ShowMark(float delay);

    void OnCreate() override;

protected:
    /// Applies `mode` even if it is already the current one.
    template<class E>
    void SetMode(E mode) {
        if (!modes) return;
        modes->ResetMode();
        modes->SetMode(mode);
    }

private:
    Routine<> ComeIn(float delay);

    Ref<SceneObject> mark;
    Ref<StateAnimator> anims;
    Ref<ModeSwitcher> modes;
    std::vector<Ref<Tween>> tweeners;
};

}  // namespace Tolvar::SDK
