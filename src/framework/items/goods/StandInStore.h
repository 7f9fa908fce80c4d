#pragma once

#include "engine/scene/Component.h"
#include "items/goods/Store.h"

namespace Tolvar::SDK {

/// A store that takes no money and says so. It installs itself if the build's billing settings ask for it.
class StandInStore final : public Component, public IStore {
public:
    static void Describe(TypeBuilder<StandInStore>& type);

    /// How purchases end. All but Ask skip the confirmation dialog; they are for tests and scripts.
    enum class Answer { Ask, Pay, Cancel, Fail };
    void SetAnswer(Answer newAnswer) { answer = newAnswer; }
    /// Makes the result arrive `seconds` after the player's decision.
    void SetDelay(double seconds) { delay = seconds; }
    /// Buys the bundle with this id, for scripts and designer events.
    void BuyBundle(const std::string& id);

    bool Supports(ProductKind kind) const override { return kind == ProductKind::Consumable; }
    void Buy(const std::string& shopTag, Action<PurchaseResult> onResult) override;

    void OnStart() override;

private:
    Routine<> Conclude(std::string shopTag, PurchaseResult result, Action<PurchaseResult> onResult);

    Answer answer = Answer::Ask;
    double delay = 0;
};

}  // namespace Tolvar::SDK
