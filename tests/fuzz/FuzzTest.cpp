#include "fuzz/FuzzTarget.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// Changes inputs the way broken and hostile peers do: flipped bits, cut ends, grown lengths, pieces of other inputs.
class Mutator {
public:
    explicit Mutator(QByteArrayList seeds) : _seeds(std::move(seeds)) {}

    QByteArray Next() {
        QByteArray input = Any();
        for (uint32_t changes = 1 + Below(4); changes > 0; --changes)
            Change(input);
        return input;
    }

private:
    uint32_t Below(qsizetype end) { return static_cast<uint32_t>(_random() % static_cast<uint64_t>(end)); }
    const QByteArray& Any() { return _seeds[Below(_seeds.size())]; }

    void Change(QByteArray& input) {
        constexpr std::array<char, 8> telling{'\0', '\1', '\x7f', '\x80', '\xff', '\xc0', '\xdf', '{'};
        const qsizetype place = input.isEmpty() ? 0 : Below(input.size());
        switch (input.isEmpty() ? 4 : Below(6)) {
        case 0:
            input[place] = static_cast<char>(input[place] ^ (1 << Below(8)));
            break;
        case 1:
            input[place] = telling.at(Below(telling.size()));
            break;
        case 2:
            input.truncate(place);
            break;
        case 3:
            input.remove(place, 1 + Below(8));
            break;
        case 4:
            input.insert(place, 1 + Below(8), static_cast<char>(Below(256)));
            break;
        default:
            input.replace(place, Below(input.size()), Any().left(Below(input.size()) + 1));
        }
    }

    QByteArrayList _seeds;
    std::mt19937_64 _random{20'26};
};

} // namespace

TEST(Fuzz, NothingFromOutsideBreaksAReader) {
    constexpr int inputs = 20'000;
    for (const FuzzTarget& target : FuzzTarget::All()) {
        SCOPED_TRACE(target.name);
        Mutator mutator(target.seeds);
        for (const QByteArray& seed : target.seeds)
            target.run(seed);
        for (int i = 0; i < inputs; ++i)
            target.run(mutator.Next());
        TakeLog(); // refusals are logged
    }
}
