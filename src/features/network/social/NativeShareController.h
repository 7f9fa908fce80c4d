#pragma once

#include "core/facades/Facade.h"
#include "core/localisation/StringLocale.h"
#include "engine/drawing/Texture.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK::Network {

enum class ShareResult { Unknown, Shared, NotShared };

/// The platform's way to pass text and a picture on to other applications.
class IShareSheet {
public:
    struct Content {
        std::string title = {}, text = {};
        /// The attachment: `image` under the file name `imageName`, or else the file at `imagePath`, or nothing.
        Ref<Texture> image = {};
        std::string imageName = {}, imagePath = {};
    };

    virtual ~IShareSheet() = default;
    /// `onDone` gets the result and the name of the target that the player chose.
    virtual void Show(const Content& content, const Action<ShareResult, const std::string&>& onDone) = 0;
};

/// The game's own additions to everything that is shared. Nothing is shared in a scene without it.
class NativeShareData final : public Component {
public:
    static void Describe(TypeBuilder<NativeShareData>& type);
    static const Ref<NativeShareData>& Instance() { return instance; }

    StringLocale shareLinkTitle;  // the sign-off line; {0} is `shareLink`
    std::string shareLink;
    Ref<Texture> shareImage;  // attached if the caller has no picture
    std::vector<std::string> hashtags;

    void OnCreate() override;

private:
    static inline Ref<NativeShareData> instance;
};

/// Composes a text with hashtags and a picture, and hands it to the share sheet.
class NativeShareController : public Facade<IShareSheet> {
public:
    struct Request {
        std::string title = {}, text = {};
        std::vector<std::string> hashtags = {};
        Ref<Texture> image = {};
        std::string imagePath = {};  // used if there is no `image`
        std::string statTag = {};
        bool sign = false;  // appends the sign-off line
    };
    struct Outcome {
        ShareResult result;
        std::string target, statTag;
    };

    static inline StaticEvent<const Outcome&> OnShared;

    static void Share(const Request& request);
    /// Shares `request` with the sign-off line and a picture of this frame, once that is drawn.
    static void TakeScreenshotAndShare(Request request);
    /// Writes what has been drawn as a PNG file in the cache folder, and returns its path. Throws if that fails.
    static std::string TakeScreenshot();
};

/// The share sheet of a desktop. It saves the picture in the data folder, puts the text on the clipboard, and says so.
class DesktopShareSheet final : public Component, public IShareSheet {
public:
    static void Describe(TypeBuilder<DesktopShareSheet>& type);

    void Show(const Content& content, const Action<ShareResult, const std::string&>& onDone) override;

    void OnCreate() override { NativeShareController::Install(this); }

private:
    StringLocale copiedText = "share_copied", savedText = "share_saved";  // {0} is the picture's file
};

}  // namespace Tolvar::SDK::Network
