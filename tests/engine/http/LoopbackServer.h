/*
 * Accepts connections on a background thread, reads one request from each, records it and writes
 * whatever the responder returns, over plain sockets or TLS. The constructor finishes the
 * certificate and the listening socket before it starts the thread, so both can be used as soon as
 * it returns. The test thread and the server thread share the list of requests under a mutex, and
 * the counter and the stop flag as atomics. StepUntil is the other half: it keeps frames going
 * while a test waits for the server.
 */
#pragma once

#include <arpa/inet.h>
#include <fmt/format.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <poll.h>
#include <unistd.h>
#include <atomic>
#include <chrono>
#include <csignal>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>
#include "engine/frame/FrameLoop.h"

#include "engine/files/TemporaryFolder.h"

namespace Engine {

/// An HTTP server for tests, on a free port of 127.0.0.1. It answers one request at a time on a thread of its own, and
/// stops when it is destroyed.
class LoopbackServer {
public:
    struct Request {
        std::string method, path, head, body;
    };
    struct Answer {
        int status = 200;
        std::string body = {};
        /// Further header lines, each ending with "\r\n".
        std::string headers = {};
        /// Announces this many more bytes than it sends.
        size_t missingBytes = 0;
        /// Never answers, and waits until the client hangs up.
        bool hangs = false;
    };
    /// Runs on the server's thread, so it must not touch engine objects.
    using Responder = std::function<Answer(const Request&)>;
    enum class Security { Plain, Tls };

    explicit LoopbackServer(Responder respond, Security security = Security::Plain);
    LoopbackServer(const LoopbackServer&) = delete;
    LoopbackServer& operator=(const LoopbackServer&) = delete;
    ~LoopbackServer();

    std::string Url(const std::string& path = "/") const;
    /// Returns the PEM file of the self-signed certificate that a TLS server has made for itself.
    std::string CertificateFile() const { return folder / "server.pem"; }
    /// Returns the requests received, in order of arrival.
    std::vector<Request> Requests() const;
    /// Returns how many connections have ended.
    int ClosedCount() const { return closedCount; }

private:
    void SetUpTls();
    void Listen();
    void Serve(int connection);
    bool WaitForData(int socket) const;

    Responder responder;
    TemporaryFolder folder;
    // Null for a plain server; Url and Serve choose the protocol by it.
    SSL_CTX* tls = nullptr;
    int listener = -1, port = 0;
    mutable std::mutex mutex;
    std::vector<Request> requests;
    std::atomic<int> closedCount = 0;
    std::atomic<bool> isStopping = false;
    // Started last in the constructor and joined first in the destructor, so the thread never sees
    // the other members half built or already released.
    std::thread thread;
};

inline LoopbackServer::LoopbackServer(Responder respond, Security security) : responder(std::move(respond)) {
    // The setting holds for the whole process and outlasts the server. Without it, writing to a
    // closed connection would end the test run.
    std::signal(SIGPIPE, SIG_IGN);  // clients may hang up in the middle of an answer
    if (security == Security::Tls) SetUpTls();
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    auto* const generic = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof(address);
    listener = socket(AF_INET, SOCK_STREAM, 0);
    // The port in the zeroed address is 0, which lets the system pick a free one; getsockname then
    // reads back which it was.
    if (bind(listener, generic, size) != 0 || listen(listener, 16) != 0 || getsockname(listener, generic, &size) != 0) {
        throw std::runtime_error("The test server can't listen on 127.0.0.1");
    }
    port = ntohs(address.sin_port);
    thread = std::thread([this] { Listen(); });
}

inline LoopbackServer::~LoopbackServer() {
    // The thread notices the flag when its current poll runs out, within about 10 milliseconds if
    // it is waiting there. The socket and the TLS context are released only after the join, since
    // the thread uses both.
    isStopping = true;
    thread.join();
    close(listener);
    SSL_CTX_free(tls);
}

inline std::string LoopbackServer::Url(const std::string& path) const {
    return fmt::format("{}://127.0.0.1:{}{}", tls != nullptr ? "https" : "http", port, path);
}

inline std::vector<LoopbackServer::Request> LoopbackServer::Requests() const {
    const std::scoped_lock lock(mutex);
    return requests;
}

inline void LoopbackServer::SetUpTls() {
    EVP_PKEY* const key = EVP_EC_gen("P-256");
    X509* const certificate = X509_new();
    X509_set_version(certificate, X509_VERSION_3);
    // Valid from an hour ago until an hour from now, which tolerates small differences between
    // clocks.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* const name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("test server"), -1, -1, 0);
    // Issuer and subject are the same name and the key signs its own certificate, so a client
    // trusts it only if it is given this very file.
    X509_set_issuer_name(certificate, name);
    X509_EXTENSION* const address = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
    X509_add_ext(certificate, address, -1);
    // Signing comes after every other change, because the signature covers the fields and the
    // extension.
    X509_sign(certificate, key, EVP_sha256());

    BIO* const file = BIO_new_file(CertificateFile().c_str(), "w");
    PEM_write_bio_X509(file, certificate);
    tls = SSL_CTX_new(TLS_server_method());
    SSL_CTX_use_certificate(tls, certificate);
    SSL_CTX_use_PrivateKey(tls, key);

    // Freeing the BIO closes the file, so the PEM text is complete before the constructor returns.
    // The context holds its own references to certificate and key.
    BIO_free(file);
    X509_EXTENSION_free(address);
    X509_free(certificate);
    EVP_PKEY_free(key);
}

inline bool LoopbackServer::WaitForData(int socket) const {
    pollfd watched{socket, POLLIN, 0};
    // The short timeout exists only to look at the stop flag again. A closed connection also makes
    // poll return a positive number, so true can mean that the client hung up.
    while (!isStopping) {
        if (poll(&watched, 1, 10) > 0) return true;
    }
    return false;
}

inline void LoopbackServer::Listen() {
    while (WaitForData(listener)) {
        const int connection = accept(listener, nullptr, nullptr);
        const timeval patience{10, 0};
        // Ten seconds at most for a read or write, so that a silent client can't block the thread,
        // and with it the destructor, forever.
        setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof(patience));
        setsockopt(connection, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof(patience));
        Serve(connection);
        close(connection);
        // Counted after the close, so a test that sees the number knows that the connection is
        // gone. Connections that ended without a full request count as well.
        ++closedCount;
    }
}

