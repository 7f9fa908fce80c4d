/*
 * Delivers rewards to windows by comparing flag strings. RewardRequest turns the caller's flags
 * into one sorted string and raises a static event; each connector compares that string with its
 * own key and, if they are equal, shows the items in its window. The request holds the items and
 * the target by reference, so a handler that needs them after the event must keep its own copy.
 */
#include "itemgui/rewards/RewardController.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <cctype>

#include "gui/windows/WindowBase.h"

namespace Tolvar::SDK {

namespace {

/// Compares in dictionary order: case only decides between equal words, and then lower case comes first.
bool IsFlagBefore(const std::string& a, const std::string& b) {
    // Taking the letter as unsigned char matters, since std::tolower is undefined for negative
    // values other than EOF.
    const auto lower = [](unsigned char letter) { return std::tolower(letter); };
    // "gold" comes before "Gold" because 'g' has the higher code, hence the reversed comparison.
    // Identical strings give false, as std::sort requires.
    if (std::ranges::equal(a, b, {}, lower, lower)) return a > b;
    return std::ranges::lexicographical_compare(a, b, {}, lower, lower);
}

std::string JoinFlags(const std::vector<std::string>& flags) { return fmt::format("{}", fmt::join(flags, ";")); }

}  // namespace

constinit StaticEvent<const RewardController::Request&> RewardController::OnRewardRequest;

bool RewardController::RewardRequest(const ItemList& items, SceneObject& target, std::vector<std::string> flags) {
    // This tests for subscribers only, so a result of true doesn't promise that some key matched.
    if (OnRewardRequest.IsEmpty()) return false;
    // The caller may list flags in any order: "daily", "Bonus" becomes "Bonus;daily". Repeated
    // flags stay, so they count in the comparison.
    std::ranges::sort(flags, IsFlagBefore);
    OnRewardRequest.RaiseAndLog("Showing a reward failed: ", {items, target, JoinFlags(flags)});
    return true;
}

void RewardViewConnector::Describe(TypeBuilder<RewardViewConnector>& type) {
    type.Name("RewardViewConnector")
        .Base<Component>()
        .Field("rewardFlags", &RewardViewConnector::rewardFlags)
        .Field("_key", &RewardViewConnector::cachedKey)
        .Field("_targetUI", &RewardViewConnector::window)
        .Field("filterID", &RewardViewConnector::filterID);
}

void RewardViewConnector::OnCreate() {
    subscriptions.Add<&RewardViewConnector::Route>(RewardController::OnRewardRequest, this);
}

const std::string& RewardViewConnector::key() {
    // A key that was filled in as data wins over the flag list. Otherwise the list is joined in
    // its written order, without sorting, and later changes to it have no effect once the key is
    // set.
    if (cachedKey.find_first_not_of(" \t\r\n") == std::string::npos) cachedKey = JoinFlags(rewardFlags);
    return cachedKey;
}

IRewardWindow* RewardViewConnector::targetUI() const { return dynamic_cast<IRewardWindow*>(window.Get()); }

void RewardViewConnector::Route(const RewardController::Request& request) {
    IRewardWindow* target = targetUI();
    if (target != nullptr && key() == request.flags) target->Show(request.items, request.target, filterID);
}

}  // namespace Tolvar::SDK
