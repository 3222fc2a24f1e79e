#pragma once
// Makes the files of tables for tests.
#include <deque>

#include "client/base/data/TableFormat.h"
#include "client/base/types/GBig5Fun.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/World.h"
#include "engine/resource/Resources.h"

// A text for a record; lives as long as the program.
inline TableText Big5(std::string_view text) {
    static std::deque<std::string> texts;
    return TableText(texts.emplace_back(GBig5Fun::GetBytes(text).bytes).c_str());
}

// The file of a text table.
inline Bytes Raw(std::string_view text) { return Bytes(text.begin(), text.end()); }

template <class T>
Bytes FileOf(const std::vector<T>& records) {
    Bytes file = T::Format().Begin();
    for (const T& record : records) T::Format().Append(file, &record);
    return file;
}

// A manager on an object of its own.
template <class T>
Ref<T> MakeManager() {
    return SceneObject::Create("Data")->Add<T>();
}

// What was logged since it was made.
class Logged {
public:
    Logged() {
        m_former = Log::Listen([this](Log::Level level, std::string_view where, std::string_view text) {
            if (level >= Log::Level::Warning) lines.push_back(std::string(where) + ": " + std::string(text));
        });
    }
    ~Logged() { Log::Listen(m_former); }

    std::vector<std::string> lines;

private:
    Log::Listener m_former;
};
