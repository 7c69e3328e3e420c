#pragma once

#include "engine/sound/AudioManager.h"
#include "game/messages/ExpressMessages.h"
#include "screens/express/ExpressView.h"

// The sounds of platform and wheels while they are in sight, and of what happens there.
class ExpressSounds {
public:
    ~ExpressSounds() { Stop(); }

    void SetHeard(bool isHeard) { _isHeard = isHeard; } // false behind another screen
    void Play(SoundType type) const {
        if (_isHeard)
            AudioManager::PlaySfx(type);
    }
    void Follow(ExpressTrainState state) {
        Keep(_platform, SoundType::ExpressEventStationBackgroundNoise, _isHeard);
        Keep(_wheels, SoundType::ExpressEventTrainOnJourneyLoop, _isHeard && state == ExpressTrainState::OnJourney);
    }
    void Follow(const ExpressScene& scene) {
        if (scene.hasHud != _scene.hasHud)
            Play(scene.hasHud ? SoundType::ExpressEventInfoBarShow : SoundType::ExpressEventInfoBarHide);
        if (scene.hasStakes && !_scene.hasStakes)
            Play(SoundType::ExpressEventPlaceBetBarAnimationCompleted);
        if (scene.hasJump && !_scene.hasJump)
            Play(SoundType::ExpressEventButtonAnimationCompleted);
        _scene = scene;
    }
    void Stop() {
        AudioManager::StopSfx(std::exchange(_platform, 0));
        AudioManager::StopSfx(std::exchange(_wheels, 0));
    }

private:
    // A sound that is already playing goes on without a gap.
    static void Keep(uint64_t& sound, SoundType type, bool isWanted) {
        if (!isWanted)
            AudioManager::StopSfx(std::exchange(sound, 0));
        else if (sound == 0)
            sound = AudioManager::PlaySfx(type, {}, true);
    }

    ExpressScene _scene;
    bool _isHeard = true;
    uint64_t _platform = 0;
    uint64_t _wheels = 0;
};
