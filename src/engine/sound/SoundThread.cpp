#include "engine/sound/SoundThread.h"

#include "engine/sound/SoundMixer.h"

#include <QDeadlineTimer>

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include <pulse/simple.h>

using namespace std::chrono_literals;

namespace {

using Clock = std::chrono::steady_clock;

constexpr int frameBytes = SoundMixer::channels * sizeof(float);
constexpr int partFrames = SoundMixer::rate / 100;
constexpr auto partTime = 10ms;
constexpr int partsAhead = 5;
constexpr auto restAfter = 3s; // without a sound
constexpr auto retryTime = 5s; // while there is no sound server
constexpr auto longestEnd = 500ms;

struct Disconnects {
    void operator()(pa_simple* server) const { pa_simple_free(server); }
};
using SoundServer = std::unique_ptr<pa_simple, Disconnects>;

SoundServer Connect() {
    constexpr pa_sample_spec format{PA_SAMPLE_FLOAT32NE, SoundMixer::rate, SoundMixer::channels};
    constexpr uint32_t any = -1;
    constexpr pa_buffer_attr buffer{any, partsAhead * partFrames * frameBytes, any, any, any};
    return SoundServer(
        pa_simple_new(nullptr, "Okey", PA_STREAM_PLAYBACK, nullptr, "Okey", &format, nullptr, &buffer, nullptr));
}

} // namespace

class SoundThread::Orders {
public:
    void Add(Order order) {
        const std::scoped_lock guard(_lock);
        _waiting.push_back(std::move(order));
        _changed.notify_one();
    }
    void End() {
        const std::scoped_lock guard(_lock);
        _isEnd = true;
        _changed.notify_one();
    }
    bool Follow(SoundMixer& mixer, bool waits) { // false at the end
        std::unique_lock guard(_lock);
        _changed.wait(guard, [&] { return !waits || _isEnd || !_waiting.empty(); });
        const std::vector<Order> orders = std::exchange(_waiting, {});
        const bool isEnd = _isEnd;
        guard.unlock();
        for (const Order& order : orders)
            order(mixer);
        return !isEnd;
    }

private:
    std::mutex _lock;
    std::condition_variable _changed;
    std::vector<Order> _waiting;
    bool _isEnd = false;
};

SoundThread::SoundThread()
    : _orders(std::make_shared<Orders>()),
      _thread(QThread::create([orders = _orders] { Play(*orders); })) {
    _thread->start();
}

SoundThread::~SoundThread() {
    _orders->End();
    if (_thread->wait(QDeadlineTimer(longestEnd))) // else the sound server hangs, and the process ends without it
        delete _thread;
}

void SoundThread::Tell(Order order) { _orders->Add(std::move(order)); }

// Without a server all sounds go their way in silence.
void SoundThread::Play(Orders& orders) {
    SoundMixer mixer;
    SoundServer server;
    auto lastSound = Clock::now();
    Clock::time_point nextTry;
    while (orders.Follow(mixer, !server && mixer.IsSilent())) {
        const auto now = Clock::now();
        if (!mixer.IsSilent())
            lastSound = now;
        if (now - lastSound > restAfter) {
            server.reset();
            nextTry = now;
            continue;
        }
        if (!server && now >= nextTry) {
            server = Connect();
            nextTry = now + retryTime;
        }
        const std::vector<float>& part = mixer.Mix(partFrames);
        if (!server)
            std::this_thread::sleep_for(partTime);
        else if (pa_simple_write(server.get(), part.data(), part.size() * sizeof(float), nullptr) < 0)
            server.reset();
    }
}
