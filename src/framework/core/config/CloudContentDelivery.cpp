/*
 * Resolves a content location and opens its catalogue, and runs the set-up of cloud services as a
 * background routine. The two parts share no state.
 */
#include "core/config/CloudContentDelivery.h"

#include "core/runtime/SmartCoroutine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Catalogue.h"
#include "engine/assets/ContentFolders.h"
#include "engine/assets/TextAsset.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/http/Http.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

std::string CloudContentDelivery::LoadPath() {
    const Ref<TextAsset> address = Assets::Get<TextAsset>(std::string(AddressAssetName) + ".txt");
    // Trimming drops a line break at the end of the file, which would otherwise become part of the
    // location.
    return address ? std::string(Utf8::Trim(address->Text())) : "";
}

bool CloudContentDelivery::OpenCatalogue(std::string location) {
    // Only the prefix is replaced: with the address "base", the placeholder followed by "/a"
    // becomes "base/a".
    if (location.starts_with(LoadPathValue)) location.replace(0, LoadPathValue.size(), LoadPath());
    if (location.empty()) return false;
    const bool isRemote = Http::IsWebAddress(location), isInstalled = !isRemote && !location.starts_with('/');
    if (isInstalled) location = ContentFolders::Installed(location);
    // A web address can't be checked on disk, so it goes to Catalogue::Open untested.
    if (!isRemote && !Files::Exists(location + "/catalogue.json")) return false;
    if (isInstalled) return Catalogue::OpenInstalled(location);
    const ApplicationInfo& application = Device::Current().application;
    const std::string& cache = application.cacheFolder.empty() ? application.dataFolder : application.cacheFolder;
    return Catalogue::Open(location, cache + "/downloaded");
}

void CloudServices::Start(Shared<CloudServices> services) {
    SmartCoroutine::Start(InitializeAndLog(std::move(services)));
}

// Taking the pointer by value keeps the services alive in the coroutine's frame while Initialize
// is suspended.
Routine<> CloudServices::InitializeAndLog(Shared<CloudServices> services) {
    try {
        co_await services->Initialize(Production);
    } catch (const std::exception& error) {
        Log::Error("{}", error.what());
    }
}

}  // namespace Tolvar::SDK
