/*
 * Sends forms to the game server and turns its JSON answers into value maps and an outcome.
 * SendRequest signs its form, passes it through SendForm to ProcessAnswer, and then verifies the
 * data and updates the clock offset. SendRawRequest uses SendRawForm, which does none of that.
 * Both wait for the shared flag `semaphor` before sending, so a slow request delays the next one.
 * GetTextureFromUrl stays outside that queue. The state is static, and the pause event registered
 * by Init keeps `isBackground` current for the retry loops.
 */
#include "network/server/NetworkController.h"

#include <stdexcept>

#include "core/data/StringUtils.h"
#include "core/extensions/FlagScope.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "core/runtime/InBackground.h"
#include "engine/gpu/Pixels.h"
#include "engine/log/Log.h"
#include "engine/values/ValueList.h"
#include "network/server/NetworkConfig.h"
#include "network/server/ServerText.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK::Network {
namespace {

constexpr std::string_view LogPrefix = "<color=Yellow>[Network Controller]</color>";

std::string_view ModeName(RequestType mode) { return Enumeration::Of<RequestType>().NameOf(static_cast<int>(mode)); }

// Walks nested lists and maps and overwrites the values in place. The map is the answer itself and
// not a copy, so this is only for answers whose data will not be used afterwards.
void MaskSecrets(const Value& value) {
    if (const ValueList* list = value.List()) {
        for (const Value& element : *list) MaskSecrets(element);
    } else if (ValueMap* map = value.Map()) {
        for (ValueMap::Member& member : *map) {
            const std::string_view name = member.name;
            // The whole value is replaced, even if it is a map or a list. The recursive call below
            // then finds a plain text and stops.
            if (name == "pass" || name == "zip" || name == "save") member.value = "***";
            MaskSecrets(member.value);
        }
    }
}

/// Overwrites the passwords and saves in a rejected answer and returns its text for the log, which may be uploaded.
std::string MaskForLog(const Shared<ValueMap>& answer) {
    MaskSecrets(answer);
    return answer->ToJson();
}

/// Warns and returns false for the two success statuses that count as failures.
bool CheckStatus(int status) {
    if (status != 206 && status != 203) return true;
    Log::Warning("{} code: {} answer : {}", LogPrefix, status,
                 status == 206 ? "Error Partial Content" : "Non authorized");
    return false;
}

/// Checks "vsign", which is -1 or the number of keys in `data`, itself included.
bool Verify(const Shared<ValueMap>& data) {
    // A missing "vsign" reads as 0 and is rejected, even for an empty map, whose count is also 0.
    // For example, {"vsign": 3, "a": 1, "b": 2} has three keys and passes, but fails if "b" is
    // lost.
    const int64_t sign = data->Get("vsign").Whole().value_or(0), count = static_cast<int64_t>(data->Count());
    if (sign == -1 || (sign != 0 && sign == count)) return true;
    Log::Warning("[Network Controller] Wrong verify key! Broken answer?\n{} != {}\n{}", count, sign, MaskForLog(data));
    return false;
}

// Only the first element of the "server_time" list is used. A missing list, an empty one and an
// unreadable date all end in the exception.
DateTime ReadServerTime(const ValueMap& globals) {
    if (const ValueList* times = globals.Get("server_time").List(); times != nullptr && !times->empty()) {
        if (const auto time = DateTime::Parse(times->front().Text(), "yyyy-MM-dd HH:mm:ss")) return *time;
    }
    throw std::runtime_error("The game server's answer has no valid \"server_time\"");
}

/// Returns none if the file is damaged or too large. A small file can claim a size that would fill the memory.
std::optional<Gpu::Pixels> DecodeSmallPicture(std::string_view file) {
    constexpr int LongestSide = 1024;
    const std::span bytes(reinterpret_cast<const uint8_t*>(file.data()), file.size());
    try {
        // The header gives the size before the full decoding needs memory for the pixels. A side
        // of exactly 1024 is still accepted.
        const Gpu::Pixels header = Gpu::Pixels::DecodeHeader(bytes);
        if (std::max(header.width, header.height) > LongestSide) return std::nullopt;
        return Gpu::Pixels::Decode(bytes);
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

}  // namespace

void NetworkController::Init() {
    isBackground = false;
    Delay::OnPaused.Add<&NetworkController::OnPaused>();
}

// Also forgets the device id. Until `device` is assigned again, signed requests carry an empty
// "device_id" unless their parameters bring one.
void NetworkController::Reset() {
    semaphor = isBackground = techMode = false;
    lastOutcome = RequestOutcome::NoAnswer;
    ServerTimeOffset = 0;
    device.clear();
}

// The mode's name is put before the value, so Get with the value "abc" signs "Getabc". The same
// text signed for another mode gives a different code.
std::string NetworkController::Sign(const NetworkPassport& passport, std::string_view value, RequestType mode) {
    return StringUtils::Md5Sum(std::string(ModeName(mode)).append(value), passport.sole);
}

Routine<Shared<ValueMap>> NetworkController::SendRequest(NetworkPassport passport, Shared<ValueMap> params,
                                                         RequestType mode, bool sendOnPause) {
    const std::string server = NetworkConfig::ServerUrl();
    if (server.empty()) {
        lastOutcome = RequestOutcome::NoAnswer;
        co_return {};
    }
    // `params` is shared with the caller, who will see these additions in the map.
    if (params->Find("game_bundle") == nullptr) params->Set("game_bundle", NetworkConfig::MainBundleName());
    if (params->Find("device_id") == nullptr) params->Set("device_id", device);
    // The text is built once, after the additions, because the code must cover exactly the text
    // that is sent. Retries reuse it.
    const std::string text = params->ToJson(), version = std::to_string(passport.protocolVersion);
    const HttpRequest request = MakeRequest(fmt::format("{}/{}/{}/{}", server, passport.path, version, passport.name),
                                            HttpRequest::Method::PostMultipart,
                                            {{"mode", std::string(ModeName(mode))},
                                             {"data", text},
                                             {"code", Sign(passport, text, mode)},
                                             {"ver", version}});

    while (semaphor && !Player::IsQuitting()) co_await RealSeconds(GatePollSeconds);
    // Closes the gate for other requests until this routine ends, also when it ends by an
    // exception.
    const FlagScope gate(semaphor);
    // Set only after the wait, since the request that held the gate has written its own outcome.
    // It stays in force if no attempt is made, if verification keeps failing, or if the server
    // time throws.
    lastOutcome = RequestOutcome::NoAnswer;
    // With RepeatCount 5 there are at most four attempts. The background flag is read again before
    // each one, so a pause also stops the retries.
    for (int attempt = 1; attempt < RepeatCount && (sendOnPause || !isBackground); ++attempt) {
        const Answer answer = co_await SendForm(request);
        // Only data can fail verification. An answer without data skips this and returns its
        // outcome at once.
        if (answer.data && !Verify(answer.data)) {
            co_await RealSeconds(RepeatTimeOut);
            continue;
        }
        if (const ValueMap* globals = answer.data ? answer.data->Get("gl_data").Map() : nullptr) {
            // With a local clock of 1000 and a server clock of 940 the offset is 60, so the
            // server's time is the local time minus the offset.
            ServerTimeOffset = Clocks::time - ReadServerTime(*globals).Seconds();
        }
        // Written last, with no wait before the return, so that the caller reads the outcome of
        // its own request.
        lastOutcome = answer.outcome;
        co_return answer.data;
    }
    co_return {};
}

Routine<Shared<ValueMap>> NetworkController::SendRawRequest(HttpRequest::Pairs form, std::string serverPath) {
    while (semaphor) co_await RealSeconds(GatePollSeconds);
    const FlagScope gate(semaphor);
    try {
        const HttpRequest request = MakeRequest(serverPath, HttpRequest::Method::PostMultipart, std::move(form));
        for (int attempt = 1; attempt < RepeatCount && !isBackground; ++attempt) {
            // None means a failed transfer or a rejected status and leads to a retry. An empty map
            // counts as an answer and ends the loop.
            if (Shared<ValueMap> answer = co_await SendRawForm(request)) co_return answer;
            co_await RealSeconds(RepeatTimeOut);
        }
    } catch (const std::exception& error) {
        Log::Warning("[NetworkController] SendRawRequest return Error: {}", error.what());
    }
    // Callers get a map even after a failure, so they needn't check for none.
    co_return MakeShared<ValueMap>();
}

Routine<Owned<Texture>> NetworkController::GetTextureFromUrl(std::string url) {
    if (url.find_first_not_of(" \t\r\n") == std::string::npos) co_return {};
    HttpRequest request = MakeRequest(url, HttpRequest::Method::Get);
    // The shift gives 4 * 1,048,576 = 4,194,304 bytes.
    request.mostBytes = size_t{4} << 20;
    const Shared<HttpCall> call = Http::Send(std::move(request));
    while (!call->IsOver()) co_await RealSeconds(PicturePollSeconds);
    if (!call->Response().IsSuccess()) {
        Log::Warning("{}, URL:{}", call->Response().error, url);
        co_return {};
    }
    // The lambda holds its own copy of the body, so the background work doesn't depend on the call
    // object.
    auto decode = [file = call->Response().body] { return DecodeSmallPicture(file); };
    const std::optional<Gpu::Pixels> picture = co_await InBackground(std::move(decode));
    co_return picture ? MakeOwned<Texture>(Gpu::Texture(*picture)) : Owned<Texture>();
}

HttpRequest NetworkController::MakeRequest(std::string url, HttpRequest::Method method, HttpRequest::Pairs form) {
    return {.url = std::move(url), .method = method, .fields = std::move(form), .timeoutSeconds = GiveUpSeconds};
}

Routine<NetworkController::Answer> NetworkController::SendForm(HttpRequest request) {
    const Shared<HttpCall> call = Http::Send(std::move(request));
    co_await Shared<Pending>(call);
    co_return ProcessAnswer(call->Response());
}

Routine<Shared<ValueMap>> NetworkController::SendRawForm(HttpRequest request) {
    const Shared<HttpCall> call = Http::Send(std::move(request));
    co_await Shared<Pending>(call);
    const HttpResponse& response = call->Response();
    if (!response.IsSuccess()) {
        Log::Warning("{}Answer from {} error: {}", LogPrefix, call->Request().Host(), response.error);
        co_return {};
    }
    if (!CheckStatus(response.status)) co_return {};
    const Shared<ValueMap> answer = ServerText::ReadObject(response.body);
    // An unreadable body becomes an empty map, so SendRawRequest doesn't repeat a request that the
    // server has already answered.
    co_return answer ? answer : MakeShared<ValueMap>();
}

// The order of the checks matters: transfer, status, readable JSON, "error", and only then "data".
// An answer with both an error and data therefore counts as an error. Failures before the "error"
// check leave the technical mode as it was, since they say nothing about it.
NetworkController::Answer NetworkController::ProcessAnswer(const HttpResponse& response) {
    if (!response.IsSuccess()) {
        Log::Warning("{} error: {}", LogPrefix, response.error);
        return {};
    }
    if (!CheckStatus(response.status)) return {};
    const Shared<ValueMap> body = ServerText::ReadObject(response.body);
    if (!body) return {};

    if (const std::string_view error = body->Get("error").Text(); !error.empty()) {
        Log::Warning("{} Error: {}", LogPrefix, error);
        if (error == FULL_LABEL) return {RequestOutcome::AccountFull};
        if (error != TECH_LABEL) return {RequestOutcome::Refused};
        SetTechMode(true);
        return {RequestOutcome::TechnicalWorks};
    }
    SetTechMode(false);
    if (ValueMap* data = body->Get("data").Map()) return {RequestOutcome::Accepted, Shared<ValueMap>(data)};
    // Masking alters `body`, which is harmless here because nothing of it is returned.
    Log::Warning("{} Empty Result in {}", LogPrefix, MaskForLog(body));
    OnEmptyResult.Raise();
    return {RequestOutcome::Empty};
}

void NetworkController::SetTechMode(bool isOn) {
    // The new value is stored before the event is raised, so listeners read the current mode.
    // Setting the same mode again raises nothing.
    if (std::exchange(techMode, isOn) != isOn) OnModeChange.Raise();
}

}  // namespace Tolvar::SDK::Network
