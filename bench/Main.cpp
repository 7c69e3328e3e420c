/*
 * Runs the chosen benchmarks one after another, each in a forked child, and makes their output
 * read as one table. The parent has the library list the rows that pass the filter, then forks
 * once for each and waits before it forks again, which keeps the rows in order.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <sstream>

#include <sys/wait.h>
#include <unistd.h>

namespace {

class RowReporter : public benchmark::ConsoleReporter {
public:
    RowReporter(bool isFirst, size_t widthOfNames)
        : ConsoleReporter(OO_None),
          _isFirst(isFirst),
          _width(widthOfNames) {}

    bool ReportContext(const Context& context) override {
        if (_isFirst)
            ConsoleReporter::ReportContext(context);
        // A set flag stops the base class from printing the column titles, so they appear only
        // above the first row. Both fields are set after the base call, which would overwrite
        // them.
        printed_header_ = !_isFirst;
        name_field_width_ = _width;
        return true;
    }

private:
    bool _isFirst;
    size_t _width;
};

void SetOption(std::string option) {
    static char program[] = "okey_bench"; // static, because the library keeps its address
    std::array arguments{program, option.data()};
    int count = arguments.size();
    benchmark::Initialize(&count, arguments.data());
}

std::vector<std::string> ChosenRows() {
    std::stringstream names;
    benchmark::ConsoleReporter list;
    list.SetOutputStream(&names);
    SetOption("--benchmark_list_tests=true");
    benchmark::RunSpecifiedBenchmarks(&list);
    // The flag is global and the children inherit it: left on, each would list its name instead of
    // running.
    SetOption("--benchmark_list_tests=false");
    std::vector<std::string> rows;
    for (std::string row; std::getline(names, row);)
        rows.push_back(row);
    return rows;
}

} // namespace

// Each row runs in a process of its own, so that none profits from the caches of another.
int main(int argc, char** argv) {
    // Looked up before Initialize, which takes the options it knows out of argv.
    const bool isAskedForList = std::any_of(
        argv, argv + argc, [](std::string_view option) { return option.starts_with("--benchmark_list_tests"); });
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv))
        return EXIT_FAILURE;
    if (isAskedForList) {
        benchmark::RunSpecifiedBenchmarks();
        return EXIT_SUCCESS;
    }
    const std::vector<std::string> rows = ChosenRows();
    size_t width = 0;
    for (const std::string& row : rows)
        width = std::max(width, row.size());
    int result = EXIT_SUCCESS;
    for (const std::string& row : rows) {
        const pid_t child = fork();
        if (child == 0) {
            RowReporter reporter(&row == &rows.front(), width);
            benchmark::RunSpecifiedBenchmarks(&reporter, '^' + row + '$');
            // _Exit flushes no stream, so text still buffered would be lost.
            std::fflush(nullptr);
            std::_Exit(EXIT_SUCCESS); // the application is not ended
        }
        int status = 0;
        waitpid(child, &status, 0);
        // A child ended by a signal counts as failed too, and the remaining rows still run.
        if (!WIFEXITED(status) || WEXITSTATUS(status) != EXIT_SUCCESS)
            result = EXIT_FAILURE;
    }
    return result;
}
