#pragma once

#include <QByteArrayList>

#include <vector>

// What takes bytes from outside is fed with arbitrary ones here: it may refuse them, but never break. A file
// `…Target.cpp` beside this one holds
//
//     FUZZ_TARGET(Frames, QByteArray::fromHex("0000000792a43139393890")) { Feed(input); }
//
// with good inputs to start from. The suite changes them at random for a moment; `okey_fuzz` searches for hours.
struct FuzzTarget {
    const char* name;
    QByteArrayList seeds;
    void (*run)(const QByteArray& input);

    static std::vector<FuzzTarget>& All();
    static bool Add(FuzzTarget target);
};

#define FUZZ_TARGET(Name, ...)                                                                \
    static void Fuzz##Name(const QByteArray& input);                                          \
    static const bool is##Name##Added = FuzzTarget::Add({#Name, {__VA_ARGS__}, &Fuzz##Name}); \
    static void Fuzz##Name(const QByteArray& input)
