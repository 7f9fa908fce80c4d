#pragma once

#include "core/data/PlayerPrefs.h"
#include "engine/assets/Assets.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/frame/Application.h"
#include "engine/http/Http.h"
#include "engine/store/PreferenceStore.h"
#include "engine/values/Json.h"
#include "player/TestPlayer.h"
#include "services/statistics/StatisticsDispatcher.h"
#include "services/Types.h"

namespace Tolvar::SDK {

/// Content and preferences in temporary folders. As the first base class, they outlive the game.
struct ServiceFolders {
    ServiceFolders() { PlayerPrefs::Use(&store); }
    ~ServiceFolders() { PlayerPrefs::Use(nullptr); }

    TemporaryFolder content, preferences;
    PreferenceStore store{preferences.path};
};

/// Holds every web request until the test answers it.
struct HeldRequests final : HttpTransport {
    void Begin(std::shared_ptr<HttpExchange> exchange) override { all.push_back(std::move(exchange)); }
    void AnswerLast(int status, std::string body = {}) { all.back()->Complete({status, std::move(body)}); }
    std::string LastField(std::string_view field) const {
        for (const auto& [key, text] : all.back()->request.fields) {
            if (key == field) return text;
        }
        return "(missing)";
    }

    std::vector<std::shared_ptr<HttpExchange>> all;
};

/// A fixture with a loaded player and a build of revision 12 that has keys for the outside services.
class TestServices : public ServiceFolders, public TestPlayer {
public:
    /// `registerEarly` runs before the player is created, for profile components and start-up hooks.
    explicit TestServices(void (*registerEarly)() = nullptr) : TestPlayer({}, registerEarly) {
        RegisterServicesTypes();
        Assets::SetFolders(content.path);
        Write("Bundles.json", R"({"type": "BundleManager", "Revision": 12, "bundles": [{"Platform": "ANDROID",
            "BundleName": "", "data": [{"type": "BundleDataAppMetrica", "apiKey": "key"},
                                       {"type": "BundleDataAppsFLyer", "devKey": "dev"}]}]})");
        Http::SetTransport(std::unique_ptr<HttpTransport>(web));
        Statistics::PlayerLevel = 7;
    }

    void Write(const std::string& file, const std::string& text) const { Files::Write(content / file, text); }

    /// Creates an object with `components`, which are written as in a scene file, and lets them start.
    SceneObject& Create(const std::string& components) {
        SceneObject& object = SceneObject::Create("services");
        object.SetActive(false);
        const Value list = Json::Read('[' + components + ']');
        NoMistakes context;
        for (const Value& fields : *list.List())
            ReadFields(object.Add(*Type::Find(fields.Map()->Get("type").Text())), *fields.Map(), context);
        object.SetActive(true);
        Step();
        return object;
    }
    SceneObject& CreateDispatcher(const std::string& handles) { return Create(R"({"type": "Statistics"},)" + handles); }

    HeldRequests* web = new HeldRequests;  // owned by Http
};

/// Installs a stand-in that records its calls.
template<class Service>
auto& RecordCallsOf() {
    auto& standIn = Service::Install();
    standIn.StartRecording();
    return standIn;
}

}  // namespace Tolvar::SDK
