#include "samples/PromotionHost.h"

#include "engine/assets/ContentFolders.h"
#include "engine/files/Files.h"
#include "engine/http/Http.h"

namespace Samples {

using namespace Engine;

namespace {

class PromotionFiles final : public HttpTransport {
    void Begin(std::shared_ptr<HttpExchange> exchange) override {
        const std::string& url = exchange->request.url;
        // The configuration is a text file here, because every JSON file in a content folder must be an asset.
        const std::string name = url.ends_with("art3.json") ? "art3.txt" : url.substr(url.rfind('/') + 1);
        const auto body = Files::TryReadText(ContentFolders::Installed("samples") + "/samples/promotion/" + name);
        exchange->Complete({body ? 200 : 404, body.value_or("")});
    }
};

}  // namespace

void PromotionHost::OnCreate() { Http::SetTransport(std::make_unique<PromotionFiles>()); }

}  // namespace Samples
