#pragma once

#include "core/facades/Facade.h"
#include "core/localisation/StringLocale.h"
#include "engine/scene/Component.h"
#include "network/social/AccountFile.h"

namespace Tolvar::SDK::Network {

enum class SignInStatus { Success, InternalError, Canceled };

/// The sign-in of the platform's game services. Results arrive on the main thread, in a later frame.
class ISignInService {
public:
    virtual ~ISignInService() = default;
    virtual bool IsAuthenticated() const = 0;
    /// An interactive sign-in may ask the player; a silent one only succeeds if nothing needs asking.
    virtual void Authenticate(bool isInteractive, const Action<SignInStatus>& onDone) = 0;
    virtual SocialData LocalUser() const = 0;
    virtual void LoadFriends(const Action<const std::vector<SocialData>&>& onDone) = 0;
};

class SignInService : public Facade<ISignInService> {
public:
    /// Returns none if the platform has no game services.
    static const Ref<ISignInService>& Get() { return provider; }
};

/// Replaces the game services on a desktop. An AccountFile in the data folder names the player and the friends. An
/// interactive sign-in creates the file if it is missing, and explains it to the player. If there is a mistake in the
/// file, the player isn't signed in, and is told the line.
class StandInSignIn final : public Component, public ISignInService {
public:
    static void Describe(TypeBuilder<StandInSignIn>& type);

    bool IsAuthenticated() const override { return !account.user.socialID.empty(); }
    void Authenticate(bool isInteractive, const Action<SignInStatus>& onDone) override;
    SocialData LocalUser() const override { return account.user; }
    void LoadFriends(const Action<const std::vector<SocialData>&>& onDone) override;

    /// Shows a dialog with the path of the file, in which the player can copy the line that adds a friend.
    void Explain() const;

    void OnCreate() override { SignInService::Install(this); }

private:
    std::string Path() const;
    void KeepRandomId() const;
    void ReportMistake(int line, bool isInteractive) const;

    std::string accountFile = "account.json";
    StringLocale noticeTitle, noticeText;  // {0} is the file, {1} the line to add, {2} the player's id
    StringLocale mistakeText;              // {0} is the file, {1} the number of the line
    AccountFile account;
};

/// Lets a button call `StandInSignIn::Explain`.
class AccountFileHelp final : public Component {
public:
    static void Describe(TypeBuilder<AccountFileHelp>& type);

    void Show();
};

}  // namespace Tolvar::SDK::Network
