#pragma once

#include "engine/sound/SoundType.h"

#include <QStringList>

#include <map>
#include <vector>

// One sound or piece of music of `content/sound/index.json`.
struct Clip {
    QStringList files; // a random one is played
    double seconds = 0;
    double gain = 1;
    std::vector<double> ticks; // when the phone taps along, in seconds
};

class AudioCatalog {
public:
    explicit AudioCatalog(const QString& folder);

    const Clip* Find(SoundType type) const; // nullptr if there is none

private:
    std::map<SoundType, Clip> _clips;
};
