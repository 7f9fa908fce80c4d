#pragma once

#include <mutex>
#include <thread>

#include "engine/http/Http.h"

namespace Engine {

/// Runs all requests side by side on one background thread, which sleeps while there are none.
class CurlTransport final : public HttpTransport {
public:
    CurlTransport();
    CurlTransport(const CurlTransport&) = delete;
    CurlTransport& operator=(const CurlTransport&) = delete;
    /// Ends the open requests with a network error.
    ~CurlTransport() override;

    void Begin(std::shared_ptr<HttpExchange> exchange) override;

private:
    void Work();
    std::vector<std::shared_ptr<HttpExchange>> TakeNew();

    void* multi;  // libcurl's CURLM
    std::mutex mutex;
    std::vector<std::shared_ptr<HttpExchange>> arrived;  // guarded by mutex
    std::atomic<bool> isStopping = false;
    std::thread worker;
};

}  // namespace Engine
