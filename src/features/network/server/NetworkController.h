#pragma once

#include <string>

#include "core/Core.h"
#include "engine/drawing/Texture.h"
#include "engine/http/Http.h"
#include "engine/objects/Owned.h"
#include "engine/routines/Routine.h"
#include "engine/values/ValueMap.h"

namespace Tolvar::SDK::Network {

/// The address and the signing salt of one service of the game server.
struct NetworkPassport {
    std::string sole;  // the salt, shared with the server
    std::string name;
    int protocolVersion = 0;
    std::string path;
};

/// What a signed request asks for. The member's name is sent.
enum class RequestType : uint8_t { None, Init, Get, Save, Load, Update, Delete, New, GetList, DeleteSave };

/// How a signed request ended.
enum class RequestOutcome {
    /// Nothing was sent, or no readable and verified answer arrived.
    NoAnswer,
    Accepted,
    /// The answer had neither an error nor data.
    Empty,
    TechnicalWorks,
    /// The account can't hold another game profile.
    AccountFull,
    /// The server answered with any other error.
    Refused
};

/// The client of the game server. Signed and raw requests run one at a time, and none is sent while the game is in the
/// background.
class NetworkController {
public:
    /// Start-up hook, after the first scene.
    static void Init();
    static void Reset();

    static constexpr std::string_view TECH_LABEL = "technical works", FULL_LABEL = "too many profiles";

    /// Raised when an answer has neither an error nor data.
    static inline StaticEvent<> OnEmptyResult;
    /// Raised when TechMode changes.
    static inline StaticEvent<> OnModeChange;

    /// The device id that is added to every signed request.
    static inline std::string device;
    /// The local clock minus the server's clock, in seconds.
    static inline int64_t ServerTimeOffset = 0;

    static bool TechMode() { return techMode; }
    static bool IsBackground() { return isBackground; }
    static void OnPaused(bool paused) { isBackground = paused; }

    /// Sends a signed request and returns the answer's "data", or none if it failed. Adds "game_bundle" and "device_id"
    /// to `params` if they are missing. Only an answer that fails verification is retried. Throws if the answer's
    /// server time is malformed.
    static Routine<Shared<ValueMap>> SendRequest(NetworkPassport passport, Shared<ValueMap> params, RequestType mode,
                                                 bool sendOnPause = false);
    /// Returns how the latest signed request ended. Read it directly after awaiting SendRequest.
    static RequestOutcome LastOutcome() { return lastOutcome; }
    /// Posts an unsigned form, with retries. Returns the answer, or an empty map if the request failed.
    static Routine<Shared<ValueMap>> SendRawRequest(HttpRequest::Pairs form, std::string serverPath);
    /// Downloads a picture without waiting for other requests. Returns none if that fails, or if the picture
    /// is larger than 4 MB or 1024 pixels a side.
    static Routine<Owned<Texture>> GetTextureFromUrl(std::string url);

    /// Returns a request with a time limit that trusts the game server's certificate for that host.
    static HttpRequest MakeRequest(std::string url, HttpRequest::Method method, HttpRequest::Pairs form = {});
    static std::string Sign(const NetworkPassport& passport, std::string_view value, RequestType mode);

private:
    static constexpr int RepeatCount = 5;  // the attempt with this number is not sent
    static constexpr double RepeatTimeOut = 2, GatePollSeconds = 0.05, PicturePollSeconds = 0.3;
    /// A stalled connection is given up after this time, because it would block all later requests.
    static constexpr double GiveUpSeconds = 120;

    struct Answer {
        RequestOutcome outcome = RequestOutcome::NoAnswer;
        Shared<ValueMap> data = {};
    };

    static Routine<Answer> SendForm(HttpRequest request);
    static Routine<Shared<ValueMap>> SendRawForm(HttpRequest request);
    static Answer ProcessAnswer(const HttpResponse& response);
    static void SetTechMode(bool isOn);

    static inline bool semaphor = false;  // true while a signed or raw request is under way
    static inline bool isBackground = false, techMode = false;
    static inline RequestOutcome lastOutcome = RequestOutcome::NoAnswer;
};

}  // namespace Tolvar::SDK::Network
