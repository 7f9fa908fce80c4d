#pragma once

#include "core/facades/SocialManager.h"
#include "engine/events/Event.h"
#include "engine/routines/Routine.h"
#include "network/social/SocialData.h"

namespace Tolvar::SDK::Network {

/// The base of one social network's sign-in. The scene's SocialManager owns the wrappers.
class SocialWrapper : public Object {
public:
    static inline StaticEvent<SocialWrapper&> OnLogin, OnLogout;

    virtual bool IsAutoLogin() const { return false; }
    virtual std::string GetName() const = 0;
    /// Returns the name by which the game server knows the network.
    virtual std::string GetKey() const = 0;
    /// Signs the player in. `onDone` is called only if that succeeds.
    virtual void Login(const Action<>& onDone = {}) = 0;
    virtual void Logout() = 0;
    virtual void GetGames(const Action<const std::vector<SocialGame>&>& onDone) = 0;
    virtual std::string GetSocialGameId() const = 0;
    virtual std::string GetSocialUserId() const { return {}; }
    virtual void GetMyInfo(const Action<const SocialData&>& onDone) = 0;
    /// Replaces the list that GetFriends returns.
    virtual void LoadFriends(const Action<>& onDone = {}) = 0;
    virtual void Init() = 0;
    virtual void OnApplicationPause(bool /*isPaused*/) {}
    virtual bool IsSupported(SocialFunction) const { return false; }
    virtual bool CallFunction(SocialFunction, const std::string& /*message*/) { return false; }
    virtual bool GetLogIn() const = 0;

    bool isLoggedIn() const { return GetLogIn(); }
    const std::vector<SocialData>& GetFriends() const { return friends; }

protected:
    /// Subclasses call this after a sign-in. It loads the friends, signs in on the game server and raises OnLogin.
    void CallOnLogin();
    void CallOnLogout();

    std::vector<SocialData> friends;

private:
    void ChangesOnLogin(const SocialData& me) const;
};

/// The sign-in of the platform's game services. It connects by itself once the game server can be used.
class GPGSSocialWrapper final : public SocialWrapper {
public:
    bool IsAutoLogin() const override { return true; }
    std::string GetName() const override { return "Google Play Game System"; }
    std::string GetKey() const override;
    /// Does nothing if the player is signed in already.
    void Login(const Action<>& onDone = {}) override;
    void Logout() override {}
    void GetGames(const Action<const std::vector<SocialGame>&>&) override {}
    std::string GetSocialGameId() const override;
    void GetMyInfo(const Action<const SocialData&>& onDone) override;
    void LoadFriends(const Action<>& onDone = {}) override;
    void Init() override;
    bool GetLogIn() const override;

private:
    Routine<> AutoConnect();
    void SignIn(bool isInteractive, const Action<>& onDone);
};

}  // namespace Tolvar::SDK::Network
