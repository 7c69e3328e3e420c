#pragma once

#include "sdk/core/util/Result.h"

struct CommandLineResults {
    int ExitCode = 0;
    QString StdOut;
    QString StdErr;

    QString CombinedOutput() const; // without empty lines around the two
};

// Runs a program and waits for its end. No shell is involved. No build uses it: it is there for the maker's tools.
class CommandLine {
public:
    static Result<QString, CommandLineResults> Run(const QString& command, const QString& arguments);
    static CommandLineResults RunAndThrowOnError(const QString& command, const QString& arguments);
};
