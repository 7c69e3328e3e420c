#pragma once

#include "sdk/core/FrameClock.h"

// Measures the frame rate of one screen after the other and logs it. Only the overlay for testers makes one; without it
// these calls do nothing:
//
//     FpsLogger::StartFpsSnapsWithInterval(3s);
//     FpsLogger::LogFpsAverage("Main");
class FpsLogger : public Single<FpsLogger> {
public:
    FpsLogger();

    static void StartFpsSnapsWithInterval(std::chrono::milliseconds interval);
    static void LogFpsAverage(const QString& tag); // and begins anew

    Event<int> OnSnap; // the frame rate that is shown

private:
    void Update();
    void Snap();

    std::chrono::milliseconds _interval = 5s;
    std::chrono::milliseconds _next{0};
    int _current = 0;
    int _highest = 0;
    int _lowest = 0;
    int _total = 0;
    int _count = 0;

public:
    Lifetime lifetime;
};
