#pragma once

#include "core/localisation/StringLocale.h"
#include "items/stacks/ItemLight.h"
#include "player/conditions/VCReactor.h"

namespace Tolvar::SDK {

/// Asks the player once to update when the remote value "current_version" announces a newer version, and gives a reward
/// when that version runs. Its target version is the announced one.
class VCForceUpdate final : public VCReactor {
public:
    static void Describe(TypeBuilder<VCForceUpdate>& type);

    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnVersionChanged(Player& player) override;
    void OnLoadFinished();
    void CheckVersion();
    Value Serialize() const;
    void Deserialize(Player& player, const Value& saved);

    std::vector<ItemLight> rewardOnUpdate;
    StringLocale titleOld, textOld, buttonOld;  // the request
    StringLocale titleNew, textNew, buttonNew;  // the thanks

    bool playerInformed = false, ready = false;
};

}  // namespace Tolvar::SDK
