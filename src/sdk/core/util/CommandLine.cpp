#include "sdk/core/util/CommandLine.h"

#include <QProcess>
#include <QRegularExpression>

namespace {

constexpr qsizetype maxCommandLine = 1536;

QString AsParagraph(QString text) {
    text.remove(QRegularExpression("^[\\r\\n]+|[\\r\\n]+$"));
    return text.isEmpty() ? text : text + '\n';
}

} // namespace

QString CommandLineResults::CombinedOutput() const { return AsParagraph(StdOut) + AsParagraph(StdErr); }

Result<QString, CommandLineResults> CommandLine::Run(const QString& command, const QString& arguments) {
    using Outcome = Result<QString, CommandLineResults>;
    const char* tooLong = "Command line argument string is too long!";
    if (!Preconditions::True(arguments.size() <= maxCommandLine, tooLong))
        return Outcome::Failure(tooLong);
#if QT_CONFIG(process)
    QProcess process;
    process.start(command, QProcess::splitCommand(arguments));
    process.closeWriteChannel();
    if (!process.waitForFinished(-1) || process.exitStatus() != QProcess::NormalExit)
        return Outcome::Failure(process.errorString());
    return Outcome::Success({process.exitCode(), QString::fromUtf8(process.readAllStandardOutput()),
                             QString::fromUtf8(process.readAllStandardError())});
#else
    return Outcome::Failure(command + " cannot be run on this device");
#endif
}

CommandLineResults CommandLine::RunAndThrowOnError(const QString& command, const QString& arguments) {
    const auto result = Run(command, arguments);
    if (!result.IsSuccessful())
        throw std::runtime_error(result.Error().toStdString());
    if (result.Value().ExitCode != 0)
        throw std::runtime_error(result.Value().CombinedOutput().toStdString());
    return result.Value();
}
