/*
 * Asks the log server once whether it wants this device's log, and posts the buffered lines if it
 * does. Register subscribes HandleLogMessage and starts AskLogServer, which either stores the
 * upload address and runs SendLogBuffer or switches everything off. The steps share `remoteLog`:
 * lines are buffered while `sysurl` is empty, and uploaded while both `sysurl` and `cache` are
 * set. Each upload is a routine on `host`, and the slot makes them take turns.
 */
#include "services/statistics/RemoteLog.h"

#include <array>
#include <deque>
#include <optional>

#include "core/config/CurrentBundle.h"
#include "core/extensions/NativeTools.h"
#include "core/facades/Statistics.h"
#include "engine/http/Http.h"
#include "engine/log/Log.h"
#include "engine/routines/OneSlot.h"
#include "engine/text/Utf8.h"
#include "services/statistics/GDC.h"

namespace Tolvar::SDK {

namespace {

constexpr size_t MostBufferedLines = 255;
constexpr int UploadAttempts = 5;
constexpr double LogTimeoutSeconds = 30;

struct RemoteLogState {
    bool handeled = false;  // the log handler is subscribed
    // No value means that uploads are off. An empty queue still allows them.
    std::optional<std::deque<std::string>> cache;
    std::string sysurl;  // the upload address
    Ref<Component> host;
    std::optional<OneSlot> semaphoreSlim;  // lets one upload run at a time
} remoteLog;

std::string WithHttps(std::string address) {
    if (address.starts_with("http:")) address.insert(4, "s");
    return address;
}

HttpRequest LogRequest(std::string address) {
    return {.url = std::move(address),
            .method = HttpRequest::Method::PostForm,
            .fields = {{"imei", NativeTools::IMEI()},
                       {"udid", NativeTools::DeviceId()},
                       {"bundle", CurrentBundle::identifier()},
                       {"platform", Value(CurrentBundle::platform()).To<std::string>()},
                       {"version", CurrentBundle::version()},
                       {"revision", CurrentBundle::revision()}},
            .timeoutSeconds = LogTimeoutSeconds};
}

void HandleLogMessage(const LogMessage& message) {
    // Indexed by the numeric value of LogMessage::Kind, so the order and number of names must
    // match that enum.
    static constexpr std::array KindNames{"Log", "Warning", "Error", "Exception"};
    // Messages carry no stack trace, but the server expects the label.
    std::string line = fmt::format("level: {}\r\nMessage: {}\r\nTrace: \r\n",
                                   KindNames[static_cast<size_t>(message.kind)], message.text);
    if (remoteLog.sysurl.empty()) {
        // Keeps the first 255 lines and drops later ones, since the start of the log is what is
        // wanted.
        if (remoteLog.cache && remoteLog.cache->size() < MostBufferedLines) remoteLog.cache->push_back(std::move(line));
    } else if (message.text.find(remoteLog.sysurl) == std::string::npos) {
        // Lines that mention the upload address don't get here. Otherwise a message about an
        // upload could start another upload, and so on.
        RemoteLog::UploadSysLog(std::move(line));
    }
}

bool MayUploadLog() { return !remoteLog.sysurl.empty() && remoteLog.cache; }

Routine<> UploadLogLine(std::string line) {
    const OneSlot::Hold hold = co_await remoteLog.semaphoreSlim->Enter();
    // The log may have been switched off while this line waited for its turn.
    if (!MayUploadLog()) co_return;
    // A line is given up after five failed attempts. The slot is held throughout, so the lines
    // behind it wait that long too.
    for (int attempt = 0; attempt < UploadAttempts && MayUploadLog(); ++attempt) {
        HttpRequest request = LogRequest(remoteLog.sysurl);
        request.fields.emplace_back("data", line);
        const Shared<HttpCall> call = Http::Send(std::move(request));
        co_await Shared<Pending>(call);
        if (call->Response().IsSuccess()) {
            if (call->Response().body.starts_with("Stop")) RemoteLog::UnsubscribeSysLog();
            break;
        }
        co_await RealSeconds(1);
    }
    // Still holds the slot, which puts a short gap between uploads.
    co_await RealSeconds(0.01);
}

Routine<> SendLogBuffer() {
    co_await Frame();
    // The server may switch the log off during any wait, which drops the buffer.
    while (remoteLog.cache && !remoteLog.cache->empty()) {
        // Taken out before the wait below, since the queue may no longer exist after it.
        std::string line = std::move(remoteLog.cache->front());
        remoteLog.cache->pop_front();
        RemoteLog::UploadSysLog(std::move(line));
        co_await RealSeconds(0.1);
    }
    // Dropping the buffer ends all uploads, so lines that still wait for a slow server go first.
    const OneSlot::Hold hold = co_await remoteLog.semaphoreSlim->Enter();
    // `sysurl` stays set, so new lines go to UploadSysLog, which drops them now that there is no
    // buffer.
    remoteLog.cache.reset();
}

Routine<> AskLogServer(std::string server) {
    co_await Frame();
    std::string answer;
    if (!server.empty()) {
        const Shared<HttpCall> call = Http::Send(LogRequest(WithHttps(server) + "/syslog/index.php"));
        co_await Shared<Pending>(call);
        if (call->Response().IsSuccess()) answer = Utf8::Trim(call->Response().body);
    }
    // A missing server or a failed request leaves the answer empty and ends here as a refusal.
    // `handeled` is false if the log was switched off during the request.
    if (!answer.starts_with("http") || !remoteLog.handeled) {
        RemoteLog::UnsubscribeSysLog();
        co_return;
    }
    remoteLog.sysurl = WithHttps(answer);
    Statistics::isFirstWaveLog = true;
    GDC::CreateCheckObject();
    // The address is already set, so this line goes to UploadSysLog and not into the buffer.
    Log::Info("{}", CurrentBundle::fullInfo());
    co_await SendLogBuffer();
}

}  // namespace

void RemoteLog::Reset() {
    remoteLog = {};
    controlsLogFilter = false;
}

void RemoteLog::SubscribeHandle() {
    if (controlsLogFilter) Log::SetFilter(nullptr);
    // A second call keeps the existing buffer, so lines caught before Register aren't lost.
    if (std::exchange(remoteLog.handeled, true)) return;
    remoteLog.cache.emplace();
    Log::OnMessage.Add<&HandleLogMessage>();
}

void RemoteLog::Register(Component& host, std::string server) {
    SubscribeHandle();
    remoteLog.host = &host;
    remoteLog.semaphoreSlim.emplace();
    host.Start(AskLogServer(std::move(server)));
}

// Uploads that are still waiting or retrying end at their next MayUploadLog test, because both
// things it needs are cleared here.
void RemoteLog::UnsubscribeSysLog() {
    if (controlsLogFilter)
        Log::SetFilter([](const LogMessage& message) { return message.kind >= LogMessage::Kind::Error; });
    Log::OnMessage.Remove<&HandleLogMessage>();
    remoteLog.cache.reset();
    remoteLog.sysurl.clear();
    remoteLog.handeled = false;
    Statistics::isFirstWaveLog = false;
}

void RemoteLog::UploadSysLog(std::string line) {
    if (!line.empty() && MayUploadLog() && remoteLog.host) remoteLog.host->Start(UploadLogLine(std::move(line)));
}

}  // namespace Tolvar::SDK
