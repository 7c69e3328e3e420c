#include "sdk/core/container/Qem.h"

#include "sdk/core/Guard.h"

#include <stdexcept>

namespace {

std::runtime_error NotRegistered(std::string_view name) {
    return std::runtime_error("Attempting to get " + std::string(name)
                              + " which has not been registered with set or set factory");
}

} // namespace

Qem::Instance Qem::Initializer::Resolve(std::type_index type, std::string_view name) {
    if (const auto built = _qem._instances.find(type); built != _qem._instances.end())
        return built->second;
    const auto entry = std::ranges::find(_builder._factories, type, &Builder::Entry::type);
    if (entry == _builder._factories.end())
        throw NotRegistered(name);
    if (std::ranges::find(_running, type, &std::pair<std::type_index, std::string_view>::first) != _running.end()) {
        std::string road;
        for (auto running = _running.rbegin(); running != _running.rend(); ++running)
            road += std::string(running->second) + " -> ";
        throw std::runtime_error("Cycle detected when executing factory for " + std::string(name) + '\n' + road
                                 + std::string(name));
    }
    _running.emplace_back(type, name);
    Instance instance = entry->factory(*this);
    if (const auto decorators = _builder._decorators.find(type); decorators != _builder._decorators.end()) {
        for (const auto& decorate : decorators->second)
            instance = decorate(*this, instance);
    }
    _running.pop_back();
    _qem._instances.emplace(type, instance);
    _qem._created.push_back(type);
    return instance;
}

void Qem::Builder::SetFactory(std::type_index type, std::string_view name, Factory factory) {
    const auto known = std::ranges::find(_factories, type, &Entry::type);
    if (known == _factories.end())
        _factories.push_back({type, name, std::move(factory)});
    else
        known->factory = std::move(factory);
}

std::unique_ptr<Qem> Qem::Builder::Build() const {
    ValidateUnions();
    std::unique_ptr<Qem> qem(new Qem);
    Initializer initializer(*qem, *this);
    for (const Entry& entry : _factories)
        initializer.Resolve(entry.type, entry.name);
    return qem;
}

void Qem::Builder::ValidateUnions() const {
    const auto isPresent = [this](std::string_view name) {
        return std::ranges::any_of(_declarations, [name](const auto& each) { return each.second == name; });
    };
    for (const auto& expected : _unions) {
        if (!isPresent(expected.IfPresent) || isPresent(expected.ThenRequired))
            continue;
        const std::string text = std::string(expected.ThenRequired) + " is expected where "
                                 + std::string(expected.IfPresent) + " is registered";
        if (expected.IsRequired)
            throw std::runtime_error(text);
        Log<Qem>::Warn("{0}", text);
    }
}

Qem::~Qem() {
    for (auto type = _created.rbegin(); type != _created.rend(); ++type) {
        auto& actions = _disposals[*type];
        for (auto action = actions.rbegin(); action != actions.rend(); ++action)
            Guarded("Disposal", *action);
        _instances.erase(*type);
    }
}

Qem::Instance Qem::Find(std::type_index type, std::string_view name) const {
    const auto found = _instances.find(type);
    if (found == _instances.end())
        throw NotRegistered(name);
    return found->second;
}
