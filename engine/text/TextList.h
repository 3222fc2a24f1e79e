#pragma once
// A window onto a growing list of paragraphs: thousands of them cost no more than those in sight.
#include <deque>
#include <string>

#include "engine/draw/Widget.h"

class Label;

class TextList final : public Component {
public:
    static void Describe(Description<TextList>& type);

    void Add(std::string paragraph);  // stays at the newest unless the reader has scrolled up
    void Clear();
    int Count() const;
    float Scrolled() const { return m_scrolled; }  // 0 at the oldest line, 1 at the newest
    void SetScrolled(float position);
    void ScrollLines(float lines);

private:
    void OnCreate() override;
    Ref<Label> m_label;
    int m_keep = 100;  // paragraphs
    std::deque<std::string> m_paragraphs;
    float m_scrolled = 1;
};
