#pragma once
// The payment apps of a phone, a wallet and a messenger. A port to a phone puts its bridge here; on a desktop
// there is none.
#include <string>

class PhonePayments {
public:
    struct WalletOrder {
        std::string partner, seller, privateKey, notifyAddress, number, title, body, amount;
    };
    struct MessengerOrder {
        std::string app, nonce, package, partner, prepayment, timeStamp, signature;
    };

    static inline PhonePayments* current = nullptr;
    virtual ~PhonePayments() = default;

    // Both open the app's own screen. Whether the player pays there, only the game's servers learn.
    virtual void PayByWallet(const WalletOrder& order) = 0;
    virtual void PayByMessenger(const MessengerOrder& order) = 0;

    virtual void RegisterWithMessenger(const std::string& app) = 0;
    virtual bool IsMessengerInstalled() = 0;
    virtual bool CanMessengerPay() = 0;  // its version is new enough
};
