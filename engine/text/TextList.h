#pragma once
// A window onto a growing list of paragraphs: thousands of them cost no more than those in sight. It fills
// the label on its object, or the first one below, whose size is that of the window.
#include <deque>
#include <string>

#include "engine/core/SceneObject.h"

class Label;

class TextList final : public Component {
public:
    static void Describe(Description<TextList>& type);

    void Add(std::string paragraph);  // stays at the newest unless the reader has scrolled up
    void Clear();
    void SetKeep(int paragraphs) { m_keep = paragraphs; }  // the oldest go first
    int Count() const { return static_cast<int>(m_paragraphs.size()); }
    float Scrolled() const;  // 0 at the oldest line, 1 at the newest
    void SetScrolled(float position);
    void ScrollLines(float lines);  // towards the newest
    Ref<Label> GetLabel();

private:
    void OnFrame() override;
    struct Paragraph {
        std::string text;
        int lines;
    };
    struct Shape {  // of the label, on which the number of lines depends
        int width = 0, height = 0, fontSize = 0;
        bool operator==(const Shape&) const = default;
    };
    void Measure();
    void Show();
    float LastStart() const;  // the first line in sight when the newest is

    Ref<Label> m_label;
    int m_keep = 100;  // paragraphs
    std::deque<Paragraph> m_paragraphs;
    int m_lines = 0;    // of all of them
    int m_room = 0;     // lines in sight
    float m_start = 0;  // the first line in sight; between two while a finger moves it
    bool m_atNewest = true;
    Shape m_shape;
};
