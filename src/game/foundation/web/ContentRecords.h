#pragma once

#include "game/foundation/web/CatalogueRecords.h"

// Lists that are kept until their hash changes, the leaderboard, and the answers to what a player writes.

struct FetchAchievementsResponse {
    QString hash;
    std::vector<Achievement> achievements;

    FIELDS(hash, achievements)
};

struct FetchGiftsResponse {
    QString hash;
    std::vector<Gift> gifts;

    FIELDS(hash, gifts)
};

struct FetchFramesResponse {
    QString hash;
    std::vector<struct Frame> frames;

    FIELDS(hash, frames)
};

struct RemoteAvatar {
    int32_t id = 0;

    FIELDS(id)
};

struct FetchRemoteAvatarListResponse {
    QString hash;
    QString url; // where their pictures lie
    std::vector<RemoteAvatar> avatars;

    FIELDS(hash, url, avatars)
};

struct LeaderboardUser {
    QString name;
    int32_t rank = 0;
    int32_t level = 0;
    int64_t uid = 0;
    int64_t chips = 0;

    FIELDS(name, rank, level, uid, chips)
};

struct LeaderboardResponse {
    int32_t status = 0;
    std::vector<LeaderboardUser> daily_top_list;
    std::vector<LeaderboardUser> general_top_list;

    bool Status() const { return status == 1; }

    FIELDS(status, daily_top_list, general_top_list)
};

struct FeedbackResponse {
    int32_t status = 0;
    QString log_upload_url;
    QString screenshot_upload_url;
    QString unique_id;

    bool Success() const { return status == 1; }

    FIELDS(status, log_upload_url, screenshot_upload_url, unique_id)
};

struct ReportUserResponse {
    int32_t status = 0;

    bool Success() const { return status == 1; }

    FIELDS(status)
};

struct ReportDsaResponse {
    bool success = false;
    int32_t error_code = 0;
    QString error;

    FIELDS(success, error_code, error)
};
