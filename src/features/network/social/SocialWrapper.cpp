/*
 * Takes a sign-in on the platform's game services on to the game server. Init starts AutoConnect,
 * which waits for ProfileController and then signs in silently, while Login signs in
 * interactively. A successful attempt ends in CallOnLogin, which requests the friends, passes the
 * local user to ProfileController::OnLogin and raises the event.
 */
#include "network/social/SocialWrapper.h"

#include "core/runtime/Delay.h"
#include "network/profiles/ProfileController.h"
#include "network/social/SignInService.h"
#include "network/social/SocialNetworks.h"

namespace Tolvar::SDK::Network {

void SocialWrapper::CallOnLogin() {
    LoadFriends();
    GetMyInfo(Bind<&SocialWrapper::ChangesOnLogin>(this));
    OnLogin.RaiseAndLog("error while OnLogin ", *this);
}

void SocialWrapper::ChangesOnLogin(const SocialData& me) const {
    Delay::Coroutine(ProfileController::OnLogin(GetKey(), me.socialID, me.name, me.photoURL));
}

void SocialWrapper::CallOnLogout() { OnLogout.RaiseAndLog("error while OnLogout ", *this); }

std::string GPGSSocialWrapper::GetKey() const { return SocialNetworks::GPGSKey; }

// No service counts as signed out. Code that has seen true here may therefore use
// SignInService::Get() without a check of its own.
bool GPGSSocialWrapper::GetLogIn() const { return SignInService::Get() && SignInService::Get()->IsAuthenticated(); }

std::string GPGSSocialWrapper::GetSocialGameId() const {
    return GetLogIn() ? SignInService::Get()->LocalUser().socialID : "";
}

void GPGSSocialWrapper::Init() { Delay::Coroutine(AutoConnect()); }

Routine<> GPGSSocialWrapper::AutoConnect() {
    while (!IsDead() && !ProfileController::IsInitializing()) co_await RealSeconds(0.1);
    // The wait also ends when the wrapper dies, and then nothing may be signed in.
    if (IsDead()) co_return;
    if (GetLogIn()) {
        CallOnLogin();
    } else if (BundleDataGPGS::autoConnect) {
        SignIn(false, {});
    }
}

void GPGSSocialWrapper::Login(const Action<>& onDone) {
    if (!GetLogIn()) SignIn(true, onDone);
}

void GPGSSocialWrapper::SignIn(bool isInteractive, const Action<>& onDone) {
    const auto finish = [this, onDone](SignInStatus status) {
        // The status arrives in a later frame, so the wrapper and the sign-in are checked again.
        // Otherwise `onDone` isn't called.
        if (IsDead() || status != SignInStatus::Success || !GetLogIn()) return;
        if (onDone) onDone();
        CallOnLogin();
    };
    if (SignInService::Get()) SignInService::Get()->Authenticate(isInteractive, {this, finish});
}

void GPGSSocialWrapper::GetMyInfo(const Action<const SocialData&>& onDone) {
    // Answers within the call, unlike LoadFriends.
    if (GetLogIn() && onDone) onDone(SignInService::Get()->LocalUser());
}

void GPGSSocialWrapper::LoadFriends(const Action<>& onDone) {
    const auto finish = [this, onDone](const std::vector<SocialData>& loaded) {
        if (IsDead()) return;
        // Copied, because the list belongs to the service. Until then GetFriends returns the
        // former one.
        friends = loaded;
        if (onDone) onDone();
    };
    if (GetLogIn()) SignInService::Get()->LoadFriends({this, finish});
}

}  // namespace Tolvar::SDK::Network
