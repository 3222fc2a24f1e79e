#pragma once
// Shows the latest lines of the log over the game, a page at a time; two buttons turn the pages.
#include <functional>
#include <memory>
#include <string>

#include "engine/core/Component.h"

class CDebugLog final : public Component {
public:
    // The lines of those speakers get a page of their own. The first page has all others.
    void CreateOneDebugLog(std::string name, std::function<bool(std::string_view speaker)> takes);
    void DoChangePageNum(int delta);

private:
    void OnCreate() override;
    void OnDestroy() override;
    void Show();

    struct Page {
        std::string name;
        std::function<bool(std::string_view)> takes;
    };
    std::vector<Page> m_pages;
    int m_iCurrentPage = 0;
    struct Lines;
    std::shared_ptr<Lines> m_lines;  // other threads may still be writing when this ends
};
