/*
 * Runs HTTP requests on a worker thread through one libcurl multi handle. Begin queues an exchange
 * under the mutex and wakes the worker. Work makes a CurlTransfer of it, drives the transfers side
 * by side and completes the exchange with a status and body or with an error. Transfers belong to
 * the worker alone; the queue and the stop flag are what the threads share. A transfer that is
 * destroyed early still completes its exchange, so its caller isn't left waiting.
 */
#include "engine/http/CurlTransport.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <cmath>
#include <list>

namespace Engine {

namespace {

/// One exchange while libcurl works on it.
class CurlTransfer {
public:
    // Configures the handle fully before adding it to `multi`, which may start it at the next
    // perform. libcurl keeps `this` for the callbacks, so the object must stay in place; Work
    // therefore holds transfers in a std::list.
    CurlTransfer(std::shared_ptr<HttpExchange> toRun, CURLM* owner) : exchange(std::move(toRun)), multi(owner) {
        const HttpRequest& request = exchange->request;
        const bool isSecure = curl_strnequal(request.url.c_str(), "https:", 6) != 0;
        curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
        curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
        // A request that starts with https can't be redirected to plain http.
        curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, isSecure ? "https" : "http,https");
        curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 8L);
        // Keeps libcurl from using signals for its timeouts, which doesn't suit a program with
        // several threads.
        curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
        // Rounded up, because libcurl takes 0 as no limit: 0.0004 seconds become 0.4 and then 1
        // ms.
        curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, static_cast<long>(std::ceil(request.timeoutSeconds * 1000)));
        curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, details);
        curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Receive);
        curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
        if (request.Host() == "127.0.0.1") curl_easy_setopt(easy, CURLOPT_PROXY, "");
        SetHeaders(request);
        if (request.method == HttpRequest::Method::PostForm) SetForm(request);
        if (request.method == HttpRequest::Method::PostMultipart) SetMultipart(request);
        if (request.validator) SetValidator(*request.validator);
        curl_multi_add_handle(multi, easy);
    }
    CurlTransfer(const CurlTransfer&) = delete;
    CurlTransfer& operator=(const CurlTransfer&) = delete;
    ~CurlTransfer() {
        // The handle must leave `multi` before its cleanup. The form and the headers go last,
        // since the handle refers to them until then.
        curl_multi_remove_handle(multi, easy);
        curl_easy_cleanup(easy);
        curl_mime_free(form);
        curl_slist_free_all(headers);
        if (!exchange->isComplete) exchange->Complete({.error = "The request was abandoned"});
    }

    bool Uses(const CURL* handle) const { return easy == handle; }
    // An abandoned exchange counts as over while libcurl is still busy with it; removing the
    // transfer then cancels it.
    bool IsOver() const { return exchange->isComplete || exchange->isAbandoned; }

    void Finish(CURLcode result) {
        if (result != CURLE_OK) {
            // A reason set by Receive or Validate is clearer than libcurl's general error for a
            // stopping callback, so it comes first. Next is the detailed message, and last the
            // fixed text for the code.
            if (refusal.empty()) refusal = details[0] != '\0' ? details : curl_easy_strerror(result);
            return exchange->Complete({.error = refusal});
        }
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        // An HTTP error such as 404 also ends up here, with its status and body; `error` is for
        // exchanges that got no complete answer.
        exchange->Complete({.status = static_cast<int>(status), .body = std::move(body)});
    }

