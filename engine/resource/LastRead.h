#pragma once
// What ends the program isn't read twice. The names of the cached files that were read in the last seconds
// stand on disk; when the program dies, the next start drops them, and they are fetched anew. So a damaged
// file, or one made to do harm, costs one start and not all of them.
#include <set>
#include <string>

class LastRead {
public:
    LastRead();  // drops those that programs have left which have died
    ~LastRead();
    LastRead(const LastRead&) = delete;
    LastRead& operator=(const LastRead&) = delete;

    // For who begins to read a file, or something in it: "FILE/Picture.png". Only cached ones count.
    static void Note(const std::string& place);
    void BeginFrame();

private:
    void Write(const std::string& names);

    const std::string m_folder;
    std::string m_path;
    int m_file;
    int m_frames = 0;
    std::set<std::string> m_now, m_before;
};
