#pragma once

// What is under way between the ends in this process: bytes on a loopback socket, an answer of a web service, a file
// that another thread writes. The clock of a test stands still until all of it has arrived, so an answer always comes
// in the frame of its question.
//
// Each kind of traffic knows by itself whether it is quiet:
//
//     const bool isWatched = Traffic::Watch(&MessageSocket::IsQuiet);
class Traffic {
public:
    static bool Watch(bool (*isQuiet)()); // true, so that a constant can be made of it
    static bool IsQuiet();
};
