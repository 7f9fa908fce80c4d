/*
 * Sends HTTP requests and hands their answers back on the frame loop. Send wraps a request in an
 * exchange that the call and the transport share. The transport fills the exchange and marks it
 * complete, and a later DeliverAnswers moves the answer into the call and raises OnDone. The list
 * of open calls links these steps, but it doesn't keep a call alive.
 */
#include "engine/http/Http.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/gpu/Pixels.h"
#include "engine/http/CurlTransport.h"
#include "engine/http/PrivateServer.h"
#include "engine/log/Log.h"

namespace Engine {

namespace {

constinit std::unique_ptr<HttpTransport> currentTransport;
constinit std::vector<Ref<HttpCall>> openCalls;

}  // namespace

std::string HttpRequest::Host() const {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
    char* text = nullptr;
    // A malformed address gives an empty host. The text that curl_url_get allocates is copied
    // before curl_free releases it.
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return {};
    if (curl_url_get(parts.get(), CURLUPART_HOST, &text, 0) != CURLUE_OK) return {};
    std::string host = text;
    curl_free(text);
    return host;
}

std::optional<Gpu::Pixels> HttpResponse::Picture() const {
    if (!IsSuccess()) return std::nullopt;
    try {
        return Gpu::Pixels::Decode({reinterpret_cast<const uint8_t*>(body.data()), body.size()});
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

void HttpExchange::Complete(HttpResponse answer) {
    response = std::move(answer);
    // A 404 without a text of its own gets the error "HTTP 404".
    if (response.IsHttpError() && response.error.empty()) response.error = fmt::format("HTTP {}", response.status);
    if (!response.IsNetworkError()) receivedBytes = response.body.size();
    // This must come last: once the flag is set, the main thread may move the response away
    // without a lock.
    isComplete = true;
}

void HttpCall::Abandon() {
    // A second call, or one after delivery, leaves the response as it is.
    if (std::exchange(isOver, true)) return;
    exchange->isAbandoned = true;
    response = {.error = "The request was abandoned"};
}

Shared<HttpCall> Http::Send(HttpRequest request) {
    // This has to be asked before Route, which would replace the alias with an empty address and
    // leave only the path.
    const bool isMissing = PrivateServer::IsMissing(request.url);
    if (!isMissing) PrivateServer::Route(request);
    const auto call = MakeShared<HttpCall>(std::make_shared<HttpExchange>(std::move(request)));
    openCalls.emplace_back(call.Get());
    if (isMissing) {
        // The failure takes the same way as a real answer, so the caller still has time to
        // subscribe to OnDone.
        call->exchange->Complete({.error = "The private server is not set up"});
        return call;
    }
    if (!currentTransport) currentTransport = std::make_unique<CurlTransport>();
    currentTransport->Begin(call->exchange);
    return call;
}

bool Http::IsBusy() {
    // Complete answers that still wait for DeliverAnswers don't count as busy, nor do calls that
    // were dropped.
    return std::ranges::any_of(openCalls,
                               [](const Ref<HttpCall>& call) { return call && !call->exchange->isComplete; });
}

bool Http::WaitForTransport(double seconds) {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<double>(seconds);
    while (IsBusy()) {
        if (Clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}

// After a null transport, the next Send creates a CurlTransport.
void Http::SetTransport(std::unique_ptr<HttpTransport> transport) { currentTransport = std::move(transport); }

// Requests that a handler sends are answered in a later frame at the earliest.
void Http::DeliverAnswers() {
    // A handler may call Send, which appends to the list. The index survives a reallocation, and
    // the count fixed at the start leaves new calls for a later frame.
    for (size_t i = 0, count = openCalls.size(); i < count; ++i) {
        // Keeps the call alive while its handlers run, even if one of them drops the last other
        // owner.
        const Shared<HttpCall> call(openCalls[i].Get());
        if (!call || call->isOver || !call->exchange->isComplete) continue;
        call->response = std::move(call->exchange->response);
        // Set before the handlers run, so that Abandon does nothing when called from one of them.
        call->isOver = true;
        Guard(nullptr, [&] { call->OnDone.RaiseOnce(call->response); });
    }
    std::erase_if(openCalls, [](const Ref<HttpCall>& call) { return !call || call->isOver; });
}

void Http::Reset() {
    for (const Ref<HttpCall>& call : std::exchange(openCalls, {})) {
        if (call) call->Abandon();
    }
    currentTransport.reset();
    PrivateServer::Set({}, {});
}

}  // namespace Engine
