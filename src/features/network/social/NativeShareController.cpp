/*
 * Builds what the player shares and passes it to the installed share sheet. Share combines the
 * request with the scene's NativeShareData, and its callback turns the sheet's result into
 * OnShared. A screenshot request first waits for the frame to be drawn and then goes through Share
 * as a file path. DesktopShareSheet is one such sheet, which installs itself when created.
 */
#include "network/social/NativeShareController.h"

#include <filesystem>

#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "core/runtime/Messages.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/gpu/Pixels.h"
#include "engine/gpu/Window.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK::Network {

namespace {

std::string UniqueImageName() { return fmt::format("shared_{}.png", Clocks::time); }

Routine<> ShareWhenDrawn(NativeShareController::Request request) {
    co_await Drawn();
    // Share prefers `image` to `imagePath`, so an image left here would replace the screenshot.
    request.image = nullptr;
    request.imagePath = NativeShareController::TakeScreenshot();
    request.sign = true;
    NativeShareController::Share(request);
}

}  // namespace

void NativeShareData::Describe(TypeBuilder<NativeShareData>& type) {
    type.Base<Component>()
        .Field("shareLinkTitle", &NativeShareData::shareLinkTitle)
        .Field("shareLink", &NativeShareData::shareLink)
        .Field("shareImage", &NativeShareData::shareImage)
        .Field("hashtags", &NativeShareData::hashtags);
}

void NativeShareData::OnCreate() {
    // The first component stays in use, and a later one removes itself.
    if (instance) return DestroyNow();
    instance = this;
}

void NativeShareController::Share(const Request& request) {
    const Ref<NativeShareData> data = NativeShareData::Instance();
    // Returns without raising OnShared, so a caller can't count on an event here.
    if (!data) return;
    IShareSheet::Content content{.title = request.title, .text = request.text};
    // The caller's tags come before the game's own: "Hi" with "a" and then "b" becomes "Hi #a #b".
    for (const std::string& tag : request.hashtags) content.text += " #" + tag;
    for (const std::string& tag : data->hashtags) content.text += " #" + tag;
    content.text += "\n\n";
    if (request.sign) content.text += data->shareLinkTitle.Get({data->shareLink});

    // The caller's image comes first, then the caller's file, then the game's stock picture. A
    // path of blanks counts as no file.
    if (request.image) {
        content.image = request.image;
        content.imageName = UniqueImageName();
    } else if (!Utf8::Trim(request.imagePath).empty()) {
        content.imagePath = request.imagePath;
    } else if (data->shareImage) {
        content.image = data->shareImage;
        content.imageName = "shared_image.png";
    }

    // The tag is copied because `request` is only a reference and the sheet may report after Share
    // has returned.
    const auto report = [tag = request.statTag](ShareResult result, const std::string& target) {
        OnShared.Raise({result, target, tag});
    };
    // Without a sheet the failure is still reported, with an empty target.
    provider ? provider->Show(content, {data.Get(), report}) : report(ShareResult::NotShared, {});
}

void NativeShareController::TakeScreenshotAndShare(Request request) {
    Delay::Coroutine(ShareWhenDrawn(std::move(request)));
}

std::string NativeShareController::TakeScreenshot() {
    if (Gpu::Window::Current() == nullptr) throw std::runtime_error("There is no window to take a screenshot of");
    const std::string& folder = Device::Current().application.cacheFolder;
    const std::string path = folder + '/' + UniqueImageName();
    Files::MakeFolder(folder);
    // The conversion to Rgb24 drops the alpha channel, so the picture has no transparent parts.
    Gpu::Window::Current()->Read().As(Gpu::PixelFormat::Rgb24).SavePng(path);
    return path;
}

void DesktopShareSheet::Describe(TypeBuilder<DesktopShareSheet>& type) {
    type.Base<Component>()
        .Field("copiedText", &DesktopShareSheet::copiedText)
        .Field("savedText", &DesktopShareSheet::savedText);
}

void DesktopShareSheet::Show(const Content& content, const Action<ShareResult, const std::string&>& onDone) {
    constexpr float MessageSeconds = 5;
    std::string message = copiedText.Text();
    if (content.image || !content.imagePath.empty()) {
        const std::string folder = Device::Current().application.dataFolder + "/Shared/";
        // Only the last part of a path is kept, so "/cache/a.png" is saved as "a.png" in the
        // Shared folder.
        const std::string file =
            folder + (content.image ? content.imageName : std::filesystem::path(content.imagePath).filename().string());
        const std::vector<uint8_t> picture =
            content.image ? content.image->Picture().Read().EncodePng() : Files::ReadBytes(content.imagePath);
        // The checks run in this order, so an empty picture creates no folder and no file.
        if (picture.empty() || !Files::MakeFolder(folder) || !Files::Write(file, picture)) {
            Log::Error("Can't save the picture as {}", file);
            // Leaves before the clipboard is touched, so a failed share doesn't overwrite what the
            // player had copied.
            return onDone(ShareResult::NotShared, std::string());
        }
        message = savedText.Get({file});
    }
    Device::Current().SetClipboard(content.text);
    Messages::Show(message, MessageSeconds);
    onDone(ShareResult::Shared, std::string("clipboard"));
}

}  // namespace Tolvar::SDK::Network