private:
    void SetHeaders(const HttpRequest& request) {
        headers = curl_slist_append(headers, "Expect:");  // don't wait for permission before sending a large form
        for (const auto& [name, value] : request.headers) {
            std::string line = name + ": " + value;
            std::erase_if(line, [](char c) { return c == '\r' || c == '\n'; });  // they would start another header
            headers = curl_slist_append(headers, line.c_str());
        }
        curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers);
    }

    std::string Escaped(const std::string& text) const {
        // The result belongs to libcurl and has to go back through curl_free, hence the copy.
        char* const escaped = curl_easy_escape(easy, text.c_str(), static_cast<int>(text.size()));
        std::string copy = escaped != nullptr ? escaped : "";
        curl_free(escaped);
        return copy;
    }

    void SetForm(const HttpRequest& request) {
        std::string text;
        for (const auto& [name, value] : request.fields) {
            // The fields a = "1" and b = "x y" give "a=1&b=x%20y".
            text += fmt::format("{}{}={}", text.empty() ? "" : "&", Escaped(name), Escaped(value));
        }
        // This option makes libcurl copy the text, which ends with this function.
        curl_easy_setopt(easy, CURLOPT_COPYPOSTFIELDS, text.c_str());
    }

    void SetMultipart(const HttpRequest& request) {
        form = curl_mime_init(easy);
        for (const auto& [name, value] : request.fields) {
            curl_mimepart* const part = curl_mime_addpart(form);
            curl_mime_name(part, name.c_str());
            // The explicit size lets a value contain zero bytes; libcurl copies the data.
            curl_mime_data(part, value.data(), value.size());
        }
        curl_easy_setopt(easy, CURLOPT_MIMEPOST, form);
    }

    // The server shows its certificates only in a full handshake, so connections and sessions aren't reused.
    void SetValidator(const CertificateValidator& validator) {
        // Makes libcurl's own check during the handshake use the same authorities as the
        // validator.
        if (!validator.TrustFile().empty()) {
            curl_easy_setopt(easy, CURLOPT_CAINFO, validator.TrustFile().c_str());
            // Otherwise libcurl could also accept authorities from its default directory.
            curl_easy_setopt(easy, CURLOPT_CAPATH, nullptr);
        }
        // Without this, ServerChain would find no certificates.
        curl_easy_setopt(easy, CURLOPT_CERTINFO, 1L);
        curl_easy_setopt(easy, CURLOPT_FRESH_CONNECT, 1L);
        curl_easy_setopt(easy, CURLOPT_FORBID_REUSE, 1L);
        curl_easy_setopt(easy, CURLOPT_SSL_SESSIONID_CACHE, 0L);
        // libcurl calls this once the connection is set up but before it sends the request, so a
        // rejected server gets neither headers nor form.
        curl_easy_setopt(easy, CURLOPT_PREREQFUNCTION, &Validate);
        curl_easy_setopt(easy, CURLOPT_PREREQDATA, this);
    }

    std::string ServerChain() const {
        constexpr std::string_view Prefix = "Cert:";
        curl_certinfo* info = nullptr;
        curl_easy_getinfo(easy, CURLINFO_CERTINFO, &info);
        std::string chain;
        for (int i = 0; info != nullptr && i < info->num_of_certs; ++i) {
            for (const curl_slist* line = info->certinfo[i]; line != nullptr; line = line->next) {
                const std::string_view text = line->data;
                // libcurl describes a certificate in several "name:value" lines, of which "Cert:"
                // holds the PEM text. Their order puts the server's own certificate first, as the
                // validator expects.
                if (text.starts_with(Prefix)) chain += text.substr(Prefix.size());
            }
        }
        return chain;
    }

    static int Validate(void* transfer, char*, char*, int, int) {
        auto& self = *static_cast<CurlTransfer*>(transfer);
        const char* url = "";
        // After a redirect the connected host may differ from the one in the request, so the
        // present URL counts.
        curl_easy_getinfo(self.easy, CURLINFO_EFFECTIVE_URL, &url);
        if (curl_strnequal(url, "https:", 6) == 0) return CURL_PREREQFUNC_OK;
        const std::string host = HttpRequest{.url = url}.Host();
        if (self.exchange->request.validator->ValidateCertificate(self.ServerChain(), host)) return CURL_PREREQFUNC_OK;
        self.refusal = "The server's certificate was rejected";
        return CURL_PREREQFUNC_ABORT;
    }

    static size_t Receive(char* bytes, size_t, size_t count, void* transfer) {
        auto& self = *static_cast<CurlTransfer*>(transfer);
        const size_t most = self.exchange->request.mostBytes;
        // libcurl has already unpacked a compressed answer, so the limit applies to the unpacked
        // size. With a limit of 10 and 8 bytes held, 2 more fit and 3 are refused. Subtracting
        // avoids the overflow that a sum could have.
        if (count > most - self.body.size()) {
            self.refusal = fmt::format("The answer is longer than {} bytes", most);
            // Any number other than `count` makes libcurl end the transfer with an error, and
            // Finish then reports `refusal`.
            return 0;
        }
        self.body.append(bytes, count);
        self.exchange->receivedBytes = self.body.size();
        return count;
    }

    std::shared_ptr<HttpExchange> exchange;
    CURLM* multi;
    CURL* easy = curl_easy_init();
    curl_mime* form = nullptr;
    curl_slist* headers = nullptr;
    std::string body;
    std::string refusal;  // our own reason for ending the transfer
    char details[CURL_ERROR_SIZE] = {};
};

}  // namespace

