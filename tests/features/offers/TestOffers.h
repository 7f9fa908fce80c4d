#pragma once

#include <deque>
#include <string>

#include "itemgui/TestItemWindows.h"
#include "items/goods/GoodsController.h"
#include "items/goods/GoodsData.h"
#include "items/goods/Store.h"
#include "offers/Types.h"

namespace Tolvar::SDK {

/// A store whose purchases stay open until the test answers them.
class ScriptedStore final : public Component, public IStore {
public:
    bool Supports(ProductKind) const override { return true; }
    void Buy(const std::string& shopTag, Action<PurchaseResult> onResult) override {
        open.push_back({shopTag, onResult});
    }

    /// Ends the oldest open purchase.
    void Answer(PurchaseResult result = PurchaseResult::Paid) {
        ASSERT_FALSE(open.empty()) << "the store wasn't asked";
        const auto [shopTag, onResult] = open.front();
        open.pop_front();
        if (result == PurchaseResult::Paid) ReportPayment(shopTag, 1, "USD");
        if (onResult) onResult(result);
    }

    void OnDestroy() override { open.clear(); }

    std::deque<std::pair<std::string, Action<PurchaseResult>>> open;
};

/// A player with a few goods, a scripted store, and the given objects in the UI.
class TestOffers : public TestItemWindows {
public:
    /// A spending filter that passes a player who hasn't paid yet and one who has.
    static constexpr const char* Anybody = R"({"SpendingMask": ["NotSpend", "IsPaying"]})";

    explicit TestOffers(const std::string& objects) : TestItemWindows(objects, Records, RegisterOffersTypes) {
        AddDatabase("triggers", R"({"type": "TriggerDatabase", "records": {
            "gems": {"id": 0, "controller": {"type": "TCAddItem", "items": ["items#gem P"]}},
            "coins": {"id": 1, "controller": {"type": "TCAddItem", "items": ["items#coin P"]}},
            "wood": {"id": 2, "controller": {"type": "TCAddItem", "items": ["items#wood P"]}}}})");
        AddDatabase("goods", R"({"type": "GoodsDatabase", "Categories": ["gems", "coins"], "records": {
            "coins/": {"settings": {"category": "coins"},
                "purse": {"id": 0, "price": 1, "triggersList": ["triggers#coins 100"]}},
            "gems/": {"settings": {"category": "gems"},
                "pouch": {"id": 1, "price": 2, "triggersList": ["triggers#gems 10"]},
                "unlisted": {"id": 2, "price": 3, "triggersList": ["triggers#gems 15"]},
                "chest": {"id": 3, "price": 9.99, "triggersList": ["triggers#gems 50", "triggers#wood 2"]}},
            "a": {"id": 4, "price": 6.99, "triggersList": ["triggers#coins 7", "triggers#wood 1"]},
            "b": {"id": 5, "price": 1, "triggersList": ["triggers#coins 8"]},
            "c": {"id": 6, "price": 1, "triggersList": ["triggers#coins 9"]},
            "free": {"id": 7, "price": 0},
            "box": {"id": 8, "price": 3, "triggersList": ["triggers#coins 5"]}}})");
        for (const Ref<GoodsData>& goods : GoodsDatabase::Instance()->Entries()) goods->SetCanPurchase(true);
        Store::Install(&store);
        Load({});
    }

    /// Returns the JSON of an offer of one bundle.
    static std::string Offer(const std::string& bundle, const std::string& fields = R"("Level": 1)") {
        return fmt::format(R"({{"BundleBySpendingTag": {{"Values": [{{"Filter": {}, "Tag": "{}"}}]}}, {}}})", Anybody,
                           bundle, fields);
    }

    /// Returns the JSON of child objects with one label each, whose names are also their keys.
    static std::string Labels(std::initializer_list<const char*> names) {
        std::string json;
        for (const char* name : names) {
            json += fmt::format(R"({{"name": "{0}", "components": [{{"type": "Label", "key": "{0}"}}]}}, )", name);
        }
        return json;
    }

    /// Moves the clock, and runs enough frames for the scheduler.
    void Wait(int64_t seconds) {
        PassTime(seconds);
        Step(12);
    }

    /// Saves, lets `seconds` pass with the profile unloaded, and loads.
    void Restart(int64_t seconds = 0) {
        ProfileDictionary saved = Save();
        Get().Unload();
        Wait(seconds);
        Load(std::move(saved));
    }

    bool IsShown(const std::string& path) const { return interface->Descendant(path)->IsActiveInScene(); }

    ScriptedStore& store = SceneObject::Create("store").Add<ScriptedStore>();
};

}  // namespace Tolvar::SDK
