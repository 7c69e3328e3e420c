#pragma once

#include "engine/sound/AudioManager.h"
#include "game/messages/ExpressMessages.h"
#include "screens/express/ExpressView.h"

// The platform and the wheels, as long as they are in sight, and what comes and goes there.
class ExpressSounds {
public:
    ~ExpressSounds() { Stop(); }

    void Follow(ExpressTrainState state) {
        Stop();
        _platform = AudioManager::PlaySfx(SoundType::ExpressEventStationBackgroundNoise, {}, true);
        if (state == ExpressTrainState::OnJourney)
            _wheels = AudioManager::PlaySfx(SoundType::ExpressEventTrainOnJourneyLoop, {}, true);
    }
    void Follow(const ExpressScene& scene) {
        if (scene.hasHud != _scene.hasHud)
            AudioManager::PlaySfx(scene.hasHud ? SoundType::ExpressEventInfoBarShow
                                               : SoundType::ExpressEventInfoBarHide);
        if (scene.hasStakes && !_scene.hasStakes)
            AudioManager::PlaySfx(SoundType::ExpressEventPlaceBetBarAnimationCompleted);
        if (scene.hasJump && !_scene.hasJump)
            AudioManager::PlaySfx(SoundType::ExpressEventButtonAnimationCompleted);
        _scene = scene;
    }
    void Stop() {
        AudioManager::StopSfx(std::exchange(_platform, 0));
        AudioManager::StopSfx(std::exchange(_wheels, 0));
    }

private:
    ExpressScene _scene;
    uint64_t _platform = 0;
    uint64_t _wheels = 0;
};
