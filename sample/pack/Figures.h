#pragma once
// Models people, animals and what they wear from the shapes in sample/content/figures, and takes pictures of
// them in all of their poses.
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "sample/pack/Packer.h"
#include "sample/pack/Pictures.h"
#include "sample/pack/Skeleton.h"

class XmlText;

class Figures {
public:
    // Reads all files. `pictures` draws the faces and patterns.
    Figures(const std::filesystem::path& folder, const Pictures& pictures);
    ~Figures();

    struct Task {  // one atlas; several names when the same pictures serve several kinds of people
        std::vector<std::string> names;
        std::vector<int> figures;
        std::string recipe;  // changes when the pictures do
    };
    const std::vector<Task>& Tasks() const { return m_tasks; }
    std::vector<Picture> Draw(const Task& task, int scale) const;
    // The files of their atlas. What isn't needed to go about on a map lies on a spare sheet.
    static Packer::Output MakeAtlas(const std::string& name, std::vector<Picture> pictures, int scale);

private:
    Task& AddTask(const char* atlasNames, const char* numbers);
    void AddTasks(const XmlText& xml);

    struct Private;
    std::unique_ptr<Private> m_private;
    std::vector<Task> m_tasks;
};
