/*
 * Relays calls to the registered plugins as a function name and a text. Calls from the page enter
 * through SetData, and CallFunction builds the same JSON so that both take one path. The listeners
 * and parameters are static, so they don't depend on a component's lifetime and stay until Reset.
 */
#include "core/config/WebListener.h"

#include "core/data/JsonFormatter.h"
#include "core/data/PlayerPrefs.h"
#include "core/extensions/ExList.h"
#include "core/localisation/Language.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Utf8.h"
#include "engine/time/Time.h"
#include "engine/values/Json.h"

namespace Tolvar::SDK {

void WebListener::Describe(TypeBuilder<WebListener>& type) {
    type.Name("Tolvar.SDK.WebListener").Base<Component>().Field("PlatformForDebug", &WebListener::platformForDebug);
}

void WebListener::OnCreate() { GetObject().Destroy(); }

void WebListener::AddListener(Ref<IWebListener> listener) { ExList::AddOnce(listeners, listener); }

void WebListener::SetData(std::string_view json) {
    // Empty references go first, so that the check below counts only listeners that can be called.
    std::erase_if(listeners, [](const Ref<IWebListener>& listener) { return !listener; });
    if (listeners.empty()) return Log::Error("Have No Web Listeners");
    const Shared<JsonObject> call = TryParseObject(json);
    if (!call || call->Find("func") == nullptr) return;
    const Value& message = call->Get("msg");
    const std::string function = call->Get("func").To<std::string>();
    // Plugins take text. An object or list is written back as JSON, while a plain string is passed
    // without quotes.
    const bool isContainer = message.Map() != nullptr || message.List() != nullptr;
    const std::string data = isContainer ? Json::Write(message) : message.To<std::string>();
    // Loops over a copy, because a plugin may add or remove listeners while it handles the call.
    // The result of SetMessage is ignored, so one plugin's success doesn't keep the call from the
    // others.
    for (const Ref<IWebListener>& listener : std::vector(listeners)) {
        try {
            if (listener) listener->SetMessage(function, data);
        } catch (const std::exception& error) {
            // Caught for each listener, so that the remaining ones still get the call.
            Log::Error("Error while processing message {} {}", json, error.what());
        }
    }
}

void WebListener::CallFunction(std::string_view function, const Shared<JsonObject>& message) {
    if (!Instance || Utf8::Trim(function).empty()) return;
    const auto call = MakeShared<JsonObject>(JsonObject{{"func", function}});
    if (message) call->Set("msg", message);
    SetData(Json::Write(call));
}

void WebListener::TryChangeLang(std::string_view code) {
    if (PlayerPrefs::HasKey("Language")) return;
    const std::optional<LanguageCode> language = ParseLanguageCode(Utf8::Trim(code));
    if (language && language != LanguageCode::N) Language::SwitchLanguage(*language);
}

bool WebListener::TimeStop() { return Time::Scale() <= 0; }

// Resuming sets the scale to 1, not to the value it had before the stop.
void WebListener::SetTimeStop(bool isStopped) { Time::SetScale(isStopped ? 0 : 1); }

void WebListener::Reset() {
    listeners.clear();
    Params = {};
}

}  // namespace Tolvar::SDK
