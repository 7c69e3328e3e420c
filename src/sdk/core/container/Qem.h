#pragma once

#include "sdk/core/logging/Log.h"

#include <functional>
#include <map>
#include <memory>
#include <typeindex>
#include <vector>

// The services of the SDK, each built once, in the order in which they were first named, and taken down in reverse.
// A package names its own in a declaration, which also names the declarations that it needs:
//
//     struct QemDependencyShop : Qem::Needs<QemDependencyCoreNet> {
//         void Init(Qem::Builder& builder) override {
//             builder.SetFactory<Shop>([](Qem::Initializer& all) { return std::make_shared<Shop>(all.Get<WebClient>());
//             });
//         }
//     };
//
// Only the start-up asks it; everybody else is given what he needs.
class Qem {
    using Instance = std::shared_ptr<void>;
    using Action = std::function<void()>;

public:
    class Builder;

    // Builds what a factory asks for, unless it is there already.
    class Initializer {
    public:
        template <class T> std::shared_ptr<T> Get() {
            return std::static_pointer_cast<T>(Resolve(typeid(T), TypeName<T>()));
        }
        template <class T> void OnDispose(Action action) { _qem._disposals[typeid(T)].push_back(std::move(action)); }

    private:
        friend Qem;

        Initializer(Qem& qem, const Builder& builder) : _qem(qem), _builder(builder) {}
        Instance Resolve(std::type_index type, std::string_view name);

        Qem& _qem;
        const Builder& _builder;
        std::vector<std::pair<std::type_index, std::string_view>> _running; // the factories, the innermost last
    };

    class Dependency {
    public:
        Dependency() = default;
        Dependency(const Dependency&) = delete;
        Dependency& operator=(const Dependency&) = delete;
        virtual ~Dependency() = default;

        virtual void RegisterNeeds(Builder&) {}
        virtual void Init(Builder& builder) = 0;

        // "Where that one is registered, this one is expected as well." A missing partner that is required fails the
        // build, another one is a warning.
        struct Union {
            std::string_view IfPresent;
            std::string_view ThenRequired;
            bool IsRequired = true;
        };
        virtual std::vector<Union> ExpectedUnions() const { return {}; }
    };

    template <class... Others> class Needs : public Dependency {
    public:
        void RegisterNeeds(Builder& builder) override { (builder.template Register<Others>(), ...); }
    };

    class Builder {
    public:
        template <class Declaration> void Register() {
            if (!_declarations.emplace(typeid(Declaration), TypeName<Declaration>()).second)
                return;
            Declaration declaration;
            declaration.RegisterNeeds(*this);
            declaration.Init(*this);
            for (const auto& expected : declaration.ExpectedUnions())
                _unions.push_back(expected);
        }

        // A later factory of the same service takes the place of the earlier one in the order.
        template <class T> void SetFactory(std::function<std::shared_ptr<T>(Initializer&)> factory) {
            SetFactory(typeid(T), TypeName<T>(), [factory = std::move(factory)](Initializer& all) -> Instance {
                return factory(all); // converted to the service's own type first: pointers to bases may differ
            });
        }
        template <class T> void Set(std::shared_ptr<T> instance) {
            SetFactory<T>([instance = std::move(instance)](Initializer&) { return instance; });
        }

        // Runs when the service has been built, and may put another in its place.
        template <class T>
        void AddDecorator(std::function<std::shared_ptr<T>(Initializer&, std::shared_ptr<T>)> change) {
            _decorators[typeid(T)].push_back(
                [change = std::move(change)](Initializer& all, const Instance& built) -> Instance {
                    return change(all, std::static_pointer_cast<T>(built));
                });
        }

        std::unique_ptr<Qem> Build() const;

    private:
        friend Initializer;

        using Factory = std::function<Instance(Initializer&)>;
        struct Entry {
            std::type_index type;
            std::string_view name;
            Factory factory;
        };

        void SetFactory(std::type_index type, std::string_view name, Factory factory);
        void ValidateUnions() const;

        std::map<std::type_index, std::string_view> _declarations;
        std::vector<Dependency::Union> _unions;
        std::vector<Entry> _factories;
        std::map<std::type_index, std::vector<std::function<Instance(Initializer&, const Instance&)>>> _decorators;
    };

    Qem(const Qem&) = delete;
    Qem& operator=(const Qem&) = delete;
    ~Qem();

    template <class T> std::shared_ptr<T> Get() const {
        return std::static_pointer_cast<T>(Find(typeid(T), TypeName<T>()));
    }

private:
    Qem() = default;
    Instance Find(std::type_index type, std::string_view name) const;

    std::map<std::type_index, Instance> _instances;
    std::vector<std::type_index> _created;
    std::map<std::type_index, std::vector<Action>> _disposals;
};

// What the services know of the application.
struct QemSettings {
    QString AppId;
    QString AppVersion;
};
