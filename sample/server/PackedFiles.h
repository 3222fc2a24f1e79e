#pragma once
// The files that the client downloads, as the server reads them.
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <vector>

class CDataBehaviour;

class PackedFiles {
public:
    explicit PackedFiles(std::string served);
    ~PackedFiles();

    // What is served under Data/, taken out of its bundle: "Map/101.map".
    std::optional<std::vector<uint8_t>> Data(const std::string& name) const;

    // A table, read by the client's own class: Table<CItemDataManager>().GetPrice(33001). Throws when it
    // can't be read.
    template <class T>
    T& Table() {
        const auto found = m_tables.find(typeid(T));
        return static_cast<T&>(found == m_tables.end() ? Load(typeid(T), std::make_shared<T>())
                                                       : *found->second);
    }

    // The rules in client/base/rules look for their tables in DataMgrs. While this lives they find the
    // server's there, also in a program that holds a client.
    using Loan = std::vector<std::shared_ptr<void>>;
    [[nodiscard]] Loan LendToRules();

private:
    CDataBehaviour& Load(std::type_index type, std::shared_ptr<CDataBehaviour> table);

    std::string m_served;
    std::map<std::type_index, std::shared_ptr<CDataBehaviour>> m_tables;
};
