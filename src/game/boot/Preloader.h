#pragma once

#include <vector>

#include "core/localisation/StringLocale.h"
#include "engine/scene/SceneLoad.h"

namespace Engine {
class Label;
class Opacity;
}  // namespace Engine

namespace Tolvar::SDK {

class Slider;

/// The boot screen. It shows the loading progress and closes once the game scene and the player's profile have loaded.
class Preloader final : public Component {
public:
    static void Describe(TypeBuilder<Preloader>& type);

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    Routine<> Run();
    Routine<> SwitchOn();
    void FollowLoading();
    void ShowNextMessage();
    void ShowPercent(float share);
    void FinishLoading() { isProfileLoaded = true; }

    std::string roomName;
    Ref<Label> loadingText, percentText;
    Ref<Slider> progressbar;
    Ref<SceneObject> loadingIcon, background;
    Ref<Opacity> alphaCanvas, alphaProgressbar;
    float deltaTime = 8;  // Real seconds between loading messages.
    std::vector<StringLocale> loadingMessages;
    StringLocale defaultLoadMessage;  // Shown after all of `loadingMessages`.
    std::vector<Ref<SceneObject>> additionalObjects;

    Shared<SceneLoad> loader;
    bool isProfileLoaded = false;
    double startTime = 0, nextMessageTime = 0, pulse = 0;
    std::vector<StringLocale> messagesLeft;
};

}  // namespace Tolvar::SDK
