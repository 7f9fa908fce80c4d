#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/config/PlatformParams.h"
#include "core/data/JsonObject.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A plugin that takes calls from the hosting web page.
class IWebListener {
public:
    virtual ~IWebListener() = default;
    /// Returns whether the plugin handled the call.
    virtual bool SetMessage(const std::string& function, const std::string& data) = 0;
    virtual std::string GetPluginName() const = 0;
};

/// Passes calls of a hosting web page on to plugins. Without a page, the component removes its object.
class WebListener final : public Component {
public:
    static void Describe(TypeBuilder<WebListener>& type);

    /// The page's receiver. Only a web host sets it.
    static inline Ref<WebListener> Instance;
    static inline PlatformParams Params;
    static bool Initialized() { return Params.Platform != PlatformType::NONE; }

    static void AddListener(Ref<IWebListener> listener);
    static void RemoveListener(Ref<IWebListener> listener) { std::erase(listeners, listener); }
    /// Offers a call of the form {"func": name, "msg": data} to every listener. Malformed text is ignored.
    static void SetData(std::string_view json);
    /// Makes a call as if it came from the page. It does nothing without an Instance.
    static void CallFunction(std::string_view function, const Shared<JsonObject>& message = {});

    /// Switches to the page's language unless the player has one stored.
    static void TryChangeLang(std::string_view code);
    static bool TimeStop();
    static void SetTimeStop(bool isStopped);
    static void Reset();

    void OnCreate() override;

private:
    static inline std::vector<Ref<IWebListener>> listeners;
    PlatformType platformForDebug = PlatformType::NONE;
};

}  // namespace Tolvar::SDK
