#pragma once

#include "engine/sound/AudioManager.h"
#include "game/messages/ExpressMessages.h"

// The platform and the wheels, as long as they are in sight.
class ExpressSounds {
public:
    ~ExpressSounds() { Stop(); }

    void Follow(ExpressTrainState state) {
        Stop();
        _platform = AudioManager::PlaySfx(SoundType::ExpressEventStationBackgroundNoise, {}, true);
        if (state == ExpressTrainState::OnJourney)
            _wheels = AudioManager::PlaySfx(SoundType::ExpressEventTrainOnJourneyLoop, {}, true);
    }
    void Stop() {
        AudioManager::StopSfx(std::exchange(_platform, 0));
        AudioManager::StopSfx(std::exchange(_wheels, 0));
    }

private:
    uint64_t _platform = 0;
    uint64_t _wheels = 0;
};
