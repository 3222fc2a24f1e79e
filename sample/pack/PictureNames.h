#pragma once
// Which atlas a drawn picture belongs to and what it is called there, as a line of Atlases.xml says.
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "sample/pack/Pictures.h"

class PictureNames {
public:
    PictureNames(const pugi::xml_node& node, const std::filesystem::path& tables);

    // Puts it, under all its names, where it belongs; `from` is the file that it comes from.
    void Add(const Picture& picture, const std::filesystem::path& from,
             std::map<std::string, std::vector<Picture>>& atlases) const;
    // The numbers that the pictures of a file may get: a change to others needn't draw it anew.
    std::string NumbersIn(const std::filesystem::path& file) const;

private:
    std::string m_atlas, m_names, m_greyNames;
    std::map<std::string, std::string> m_numbers;
    std::optional<std::filesystem::path> m_table;
};
