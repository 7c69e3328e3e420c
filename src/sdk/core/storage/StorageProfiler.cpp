#include "sdk/core/storage/StorageProfiler.h"

#include "sdk/core/util/StringUtil.h"

#include <QFileInfo>

#include <numeric>

namespace {

thread_local QString currentScope;

double Sum(const std::vector<uint64_t>& sizes) { return std::accumulate(sizes.begin(), sizes.end(), 0.0); }

double Mean(const std::vector<uint64_t>& sizes) {
    return sizes.empty() ? 0 : Sum(sizes) / static_cast<double>(sizes.size());
}

double RoundToSignificantDigits(double number) { return QString::number(number, 'g', 6).toDouble(); }

void Summarize(JsonObject& record, const QString& kind, std::vector<uint64_t> sizes) {
    std::ranges::sort(sizes);
    const size_t half = sizes.size() / 2;
    const std::vector<uint64_t> middle(sizes.begin() + (sizes.size() % 2 == 0 && half > 0 ? half - 1 : half),
                                       sizes.begin() + std::min(half + 1, sizes.size()));
    record[kind + "BytesTotal"] = static_cast<int64_t>(Sum(sizes));
    record[kind + "BytesMin"] = sizes.empty() ? 0 : static_cast<int64_t>(sizes.front());
    record[kind + "BytesMax"] = sizes.empty() ? 0 : static_cast<int64_t>(sizes.back());
    record[kind + "BytesMean"] = RoundToSignificantDigits(Mean(sizes));
    record[kind + "BytesMedian"] = RoundToSignificantDigits(Mean(middle));
}

} // namespace

QString StorageTransferInfo::ToString() const {
    return StringUtil::Format("output={0} bytes ({1} transfers), input={2} bytes ({3} transfers), output_average={4} "
                              "bytes, input_average={5} bytes",
                              Sum(OutputBytesList), OutputBytesList.size(), Sum(InputBytesList), InputBytesList.size(),
                              Mean(OutputBytesList), Mean(InputBytesList));
}

QString StorageProfilingResult::ToString() const {
    QString text = "\nStorage Profiling Results:\nTotal: " + TotalTransferInfo.ToString()
                   + "\n------------\nStorage transfer per places in code:\n";
    for (const auto& [name, scope] : StorageScopeInfos) {
        text += StringUtil::Format("Place: \"{0}\" {1}, calls={2}\n", name, scope.TransferInfo.ToString(),
                                   scope.NumberOfCalls);
    }
    text += "\n------------\nStorage transfer per files:\n";
    for (const auto& [name, file] : FileTransferInfos)
        text += StringUtil::Format("File: \"{0}\" {1}\n", name, file.ToString());
    return text + '\n';
}

JsonList StorageProfilingResult::GetSummary(const QString& runId) const {
    const QDateTime now = QDateTime::currentDateTime();
    const QString dateTime = now.toOffsetFromUtc(now.offsetFromUtc()).toString(Qt::ISODateWithMs);
    JsonList records;
    for (const auto& [name, file] : FileTransferInfos) {
        JsonObject record{
            {"dateTime", dateTime}, {"runId", runId}, {"profilingType", "storageProfiling"}, {"file", name}};
        Summarize(record, "input", file.InputBytesList);
        Summarize(record, "output", file.OutputBytesList);
        record["inputTransfers"] = static_cast<int64_t>(file.InputBytesList.size());
        record["outputTransfers"] = static_cast<int64_t>(file.OutputBytesList.size());
        record["fileCallers"] = JsonList(file.TransferCallers.begin(), file.TransferCallers.end());
        records.push_back(record);
    }
    records.push_back(
        JsonObject{{"dateTime", dateTime},
                   {"runId", runId},
                   {"profilingType", "storageProfilingSummary"},
                   {"inputBytesSummary", static_cast<int64_t>(Sum(TotalTransferInfo.InputBytesList))},
                   {"outputBytesSummary", static_cast<int64_t>(Sum(TotalTransferInfo.OutputBytesList))},
                   {"inputTransfersSummary", static_cast<int64_t>(TotalTransferInfo.InputBytesList.size())},
                   {"outputTransfersSummary", static_cast<int64_t>(TotalTransferInfo.OutputBytesList.size())}});
    return records;
}

void StorageProfiler::RegisterStorageInputTransfer(const QString& file, uint64_t dataSize) {
    Register(file, &StorageTransferInfo::InputBytesList, dataSize);
}

void StorageProfiler::RegisterStorageOutputTransfer(const QString& file, uint64_t dataSize) {
    Register(file, &StorageTransferInfo::OutputBytesList, dataSize);
}

void StorageProfiler::Register(const QString& file, Sizes sizes, uint64_t dataSize) {
    const std::scoped_lock guard(_lock);
    std::vector subjects{&_state.TotalTransferInfo, &_state.FileTransferInfos[QFileInfo(file).absoluteFilePath()]};
    if (!currentScope.isEmpty())
        subjects.push_back(&_state.StorageScopeInfos[currentScope].TransferInfo);
    for (StorageTransferInfo* subject : subjects) {
        (subject->*sizes).push_back(dataSize);
        if (!currentScope.isEmpty())
            subject->TransferCallers.insert(currentScope);
    }
}

Undo StorageProfiler::BeginScope(const QString& storageScopeName) {
    const std::scoped_lock guard(_lock);
    ++_state.StorageScopeInfos[storageScopeName].NumberOfCalls;
    return Undo([outer = std::exchange(currentScope, storageScopeName)] { currentScope = outer; });
}

StorageProfilingResult StorageProfiler::GetStorageProfilingResult() const {
    const std::scoped_lock guard(_lock);
    return _state;
}

void StorageProfiler::SetState(const StorageProfilingResult& state) {
    const std::scoped_lock guard(_lock);
    _state = state;
}
