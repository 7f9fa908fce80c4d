#pragma once

#include <vector>

#include "engine/input/PointerEvent.h"
#include "gui/videos/ButtonsBox.h"
#include "network/promotion/GamePromo.h"

namespace Engine {
class Label;
class TextureImage;
class Tween;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class ModeSwitcher;

/// Shows one picture of a promoted game and the reward for installing it. A tap opens the game's store page. All parts
/// of its layout are optional.
class BannerButton : public Component, public IPointerClick {
public:
    static void Describe(TypeBuilder<BannerButton>& type);

    enum class RewardModes : uint8_t { Reward, NoReward };

    /// Raised with the picture's type and file code when a promotion has been put on a button.
    static StaticEvent<PromoType, const std::string&> OnShow;

    /// Loads and shows a promotion. Run it on the scheduler, since the button may be inactive.
    Routine<> Init(PromoChoice choice);
    const PromoChoice& Shown() const { return promo; }
    RewardModes Mode() const;
    void SetMode(RewardModes mode);

    void OnPointerClick(PointerEvent& event) override;
    void OnDisable() override;

protected:
    PromoChoice promo;

private:
    /// Returns false if the button was destroyed or given another promotion while the picture was loading.
    Routine<bool> GetTexture(Shared<LoadedBase> file);
    void CheckGif();
    void ShowPicture(const Ref<Texture>& picture) const;
    void ShowReward();

    Ref<Label> text;
    Ref<TextureImage> img;
    Ref<GifSprite> gif;
    Ref<GUIList> rewardsList;
    int maxRewardsListed = -1;  // no limit unless it is positive
    Ref<ModeSwitcher> modeSwitcher;
    std::vector<Ref<SceneObject>> rewardIcons;  // used if there is no list
};

/// A promotion icon for a ButtonsBox.
class BannerRotatingButton final : public BannerButton, public IRotatingButton {
public:
    static void Describe(TypeBuilder<BannerRotatingButton>& type);

    bool IsReady() const override;
    void RefreshRotating() override;

private:
    Routine<> Refresh();
};

/// Pops up a random promotion icon in a fixed rhythm.
class BannerRouterButton final : public BannerButton {
public:
    static void Describe(TypeBuilder<BannerRouterButton>& type);

    void OnCreate() override;
    void OnDestroy() override;

private:
    void HandleInitialized();
    void StartTimer(int seconds);
    void ChooseIcon();
    Routine<> ShowIcon();

    int rotationPeriod = 8;   // the seconds for which an icon stays
    int firstShowDelay = 15;  // the seconds from the router's initialisation to the first icon
    int delayPeriod = 30;     // the seconds between two icons
    Ref<Tween> scaler;        // its object is inactive between icons

    RoutineRef<> show;
};

}  // namespace Tolvar::SDK