CurlTransport::CurlTransport() {
    // A static local, so the global set-up runs once however many transports are made.
    static const CURLcode initialised = curl_global_init(CURL_GLOBAL_DEFAULT);
    multi = initialised == CURLE_OK ? curl_multi_init() : nullptr;
    if (multi == nullptr) throw std::runtime_error("libcurl can't be initialised");
    // Started last, because Work uses `multi` at once.
    worker = std::thread([this] { Work(); });
}

CurlTransport::~CurlTransport() {
    // Set before the wake-up, or the worker could look at the flag too early and go back to sleep.
    // Leaving Work destroys its transfers, which completes their exchanges; those still queued are
    // completed after the join. `multi` must outlive both the worker and its transfers.
    isStopping = true;
    curl_multi_wakeup(multi);
    worker.join();
    for (const auto& exchange : TakeNew()) exchange->Complete({.error = "The request was abandoned"});
    curl_multi_cleanup(multi);
}

void CurlTransport::Begin(std::shared_ptr<HttpExchange> exchange) {
    const std::scoped_lock lock(mutex);
    arrived.push_back(std::move(exchange));
    // If the worker isn't polling just now, its next poll returns at once, so the new exchange
    // doesn't wait for the timeout.
    curl_multi_wakeup(multi);
}

std::vector<std::shared_ptr<HttpExchange>> CurlTransport::TakeNew() {
    const std::scoped_lock lock(mutex);
    // Takes the whole queue in one step, so transfers are set up without holding the lock.
    return std::exchange(arrived, {});
}

void CurlTransport::Work() {
    constexpr int BusyWaitMs = 100;  // how soon an abandoned request is noticed
    constexpr int IdleWaitMs = 3'600'000;
    std::list<CurlTransfer> transfers;
    while (!isStopping) {
        for (auto& exchange : TakeNew()) transfers.emplace_back(std::move(exchange), multi);
        int count = 0;
        curl_multi_perform(multi, &count);
        while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
            for (CurlTransfer& transfer : transfers) {
                if (message->msg == CURLMSG_DONE && transfer.Uses(message->easy_handle)) {
                    transfer.Finish(message->data.result);
                }
            }
        }
        // Done after the messages are read, because removing a handle from `multi` invalidates its
        // message.
        transfers.remove_if([](const CurlTransfer& transfer) { return transfer.IsOver(); });
        // Network activity or a wake-up ends the wait early. Without transfers the thread can
        // sleep for up to an hour, as only Begin and the destructor have news for it.
        curl_multi_poll(multi, nullptr, 0, transfers.empty() ? IdleWaitMs : BusyWaitMs, nullptr);
    }
}

}  // namespace Engine