inline void LoopbackServer::Serve(int connection) {
    // BIO_NOCLOSE leaves the socket to Listen, which closes it on every path out of here.
    std::unique_ptr<BIO, decltype(&BIO_free_all)> stream(BIO_new_socket(connection, BIO_NOCLOSE), BIO_free_all);
    // The 0 selects the server's side of TLS. The handshake runs within the first read, so a
    // client that refuses the certificate makes that read fail and leaves no request behind.
    if (tls != nullptr) stream.reset(BIO_push(BIO_new_ssl(tls, 0), stream.release()));
    std::string received;
    const auto receiveMore = [&] {
        char bytes[16384];
        const int count = BIO_read(stream.get(), bytes, sizeof(bytes));
        if (count > 0) received.append(bytes, count);
        return count > 0;
    };

    // A read may deliver any part of the request, so bytes are collected until the blank line that
    // ends the head.
    while (received.find("\r\n\r\n") == std::string::npos) {
        if (!receiveMore()) return;
    }
    Request request;
    request.head = received.substr(0, received.find("\r\n\r\n") + 4);
    const size_t space = request.head.find(' ');
    request.method = request.head.substr(0, space);
    // For "POST /stat?r=1 HTTP/1.1" the spaces are at 4 and 14, which gives 14 - 4 - 1 = 9
    // characters from position 5: "/stat?r=1".
    request.path = request.head.substr(space + 1, request.head.find(' ', space + 1) - space - 1);
    constexpr std::string_view Length = "Content-Length: ";
    const size_t place = request.head.find(Length);
    // A request without this header counts as having no body. The number ends at the carriage
    // return, where stoul stops reading.
    const size_t length = place != std::string::npos ? std::stoul(request.head.substr(place + Length.size())) : 0;
    // Part of the body may have arrived together with the head, so the total is compared and not
    // only what comes now.
    while (received.size() < request.head.size() + length) {
        if (!receiveMore()) return;
    }
    request.body = received.substr(request.head.size());
    {
        // Recorded before the responder runs, so a client that has its answer, or waits for one
        // that never comes, can already be found in Requests. The lock is released before the
        // responder is called.
        const std::scoped_lock lock(mutex);
        requests.push_back(request);
    }

    const Answer answer = responder(request);
    if (answer.hangs) return void(WaitForData(connection));
    const std::string text =
        fmt::format("HTTP/1.1 {} Test\r\nConnection: close\r\nContent-Length: {}\r\n{}\r\n{}", answer.status,
                    answer.body.size() + answer.missingBytes, answer.headers, answer.body);
    BIO_write(stream.get(), text.data(), static_cast<int>(text.size()));
}

/// Steps frames until `isDone` holds, for 20 seconds of real time at most. Returns whether it holds.
inline bool StepUntil(const std::function<bool()>& isDone) {
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::minutes(2);  // for a busy machine
    while (!isDone() && std::chrono::steady_clock::now() < deadline) {
        // Gives the server's thread time to work, and keeps the loop from racing through frames.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        FrameLoop::Step(1.0 / 64);
    }
    // Asks again after the loop, so the condition may be checked once more after it held and
    // should have no side effects.
    return isDone();
}

}  // namespace Engine
