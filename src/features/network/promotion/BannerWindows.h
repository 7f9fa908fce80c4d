#pragma once

#include <string>

#include "gui/windows/WindowBase.h"
#include "items/stacks/Item.h"
#include "network/promotion/GamePromo.h"

namespace Engine {
class Button;
}

namespace Tolvar::SDK {

class BannerButton;
class ModeSwitcher;

/// The base of windows that page through random banners. It works without a router, in its mode "No banner".
class BannerRouterWindow : public WindowBase {
public:
    static void Describe(TypeBuilder<BannerRouterWindow>& type);

    static constexpr std::string_view HasBannerMode = "Banner", NoBannerMode = "No banner";

    const Shared<GamePromo>& CurrentGame() const { return current.game; }
    const Shared<LoadedBase>& CurrentPromo() const { return current.file; }
    /// Hides the banner and chooses another.
    void LoadBanner();
    /// Shows the current banner, or a new one if `clear` is set or there is none.
    void Next(bool clear);

    void OnDisable() override;

protected:
    BannerRouterWindow() = default;

    /// Overrides must call the base.
    void OnOpen() override;

    Ref<ModeSwitcher> ViewModes;

private:
    Ref<BannerButton> bannerButton;
    Ref<Button> prevButton, nextButton;

    PromoChoice current;
};

/// A window of banners whose layout has mode 0 with a banner and mode 1 without.
class UISuperFriendly final : public BannerRouterWindow {
public:
    static void Describe(TypeBuilder<UISuperFriendly>& type) { type.Base<BannerRouterWindow>(); }

    /// A task on a social network. The window doesn't offer any yet.
    struct FbQuest {
        std::string Tag;
        Shared<Item> Reward;
        int Parameter = 0;
    };

    void SetVisibleBanner(bool visible);

private:
    void OnOpen() override;
};

/// Shows the banner of one game. Open it with the game's name as its argument.
class InviteWindow final : public WindowBase {
public:
    static void Describe(TypeBuilder<InviteWindow>& type);

    using WindowBase::Open;
    /// Does nothing unless `argument` is a text.
    void Open(const Value& argument) override;
    /// A handler for the back key. If no window was open, it opens this one, or returns home from a visit.
    void OnReturn(bool wasAnyWindowOpen);

private:
    bool TryOpen() override;
    void OnOpen() override;

    Ref<Button> closeButton, downloadButton;
    Ref<ModeSwitcher> inviteVisuals;  // its modes are named after the games
    Ref<BannerButton> bannerButton;
    std::string gameName;

    PromoChoice current;
};

}  // namespace Tolvar::SDK
