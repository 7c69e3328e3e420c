#pragma once

#include <QThread>

#include <functional>
#include <memory>

class SoundMixer;

// Plays what its mixer holds. Files are read and the sound server is fed on a thread of its own: a long frame is not
// heard, and a server that hangs does not hold up the game.
class SoundThread {
public:
    using Order = std::function<void(SoundMixer&)>;

    SoundThread();
    ~SoundThread();
    SoundThread(const SoundThread&) = delete;
    SoundThread& operator=(const SoundThread&) = delete;

    void Tell(Order order);

private:
    class Orders;

    static void Play(Orders& orders);

    const std::shared_ptr<Orders> _orders; // the thread outlives this object if the server hangs
    QThread* const _thread;
};
