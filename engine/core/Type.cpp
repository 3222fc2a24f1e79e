/*
 * Finds component types by name, and fields and methods within their descriptions. Announcing
 * stores just a name and a function; a lookup walks the announcements in order, the first match
 * wins, and calling the function builds the description on first need.
 */
#include "engine/core/Type.h"

#include <cxxabi.h>

#include <algorithm>

namespace {

struct Announced {
    std::string name;
    const TypeInfo& (*type)();
};
// The static is made on first use, so TypeName objects in other files can announce in whatever
// order they are initialized.
std::vector<Announced>& AllAnnounced() {
    static std::vector<Announced> all;
    return all;
}

}  // namespace

std::string ClassName(const std::type_info& type) {
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    const std::string_view text = name ? name.get() : type.name(), local = "(anonymous namespace)::";
    return std::string(text.substr(text.starts_with(local) ? local.size() : 0));
}

void TypeInfo::Announce(std::string name, const TypeInfo& (*type)()) {
    AllAnnounced().push_back({std::move(name), type});
}

const TypeInfo* TypeInfo::Find(std::string_view name) {
    for (const auto& announced : AllAnnounced())
        if (announced.name == name || announced.type().Name() == name) return &announced.type();
    return nullptr;
}

const FieldInfo* TypeInfo::Field(std::string_view name) const {
    // Searched from the back because Base puts inherited fields in front: a class's own field wins
    // over one of equal name.
    const auto found =
        std::find_if(m_fields.rbegin(), m_fields.rend(), [&](const auto& f) { return f->Name() == name; });
    return found == m_fields.rend() ? nullptr : found->get();
}

const NamedMethod* TypeInfo::Method(std::string_view name) const {
    const auto found = m_methods.find(std::string(name));
    return found == m_methods.end() ? nullptr : &found->second;
}
