#include "core/config/CloudContentDelivery.h"

#include <filesystem>

#include "core/runtime/SmartCoroutine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Catalogue.h"
#include "engine/assets/TextAsset.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

std::string CloudContentDelivery::LoadPath() {
    const Ref<TextAsset> address = Assets::Get<TextAsset>(std::string(AddressAssetName) + ".txt");
    return address ? std::string(Utf8::Trim(address->Text())) : "";
}

bool CloudContentDelivery::OpenCatalogue(std::string location) {
    if (location.starts_with(LoadPathValue)) location.replace(0, LoadPathValue.size(), LoadPath());
    const ApplicationInfo& application = Device::Current().application;
    const std::filesystem::path data = application.dataFolder, offered = data / location;
    if (location.empty() || !Files::Exists(offered / "catalogue.json")) return false;
    const std::filesystem::path cache =
        application.cacheFolder.empty() ? application.dataFolder : application.cacheFolder;
    return Catalogue::Open(offered, cache / "downloaded");
}

void CloudServices::Start(Shared<CloudServices> services) {
    SmartCoroutine::Start(InitializeAndLog(std::move(services)));
}

Routine<> CloudServices::InitializeAndLog(Shared<CloudServices> services) {
    try {
        co_await services->Initialize(Production);
    } catch (const std::exception& error) {
        Log::Error("{}", error.what());
    }
}

}  // namespace Tolvar::SDK
