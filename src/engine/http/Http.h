#pragma once

#include <atomic>
#include <memory>
#include <optional>

#include "engine/events/Event.h"
#include "engine/http/CertificateValidator.h"
#include "engine/routines/Wait.h"

namespace Engine {

namespace Gpu {
struct Pixels;
}

/// What to send. Only http and https addresses are accepted, and a redirect never leads from https to http.
struct HttpRequest {
    enum class Method { Get, PostForm, PostMultipart };
    using Pairs = std::vector<std::pair<std::string, std::string>>;

    std::string url;
    Method method = Method::Get;
    /// The fields of a POST, sent in this order.
    Pairs fields = {};
    Pairs headers = {};
    /// 0 waits for as long as it takes.
    double timeoutSeconds = 0;
    /// A longer body, after decompression, is a network error.
    size_t mostBytes = size_t{64} << 20;
    /// Certificates are always checked against the system's trust store. A validator replaces that store with its own,
    /// and is asked before anything is sent.
    std::shared_ptr<const CertificateValidator> validator = {};

    /// Returns the host name in `url`, or an empty string if it is malformed.
    std::string Host() const;
};

struct HttpResponse {
    /// 0 if no complete answer arrived.
    int status = 0;
    std::string body = {};
    /// Describes a network or HTTP error; empty otherwise.
    std::string error = {};

    bool IsNetworkError() const { return status == 0; }
    bool IsHttpError() const { return status >= 400; }
    bool IsSuccess() const { return !IsNetworkError() && !IsHttpError(); }
    /// Decodes the body as PNG or JPEG. Returns nothing if the request failed or the body is no picture.
    std::optional<Gpu::Pixels> Picture() const;
};

/// The plain data that the main thread and a transport share for one request.
struct HttpExchange {
    explicit HttpExchange(HttpRequest sent) : request(std::move(sent)) {}

    /// Stores the answer. The transport calls it once, from any thread.
    void Complete(HttpResponse answer);

    const HttpRequest request;
    HttpResponse response;  // belongs to the transport until isComplete
    std::atomic<uint64_t> receivedBytes = 0;
    std::atomic<bool> isComplete = false;
    std::atomic<bool> isAbandoned = false;
};

/// Carries requests to servers. Tests can replace it with one that answers by itself.
class HttpTransport {
public:
    virtual ~HttpTransport() = default;
    /// Starts the exchange without blocking.
    virtual void Begin(std::shared_ptr<HttpExchange> exchange) = 0;
};

/// A request under way. A routine can await it. Dropping the last `Shared` abandons the request.
class HttpCall final : public Pending {
public:
    explicit HttpCall(std::shared_ptr<HttpExchange> started) : exchange(std::move(started)) {}
    ~HttpCall() override { exchange->isAbandoned = true; }

    /// Raised once, in the hand-over step of a later frame. Not raised for an abandoned request.
    Event<const HttpResponse&> OnDone;

    bool IsOver() const override { return isOver; }
    const HttpRequest& Request() const { return exchange->request; }
    /// Valid once the call is over.
    const HttpResponse& Response() const { return response; }
    uint64_t ReceivedBytes() const { return exchange->receivedBytes; }
    /// Ends the call at once with a network error. Does nothing if it is over.
    void Abandon();

private:
    friend class Http;

    std::shared_ptr<HttpExchange> exchange;
    HttpResponse response;
    bool isOver = false;
};

/// The HTTP client. Requests run on a background thread, so they never hold up a frame.
///
///     const Shared<HttpCall> call = Http::Send({.url = address});
///     co_await Shared<Pending>(call);
///     if (call->Response().IsSuccess()) Use(call->Response().body);
class Http {
public:
    [[nodiscard]] static Shared<HttpCall> Send(HttpRequest request);
    /// Returns whether `location` is an http or https address rather than a path.
    static bool IsWebAddress(std::string_view location) {
        return location.starts_with("http://") || location.starts_with("https://");
    }
    /// Returns whether the transport is still working on some request.
    static bool IsBusy();
    /// Blocks until the transport has finished all requests. Returns false if that takes longer than `seconds`.
    static bool WaitForTransport(double seconds);
    /// Replaces the transport until the engine stops. The default one uses libcurl.
    static void SetTransport(std::unique_ptr<HttpTransport> transport);

private:
    friend class FrameLoop;

    static void DeliverAnswers();
    static void Reset();
};

}  // namespace Engine
