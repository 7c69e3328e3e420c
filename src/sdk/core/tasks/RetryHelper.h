#pragma once

#include "sdk/core/tasks/TaskUtil.h"
#include "sdk/core/util/Result.h"

struct RetryPolicy {
    int32_t MaxRetries = 3; // after the first attempt; the largest number for no limit
    std::chrono::milliseconds InitialDelay = 1s;
    double RetryIntervalMultiplier = 2;
    std::chrono::milliseconds MaxRetryDelay = 1min;
};

// Does something again until it succeeds, with longer and longer waits between. What the last attempt came to is the
// answer; one that was cancelled is the last. The operation answers a `Result`:
//
//     RetryHelper _opening{"Shop.Open", settings.Opening};
//     const Result<StoreError> result = co_await _opening.RunTask([this] { return Open(); });
class RetryHelper {
public:
    explicit RetryHelper(const QString& name, const RetryPolicy& policy = {}); // the name is for the log

    template <class Operation> auto RunTask(Operation operation) -> decltype(operation()) {
        return Run(std::function(std::move(operation)));
    }

    void Stop() { _isStopped = true; } // the attempt that ends next is the last
    void ForceRetryNow();              // without waiting for the rest of the delay

private:
    template <class T> Task<T> Run(std::function<Task<T>()> operation) {
        std::chrono::milliseconds delay = _policy.InitialDelay;
        for (int32_t retries = 0;; ++retries) {
            try {
                const T result = co_await operation();
                if (result.IsSuccessful() || IsLast(retries))
                    co_return result;
                LogFailure(delay, result.Info());
            } catch (const Cancelled&) {
                throw;
            } catch (...) {
                if (IsLast(retries))
                    throw;
                LogFault(delay, std::current_exception());
            }
            co_await WhenAny(*this, std::vector{Delay(delay), _forced->GetTask()});
            LogRetry(retries + 1, delay);
            delay = DelayAfter(delay);
        }
    }

    bool IsLast(int32_t retries) const { return _isStopped || retries >= _policy.MaxRetries; }
    std::chrono::milliseconds DelayAfter(std::chrono::milliseconds delay) const;
    void LogFailure(std::chrono::milliseconds delay, const ErrorInfo& error) const;
    void LogFault(std::chrono::milliseconds delay, const std::exception_ptr& error) const;
    void LogRetry(int32_t number, std::chrono::milliseconds delay) const;

    const QString _name;
    const RetryPolicy _policy;
    bool _isStopped = false;
    std::shared_ptr<TaskSource<void>> _forced = std::make_shared<TaskSource<void>>();

public:
    Lifetime lifetime;
};
