/*
 * Runs the HTTP client against a real loopback server, or against a transport that answers at
 * once. A request goes out through Http::Send and its result comes back while frames are stepped,
 * so the tests alternate between stepping the engine and looking at the call or at what the server
 * recorded. Covered are the split between status and error, form encoding, hanging up, delivery in
 * a later frame and certificate checks.
 */
#include "engine/http/Http.h"

#include "engine/files/Files.h"
#include "engine/gpu/Pixels.h"
#include "engine/http/LoopbackServer.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

using testing::HasSubstr;
using Answer = LoopbackServer::Answer;

// The answer is captured by value, since the responder runs on the server's thread and may be
// called again for a redirect that leads back to the same server.
LoopbackServer::Responder Always(Answer answer) {
    return [answer](const LoopbackServer::Request&) { return answer; };
}

// Blocks the test but keeps the engine running, because a call gets over only while frames are
// stepped. A timeout is reported as a failed expectation, and the response is still returned.
HttpResponse Fetch(HttpRequest request) {
    const Shared<HttpCall> call = Http::Send(std::move(request));
    EXPECT_TRUE(StepUntil([&] { return call->IsOver(); }));
    return call->Response();
}

TEST(Http, TellsNetworkErrorsFromHttpErrors) {
    struct Case {
        const char* name;
        Answer answer;
        int status;
        bool succeeds;
    };
    // Status 0 stands for a network error, even where the server did send a status: the cut body
    // comes with a 200 and announces 5 bytes but delivers 3. A 404 keeps its status and body and
    // has an error text as well.
    for (const Case& c :
         {Case{"plain", {200, "hello"}, 200, true}, Case{"203 is no failure", {203, "x"}, 203, true},
          Case{"not found", {404, "gone"}, 404, false}, Case{"cut body", {.body = "hel", .missingBytes = 2}, 0, false},
          Case{"at the limit", {200, std::string(100, 'x')}, 200, true},
          Case{"over the limit", {200, std::string(101, 'x')}, 0, false},
          Case{"redirect to a file", {302, "", "Location: file:///dev/null\r\n"}, 0, false},
          Case{"endless redirect", {302, "", "Location: /\r\n"}, 0, false}}) {
        SCOPED_TRACE(c.name);
        TestEngine engine;
        const LoopbackServer server(Always(c.answer));
        // With a limit of 100, a body of 100 bytes passes and one of 101 turns the whole answer
        // into an error.
        const HttpResponse response = Fetch({.url = server.Url(), .mostBytes = 100});
        EXPECT_EQ(response.status, c.status);
        EXPECT_EQ(response.IsSuccess(), c.succeeds);
        EXPECT_EQ(response.error.empty(), c.succeeds);
        EXPECT_EQ(response.body, c.status != 0 ? c.answer.body : "");
    }
}

TEST(Http, SendsFieldsInOrder) {
    TestEngine engine;
    const LoopbackServer server(Always({}));
    const HttpRequest::Pairs fields = {{"z", "a b&c"}, {"a", "é"}};
    Fetch({.url = server.Url("/stat?r=1"), .method = HttpRequest::Method::PostForm, .fields = fields});
    Fetch({.url = server.Url(), .method = HttpRequest::Method::PostMultipart, .fields = fields});
    const auto requests = server.Requests();
    ASSERT_EQ(requests.size(), 2u);
    // "z" stays before "a", so nothing sorts the fields. The space becomes %20 and the ampersand
    // %26, which keeps it from separating fields, and é is sent as its two UTF-8 bytes C3 A9.
    EXPECT_EQ(requests[0].method + requests[0].path + " " + requests[0].body, "POST/stat?r=1 z=a%20b%26c&a=%C3%A9");
    EXPECT_THAT(requests[1].body, testing::ContainsRegex("name=\"z\"\r\n\r\na b&c\r\n.*name=\"a\"\r\n\r\né\r\n"));
}

TEST(Http, HangsUpWhenAbandonedOrOutOfTime) {
    TestEngine engine;
    const LoopbackServer server(Always({.hangs = true}));
    Shared<HttpCall> call = Http::Send({.url = server.Url()});
    // The connection must exist before the handle is dropped, or there would be nothing to close.
    ASSERT_TRUE(StepUntil([&] { return !server.Requests().empty(); }));
    EXPECT_FALSE(call->IsOver());
    call = nullptr;
    EXPECT_TRUE(StepUntil([&] { return server.ClosedCount() == 1; }));
    EXPECT_TRUE(Fetch({.url = server.Url(), .timeoutSeconds = 0.05}).IsNetworkError());
}

TEST(Http, AnswersOnceInALaterFrame) {
    struct Instant final : HttpTransport {
        void Begin(std::shared_ptr<HttpExchange> exchange) override {
            const std::vector<uint8_t> png = Gpu::Pixels(3, 2).EncodePng();
            // Completes inside Begin, the earliest moment possible, to show that the caller still
            // hears of it only in a later frame.
            exchange->Complete({200, {png.begin(), png.end()}});
        }
    };
    TestEngine engine;
    Http::SetTransport(std::make_unique<Instant>());
    const Shared<HttpCall> kept = Http::Send({}), abandoned = Http::Send({});
    int answers = 0;
    for (const auto& call : {kept, abandoned}) call->OnDone.Add(call.Get(), [&] { ++answers; });
    abandoned->Abandon();
    EXPECT_FALSE(kept->IsOver());
    // Two frames, so that a second delivery to the kept call would be counted too.
    engine.Step(2);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(kept->Response().Picture().value().width, 3);
    EXPECT_FALSE((HttpResponse{200, "no picture"}.Picture()));
}

TEST(Http, ChecksCertificatesBeforeSending) {
    struct Refusing final : CertificateValidator {
        using CertificateValidator::CertificateValidator;
        bool ValidateCertificate(std::string_view, const std::string&) const override { return false; }
    };
    TestEngine engine;
    const LoopbackServer server(Always({200, "secret"}), LoopbackServer::Security::Tls);
    const std::string file = server.CertificateFile(), chain = Files::ReadText(file);
    EXPECT_THAT(Fetch({.url = server.Url()}).error, HasSubstr("certificate"));
    // The validator knows the server's certificate, so the refusal comes from the override alone.
    EXPECT_THAT(Fetch({.url = server.Url(), .validator = std::make_shared<Refusing>(file)}).error,
                HasSubstr("rejected"));
    // Both failures happened during the handshake, before any request was sent.
    EXPECT_TRUE(server.Requests().empty());

    const auto trusting = std::make_shared<CertificateValidator>(file);
    EXPECT_EQ(Fetch({.url = server.Url(), .validator = trusting}).body, "secret");
    // A known certificate is not enough: the host must match too, and this one names only
    // 127.0.0.1.
    EXPECT_FALSE(trusting->ValidateCertificate(chain, "another.test"));
    EXPECT_FALSE(trusting->ValidateCertificate("rubbish", "127.0.0.1"));
    EXPECT_FALSE(CertificateValidator().ValidateCertificate(chain, "127.0.0.1"));
}

}  // namespace
}  // namespace Engine
