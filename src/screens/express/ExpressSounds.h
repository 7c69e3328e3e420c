#pragma once

#include "engine/sound/AudioManager.h"
#include "game/messages/ExpressMessages.h"
#include "screens/express/ExpressView.h"

// The sounds of platform and wheels while they are in sight, and of what happens there.
class ExpressSounds {
public:
    ~ExpressSounds() { Stop(); }

    void SetHeard(bool isHeard) { _isHeard = isHeard; } // false behind another screen
    uint64_t Play(SoundType type) const { return _isHeard ? AudioManager::PlaySfx(type) : 0; }
    // Others are heard one after the other: many stake or get off at once, and would drown the player's own sounds.
    bool PlayOf(bool isMine, SoundType type) { // false if it is not heard
        if (isMine)
            return Play(type) != 0;
        if (AudioManager::IsPlaying(_other))
            return false;
        _other = Play(type);
        return _other != 0;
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
    uint64_t _other = 0;
};
