#pragma once

#include "game/foundation/localization/Localization.h"

NAMED_ENUM(ErrorType, Default, RestError, FacebookSdkError, FacebookProfileRequestFailed, FacebookLoginCancelled,
           FacebookInviteCancelled, FacebookInviteListEmpty, LoginFailed, LoginTimeout, Ban, GdprNotCompliant,
           RestrictedDevice, IapFraudError, IapVerificationError, IapBlacklistedError, PurchaseCancelled,
           IapNotInitialized, FacebookLimitError, SiwaCancelled, GooglePlaySettingsError, FacebookPaymentError)

// Why something that the player wanted did not happen, and what the player is told.
struct Error {
    ErrorType Type = ErrorType::Default;
    std::optional<QString> Text; // from the server; else there is one for each type

    QString ErrorMessage() const { return Text ? *Text : Localization::Localized(KeyOf(Type)); }

    static const char* KeyOf(ErrorType type) {
        switch (type) {
        case ErrorType::RestError:
        case ErrorType::LoginFailed:
        case ErrorType::LoginTimeout:
            return "connection_lost_message_2";
        case ErrorType::RestrictedDevice:
            return "login_error_device_restricted";
        case ErrorType::IapFraudError:
            return "iap_fraud_verification_failed_2";
        case ErrorType::IapVerificationError:
            return "iap_verification_error";
        case ErrorType::IapBlacklistedError:
            return "iap_fraud_verification_blacklisted_2";
        case ErrorType::IapNotInitialized:
            return "iab_not_initialized";
        case ErrorType::FacebookLimitError:
            return "login_error_device_login_count_restricted";
        case ErrorType::GooglePlaySettingsError:
            return "iap_google_play_settings_error";
        default:
            return "default_error_message_2";
        }
    }
};
