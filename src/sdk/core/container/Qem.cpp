#include "sdk/core/container/Qem.h"

#include "sdk/core/logging/Log.h"

#include <QScopeGuard>

namespace {

std::string ShortName(const std::string& fullName) {
    const size_t scope = fullName.find('<') == std::string::npos ? fullName.rfind("::") : std::string::npos;
    return scope == std::string::npos ? fullName : fullName.substr(scope + 2);
}

std::string NameOfKind(const std::type_info* kind) {
    return kind ? ShortName(ReadableName(kind->name()).toStdString()) : "<null>";
}

// "Shop.QemDependencyShop" is the class "QemDependencyShop" in the package "Shop".
QString ClassOf(const QString& fullName) { return fullName.section('.', -1); }
QString PackageOf(const QString& fullName) { return fullName.section('.', 0, -2); }

} // namespace

std::string Qem::Service::Name() const { return ShortName(std::string(fullName)); }

Qem::Instance Qem::Initializer::Resolve(const Service& service) {
    const auto built = _qem._instances.find(service.type);
    return built != _qem._instances.end() ? built->second : Construct(service);
}

Qem::Instance Qem::Initializer::Construct(const Service& service) {
    if (!_builder)
        return _qem.Find(service);
    const auto factory =
        std::ranges::find(_builder->_factories, service.type, [](const auto& each) { return each.first.type; });
    if (factory == _builder->_factories.end())
        return _qem.Find(service);
    Trace("Executing factory for {0}", service);
    if (std::ranges::find(_running, service.type, &Service::type) != _running.end()) {
        std::string road;
        for (auto running = _running.rbegin(); running != _running.rend(); ++running)
            road += running->Name() + " -> ";
        throw std::runtime_error("Cycle detected when executing factory for " + service.Name() + '\n' + road
                                 + service.Name());
    }
    OnTypeConstructionStarted.Raise(service.fullName);
    Instance instance;
    {
        _running.push_back(service);
        const auto leave = qScopeGuard([this] { _running.pop_back(); });
        instance = factory->second(*this);
        if (const auto decorators = _builder->_decorators.find(service.type);
            decorators != _builder->_decorators.end()) {
            for (const auto& decorate : decorators->second) {
                Trace("Decorating {0}", service);
                instance = decorate(*this, instance);
            }
        }
        _qem._instances.emplace(service.type, instance);
        _qem._created.push_back(service);
    }
    Log<Qem>::Trace("Constructed {0} of {1}", service.Name(), NameOfKind(instance.kind));
    OnTypeConstructionFinished.Raise(service.fullName);
    return instance;
}

void Qem::Builder::SetFactory(const Service& service, Factory factory) {
    Trace("Setting factory to {0}", service);
    const auto known = std::ranges::find(_factories, service.type, [](const auto& each) { return each.first.type; });
    if (known == _factories.end())
        _factories.emplace_back(service, std::move(factory));
    else
        known->second = std::move(factory);
}

std::unique_ptr<Qem> Qem::Builder::Build(bool validateDependencyUnions) const {
    if (validateDependencyUnions)
        ValidateDependencyUnions();
    std::unique_ptr<Qem> qem(new Qem);
    qem->_disposals = _disposals;
    qem->_initializer.reset(new Initializer(*qem, *this));
    for (const auto& [service, factory] : _factories)
        qem->_initializer->Resolve(service);
    qem->_initializer->_builder = nullptr;
    return qem;
}

void Qem::Builder::ValidateDependencyUnions() const {
    for (const Declared& declared : _declarations) {
        for (const Dependency::Union& expected : declared.unions) {
            const QString present = ClassOf(expected.IfPresent);
            const QString required = ClassOf(expected.ThenRequired);
            if (!ContainsDependencyRegistration(present) || ContainsDependencyRegistration(required))
                continue;
            const auto tell = [&](const char* verb) {
                return StringUtil::Format("The class {0} {1} {2} if {3} is registered. Please either register the "
                                          "package {4} containing {2} or remove the package {5} containing {3}",
                                          declared.name, verb, required, present, PackageOf(expected.ThenRequired),
                                          PackageOf(expected.IfPresent));
            };
            Log<Dependency::Union>::Warn("{0} to remove this warning.", tell("suggests"));
            if (expected.IsRequired)
                throw std::runtime_error(tell("requires").toStdString());
        }
    }
}

bool Qem::Builder::ContainsDependencyRegistration(const QString& name) const {
    return std::ranges::any_of(_declarations, [&name](const Declared& each) {
        return name.compare(QString::fromStdString(each.name), Qt::CaseInsensitive) == 0;
    });
}

void Qem::Dispose() {
    while (!_created.empty()) {
        const Service service = _created.back();
        _created.pop_back();
        const std::string kind = NameOfKind(_instances.at(service.type).kind);
        auto actions = std::exchange(_disposals[service.type], {});
        for (auto action = actions.rbegin(); action != actions.rend(); ++action) {
            try {
                (*action)();
            } catch (...) {
                Log<Qem>::Error("Exception thrown during registered disposal action {0} of {1}: {2}", service.Name(),
                                kind, std::current_exception());
            }
        }
        Log<Qem>::Trace("Disposing {0} of {1}", service.Name(), kind);
        _instances.erase(service.type);
    }
    _disposals.clear();
}

void Qem::Trace(const char* text, const Service& service) {
    if (Log<Qem>::IsEnabled(LogLevel::Trace))
        Log<Qem>::Trace(text, service.Name());
}

void Qem::Check(bool isFine, const char* parameter) {
    if (!isFine)
        throw std::invalid_argument(parameter);
}

void Qem::AddDisposal(Disposals& disposals, const Service& service, Action action) {
    Trace("OnDispose {0}", service);
    Check(action != nullptr, "action");
    disposals[service.type].push_back(std::move(action));
}

const Qem::Instance& Qem::Find(const Service& service) const {
    const auto found = _instances.find(service.type);
    if (found == _instances.end())
        throw std::runtime_error("Attempting to get " + service.Name()
                                 + " which has not been registered with set or set factory");
    return found->second;
}
