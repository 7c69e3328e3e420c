#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/util/TypeName.h"

#include <QString>

#include <map>
#include <stdexcept>
#include <typeindex>

// What the services know of the application.
struct QemSettings {
    QString AppId;
    QString AppVersion;
    QString Folder = {}; // for what they keep between two runs; if empty, nothing is kept
};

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
// Only the start-up asks the container; all other code is given what it needs.
class Qem {
    struct Instance {
        std::shared_ptr<void> object;
        const std::type_info* kind = nullptr; // the object's own class, which may be derived from the service
    };
    struct Service {
        std::type_index type;
        std::string_view fullName;

        template <class T> static Service Of() { return {typeid(T), TypeName<T>()}; }
        std::string Name() const;
    };
    using Action = std::function<void()>;
    using Disposals = std::map<std::type_index, std::vector<Action>>;

public:
    class Builder;

    // Builds what a factory asks for, unless it is there already. A factory may keep the initializer and ask later.
    class Initializer {
    public:
        template <class T> std::shared_ptr<T> Get() {
            return std::static_pointer_cast<T>(Resolve(Service::Of<T>()).object);
        }
        template <class T> void OnDispose(Action action) { _qem.OnDispose<T>(std::move(action)); }

        // Tell the full name of every service, for whoever measures the start-up.
        static inline Event<std::string_view> OnTypeConstructionStarted;
        static inline Event<std::string_view> OnTypeConstructionFinished;

    private:
        friend Qem;

        Initializer(Qem& qem, const Builder& builder) : _qem(qem), _builder(&builder) {}
        Instance Resolve(const Service& service);
        Instance Construct(const Service& service);

        Qem& _qem;
        const Builder* _builder;       // until all are built
        std::vector<Service> _running; // the factories, the innermost last
    };

    class Dependency {
    public:
        Dependency() = default;
        Dependency(const Dependency&) = delete;
        Dependency& operator=(const Dependency&) = delete;
        virtual ~Dependency() = default;

        virtual void RegisterNeeds(Builder&) {}
        virtual void Init(Builder& builder) = 0;

        // "Where that one is registered, this one is expected as well", each with its package:
        // "Shop.QemDependencyShop". A missing partner that is required fails the build, another one is a warning.
        struct Union {
            QString IfPresent;
            QString ThenRequired;
            bool IsRequired = true;
        };
        virtual std::vector<Union> ExpectedUnions() const { return {}; }
    };

    template <class... Others> class Needs : public Dependency {
    public:
        void RegisterNeeds(Builder& builder) override { builder.template RegisterAll<Others...>(); }
    };

    class Builder {
    public:
        explicit Builder(const QemSettings& settings = {}) { Set(std::make_shared<QemSettings>(settings)); }

        template <class Declaration> void Register() {
            const auto service = Service::Of<Declaration>();
            if (std::ranges::find(_declarations, service.type, &Declared::type) != _declarations.end())
                return;
            Declaration declaration;
            _declarations.push_back({service.type, service.Name(), declaration.ExpectedUnions()});
            declaration.RegisterNeeds(*this);
            Trace("Registering {0}", service);
            declaration.Init(*this);
        }
        template <class... Declarations> void RegisterAll() { (Register<Declarations>(), ...); }
        size_t StateDependencies() const { return _declarations.size(); }

        // A later factory of the same service takes the place of the earlier one in the order.
        template <class T> void SetFactory(std::function<std::shared_ptr<T>(Initializer&)> factory) {
            Check(factory != nullptr, "factory");
            SetFactory(Service::Of<T>(),
                       [factory = std::move(factory)](Initializer& all) { return Built(factory(all)); });
        }
        template <class T> void Set(std::shared_ptr<T> instance) {
            SetFactory<T>([instance = std::move(instance)](Initializer&) { return instance; });
        }

        // Runs when the service has been built, and may put another in its place.
        template <class T>
        void AddDecorator(std::function<std::shared_ptr<T>(Initializer&, std::shared_ptr<T>)> decorator) {
            Trace("Adding decorator to {0}", Service::Of<T>());
            Check(decorator != nullptr, "decorator");
            _decorators[typeid(T)].push_back(
                [decorator = std::move(decorator)](Initializer& all, const Instance& built) {
                    return Built(decorator(all, std::static_pointer_cast<T>(built.object)));
                });
        }
        template <class T> bool RemoveDecorators() { // false if there were none
            Trace("Removing decorators from {0}", Service::Of<T>());
            return _decorators.erase(typeid(T)) > 0;
        }

        // For every container that is built from now on.
        template <class T> void OnDispose(Action action) {
            AddDisposal(_disposals, Service::Of<T>(), std::move(action));
        }

        std::unique_ptr<Qem> Build(bool validateDependencyUnions = true) const;

    private:
        friend Qem;
        friend Initializer;

        using Factory = std::function<Instance(Initializer&)>;
        using Decorator = std::function<Instance(Initializer&, const Instance&)>;
        struct Declared {
            std::type_index type;
            std::string name;
            std::vector<Dependency::Union> unions;
        };

        // Converted to the service's own type first: pointers to bases may differ.
        template <class T> static Instance Built(const std::shared_ptr<T>& instance) {
            if (!instance)
                return {};
            const T& object = *instance;
            return {instance, &typeid(object)};
        }

        void SetFactory(const Service& service, Factory factory);
        void ValidateDependencyUnions() const;
        bool ContainsDependencyRegistration(const QString& name) const;

        std::vector<Declared> _declarations;
        std::vector<std::pair<Service, Factory>> _factories;
        std::map<std::type_index, std::vector<Decorator>> _decorators;
        Disposals _disposals;
    };

    Qem(const Qem&) = delete;
    Qem& operator=(const Qem&) = delete;
    ~Qem() { Dispose(); }

    template <class T> std::shared_ptr<T> Get() const {
        return std::static_pointer_cast<T>(Find(Service::Of<T>()).object);
    }

    // Runs when the service is taken down, before those that were added earlier.
    template <class T> void OnDispose(Action action) { AddDisposal(_disposals, Service::Of<T>(), std::move(action)); }

    void Dispose();

private:
    Qem() = default;

    static void Trace(const char* text, const Service& service);
    static void Check(bool isFine, const char* parameter);
    static void AddDisposal(Disposals& disposals, const Service& service, Action action);
    const Instance& Find(const Service& service) const;

    std::unique_ptr<Initializer> _initializer;
    std::map<std::type_index, Instance> _instances;
    std::vector<Service> _created;
    Disposals _disposals;
};
