#pragma once

#include "game/messages/Rooms.h"

struct RiskyExitRequest {
    static constexpr int32_t Code = 1010;

    FIELDS()
};

struct RiskyExitResponse : GameResponse {
    static constexpr int32_t Code = 1010;

    FIELDS_AFTER(GameResponse)
};

// Tickets for the right to begin.
struct RiskyStartBiddingRequest {
    static constexpr int32_t Code = 2020;

    int32_t BitAmount = 0;

    FIELDS(BitAmount)
};

struct RiskyStartBiddingResponse : GameResponse {
    static constexpr int32_t Code = 2020;

    FIELDS_AFTER(GameResponse)
};

struct RiskyEnterRequest {
    static constexpr int32_t Code = 5000;

    FIELDS()
};

struct RiskyEnterResponse : GameResponse {
    static constexpr int32_t Code = 5000;

    std::vector<RiskyRoom> RiskyRooms;

    FIELDS_AFTER(GameResponse, RiskyRooms)
};

struct RiskyPlayNowRequest {
    static constexpr int32_t Code = 5001;

    int64_t RoomId = 0;

    FIELDS(RoomId)
};

struct RiskyPlayNowResponse : GameResponse {
    static constexpr int32_t Code = 5001;

    FIELDS_AFTER(GameResponse)
};

struct RiskyCancelPlayNowRequest {
    static constexpr int32_t Code = 5002;

    FIELDS()
};

struct RiskyPlayNowCancelResponse : GameResponse {
    static constexpr int32_t Code = 5002;

    FIELDS_AFTER(GameResponse)
};

struct Vorid51EnterRequest {
    static constexpr int32_t Code = 5003;

    FIELDS()
};

struct Vorid51EnterResponse : GameResponse {
    static constexpr int32_t Code = 5003;

    std::vector<Vorid51Room> Vorid51Rooms;

    FIELDS_AFTER(GameResponse, Vorid51Rooms)
};

// The table's stake has grown.
struct RiskyMultiplierUpdateResponse : GameResponse {
    static constexpr int32_t Code = 5010;

    int64_t Uid = 0;
    int32_t Multiplier = 0;
    int32_t TotalMultiplier = 0;

    FIELDS_AFTER(GameResponse, Uid, Multiplier, TotalMultiplier)
};
