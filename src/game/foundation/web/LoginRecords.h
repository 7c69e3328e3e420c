#pragma once

#include "sdk/core/Record.h"

#include <QString>

#include <vector>

// What the web service answers around the login. Here, and in the files beside this one, the fields have the names that
// they have in its JSON.

struct CorvaneInfo { // the player's account at the maker
    int64_t app_id = 0;
    int64_t xid = 0;
    QString cs_site_url;
    QString privacy_site_url;
    QString pin_generate_url;
    QString xtoken;

    FIELDS(app_id, xid, cs_site_url, privacy_site_url, pin_generate_url, xtoken)
};

struct GdprInfo {
    bool can_auth = false;
    bool enabled = false;
    int32_t current_status = 0; // 1 for a deleted account, 2 for a suspended one
    QString popup_url;

    bool IsAccountDeleted() const { return current_status == 1; }
    bool IsAccountSuspended() const { return current_status == 2; }

    FIELDS(can_auth, enabled, current_status, popup_url)
};

struct GameServerInfo {
    QString host;
    int32_t port = 0;

    FIELDS(host, port)
};

struct RemoteAsset {
    std::optional<QString> hash; // of the list that is current

    FIELDS(hash)
};

struct RemoteAssets {
    RemoteAsset achievement;
    RemoteAsset gift;
    RemoteAsset frame;

    FIELDS(achievement, gift, frame)
};

struct LoginConfig {
    int64_t registration_initial_chip = 0;

    FIELDS(registration_initial_chip)
};

struct ForceUpdate {
    QString app_version; // empty if there is no newer one
    QString store_url;
    QString message;
    bool force_update = false;

    FIELDS(app_version, store_url, message, force_update)
};

struct UserInfo {
    int64_t uid = 0; // 0 if the answer names no player
    QString create_date;
    QString type;
    int32_t level = 0;

    FIELDS(uid, create_date, type, level)
};

struct ClientInfo {
    QString ip;

    FIELDS(ip)
};

struct WebLoginResponse {
    bool is_new_user = false;
    bool show_data_request_url = false;
    QString hash;
    QString web_token;
    UserInfo user;
    ClientInfo client_info;
    QString external_invite_url;
    bool invite_by_ref = false;
    int64_t external_invite_reward_chip = 0;
    int32_t code = 0; // why it was refused: 12 for the device, 13 for the social network's limit
    CorvaneInfo corvane;
    GdprInfo gdpr;
    std::vector<GameServerInfo> servers;
    RemoteAssets assets;
    bool status = false;
    std::optional<QString> error;
    ForceUpdate new_version;
    QString reason;
    std::optional<QString> message;
    LoginConfig configs;

    FIELDS(is_new_user, show_data_request_url, hash, web_token, user, client_info, external_invite_url, invite_by_ref,
           external_invite_reward_chip, code, corvane, gdpr, servers, assets, status, error, new_version, reason,
           message, configs)
};

struct FPTResponse { // a first-party token
    int64_t uid = 0;
    QString secret;
    QString token;
    int32_t error_code = 0;
    QString error_message;

    // Whether the token that was sent is worth nothing any more.
    bool IsTokenInvalid() const { return error_code >= 3 && error_code <= 5; }

    FIELDS(uid, secret, token, error_code, error_message)
};

struct GuestUserInfo {
    QString uid;
    QString name;
    int64_t chips = 0;
    int32_t level = 0;

    FIELDS(uid, name, chips, level)
};

struct ExistingGuestUser {
    QString device_id;
    QString google_id;
    QString game_center_id;
    GuestUserInfo user_info;

    FIELDS(device_id, google_id, game_center_id, user_info)
};

struct GetDeviceIdResponse {
    std::optional<QString> error;
    std::optional<std::vector<ExistingGuestUser>> data;

    bool IsSuccess() const { return !error && data; }

    FIELDS(error, data)
};

struct SaveDeviceIdResponse {
    bool success = false;

    FIELDS(success)
};

struct FetchInitialConfigResponse {
    bool facebook_status = false;
    int32_t theme = 0;

    FIELDS(facebook_status, theme)
};

struct FacebookStatusResponse {
    bool status = false;

    FIELDS(status)
};

struct PaymentInfoResponse {
    QString uid;
    int64_t total_time_since_last_purchase = 0;
    int64_t total_time_since_user_creation = 0;
    int32_t is_payer = 0;

    bool IsPayer() const { return is_payer == 1; }

    FIELDS(uid, total_time_since_last_purchase, total_time_since_user_creation, is_payer)
};
