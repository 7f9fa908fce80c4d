#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Core.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class Player;

/// Whether a service runs everywhere, except with the listed store currencies, or only with them.
enum class CurrencyListMode { None, BlackList, WhiteList };

/// Returns whether a service may run with the store currency `code`. Letter case is ignored.
bool IsCurrencyAdmitted(CurrencyListMode mode, const std::vector<std::string>& list, std::string_view code);

/// The base of components that start an outside service depending on the store's currency, and tell it who is playing.
class GatedService : public Component {
public:
    static void Describe(TypeBuilder<GatedService>& type);

    /// Overrides must call the base.
    void OnDestroy() override { subscriptions.Clear(); }

protected:
    /// Calls DecideByCurrency once, as soon as the store's catalogue has loaded.
    void AwaitCurrency();
    virtual void DecideByCurrency(const std::string& code) = 0;
    /// Calls SetProfileId once, as soon as the local player has loaded, if the profile has an id.
    void AwaitProfileId();
    virtual void SetProfileId(const std::string& id) = 0;

    Subscriptions subscriptions;

private:
    void HandleCatalogue();
    void HandlePlayer(Player& player);
};

}  // namespace Tolvar::SDK
