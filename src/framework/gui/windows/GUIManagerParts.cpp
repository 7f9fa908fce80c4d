/*
 * Keeps one show or hide request per owner and, while the manager exists, derives the hidden parts
 * afresh from all requests on each change. The first change in a frame also starts a routine that
 * remembers the previous list. At the end of the frame it raises an event for each part whose
 * state differs.
 */
#include <algorithm>

#include "core/extensions/ExList.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

namespace {

GUIManager::Parts Without(GUIManager::Parts parts, const GUIManager::Parts& others) {
    std::erase_if(parts, [&](const std::string& part) { return ExList::Contains(others, part); });
    return parts;
}

}  // namespace

constinit StaticEvent<const std::string&, bool> GUIManager::OnUIVisibilityChanged;

bool GUIManager::IsUIHidden(std::string_view part) { return ExList::Contains(hiddenParts, part); }

void GUIManager::UIHide(const OwnerKey& key, Parts parts) { SetPartRequest(key, std::move(parts), true); }

void GUIManager::UIShow(const OwnerKey& key, Parts parts) { SetPartRequest(key, std::move(parts), false); }

void GUIManager::UIHideAll(const OwnerKey& key, const Parts& except) { UIHide(key, Without(UIParts(), except)); }

void GUIManager::UIShowAll(const OwnerKey& key, const Parts& except) {
    if (instance) UIShow(key, Without(Without(UIParts(), instance->hiddenByDefault), except));
}

void GUIManager::UIReset(const OwnerKey& key) { SetPartRequest(key, {}, false); }

void GUIManager::SetPartRequest(const OwnerKey& key, Parts parts, bool isToHide) {
    // Calls with an empty key share one request, held in the manager's own name.
    const OwnerKey owner = key.IsEmpty() ? OwnerKey(instance) : key;
    if (parts.empty()) {
        partRequests.erase(owner);  // even if the manager was destroyed before the owner
    } else if (instance) {
        // Replaces the owner's earlier request: hiding Main and then Bubbles leaves just Bubbles
        // hidden.
        partRequests[owner] = {std::move(parts), isToHide};
    }
    if (instance) instance->UpdateUIVisibility();
}

// Queries see the change immediately; listeners get the net result at the end of the frame.
void GUIManager::UpdateUIVisibility() {
    // Must come before `hiddenParts` is overwritten below, since the routine compares against this
    // copy.
    if (!reporting.IsRunning()) reporting = Start(ReportUIVisibility(hiddenParts));
    Parts hidden, shown;
    for (const auto& [owner, request] : partRequests) {
        Parts& list = request.isToHide ? hidden : shown;
        list.insert(list.end(), request.parts.begin(), request.parts.end());
    }
    // If one owner hides Main and Bubbles and another shows Main, only Bubbles is hidden.
    hiddenParts = Without(std::move(hidden), shown);
}

Routine<> GUIManager::ReportUIVisibility(Parts hiddenBefore) {
    co_await EndOfFrame();
    reporting = {};  // changes made by listeners are reported next frame
    // A copy, since a listener may change `hiddenParts` during the loop.
    const Parts hidden = hiddenParts;
    for (const std::string& part : UIParts()) {
        const bool isHidden = ExList::Contains(hidden, part);
        if (isHidden != ExList::Contains(hiddenBefore, part)) OnUIVisibilityChanged.Raise(part, !isHidden);
    }
}

}  // namespace Tolvar::SDK
