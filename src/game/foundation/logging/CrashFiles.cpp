#include "game/foundation/logging/CrashFiles.h"

#include "sdk/core/util/ExceptionText.h"

#include <QDateTime>
#include <QDir>

#include <algorithm>
#include <csignal>
#include <cstring>

#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

namespace {

constexpr qsizetype mostFiles = 5;
constexpr int mostReports = 20; // in one run: something that fails in every frame fills no disk
constexpr std::array deadly{SIGABRT, SIGBUS, SIGFPE, SIGILL, SIGSEGV};

CrashFiles* dying = nullptr; // writes the report when the process crashes
std::array<struct sigaction, deadly.size()> before{};

const QString prefix = "crash-";

std::string PathOfThisRun(const QString& folder) {
    QDir().mkpath(folder);
    const QDir files(folder, prefix + '*', QDir::Name, QDir::Files);
    const QStringList names = files.entryList();
    for (qsizetype i = 0; i <= names.size() - mostFiles; ++i)
        QFile::remove(files.filePath(names[i]));
    return files.filePath(prefix + QDateTime::currentDateTimeUtc().toString("yyyyMMdd-HH.mm.ss.zzz") + ".txt")
        .toStdString();
}

void Put(int file, std::string_view text) {
    [[maybe_unused]] const ssize_t written = write(file, text.data(), text.size()); // nobody is left to tell
}

// For the main thread: after an overflow of its own stack the handler needs another one to run on.
void ReserveStackForSignals() {
    static std::array<char, 64 * 1024> reserve;
    stack_t stack{};
    sigaltstack(nullptr, &stack);
    if ((stack.ss_flags & SS_DISABLE) == 0)
        return; // other code has done it
    stack = {.ss_sp = reserve.data(), .ss_flags = 0, .ss_size = reserve.size()};
    sigaltstack(&stack, nullptr);
}

} // namespace

CrashFiles::CrashFiles(const QString& folder) : _path(PathOfThisRun(folder)) {}

CrashFiles::~CrashFiles() {
    if (dying != this)
        return;
    for (size_t i = 0; i < deadly.size(); ++i)
        sigaction(deadly.at(i), &before.at(i), nullptr);
    dying = nullptr;
}

void CrashFiles::SetUser(const QString& userId) {
    const std::scoped_lock lock(_lock);
    _user = userId;
    DescribeRun();
}

void CrashFiles::SetAppVersion(const QString& version) {
    const std::scoped_lock lock(_lock);
    _version = version;
    DescribeRun();
}

void CrashFiles::DescribeRun() {
    const QByteArray text = (_version + ", user " + _user).toUtf8().left(_run.size() - 1);
    std::ranges::fill(_run, '\0');
    std::ranges::copy(text, _run.begin());
}

void CrashFiles::LeaveBreadcrumb(const QString& message) {
    const QByteArray line = message.toUtf8() + '\n';
    const std::scoped_lock lock(_lock);
    for (const char each : line.right(_lines.size())) {
        _lines.at(_end) = each;
        _end = (_end + 1) % _lines.size();
    }
}

void CrashFiles::LogException(const std::exception_ptr& exception) {
    const std::string reason = ExceptionText(exception).ToString().toStdString();
    const std::scoped_lock lock(_lock);
    if (++_reports <= mostReports)
        Write(reason);
}

void CrashFiles::Write(std::string_view reason) const {
    const int file = open(_path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (file < 0)
        return;
    Put(file, "=== ");
    Put(file, reason);
    Put(file, "\n");
    Put(file, _run.data());
    Put(file, "\n");
    std::array<void*, 64> callers{};
    backtrace_symbols_fd(callers.data(), backtrace(callers.data(), callers.size()), file);
    const std::string_view lines(_lines.data(), _lines.size());
    if (_lines.at(_end) != '\0') // the ring has come round
        Put(file, lines.substr(_end));
    Put(file, lines.substr(0, _end));
    close(file);
}

void CrashFiles::CatchSignals() {
    std::array<void*, 1> caller{};
    backtrace(caller.data(), caller.size()); // loads what it needs while there is memory
    dying = this;
    ReserveStackForSignals();
    struct sigaction action{};
    action.sa_handler = &CrashFiles::OnSignal;
    action.sa_flags = SA_ONSTACK;
    for (size_t i = 0; i < deadly.size(); ++i)
        sigaction(deadly.at(i), &action, &before.at(i));
}

// Afterwards the signal does what it would have done without this handler.
void CrashFiles::OnSignal(int signal) {
    for (size_t i = 0; i < deadly.size(); ++i)
        sigaction(deadly.at(i), &before.at(i), nullptr);
    dying->Write(sigabbrev_np(signal) ? sigabbrev_np(signal) : "signal");
    raise(signal);
}
