#pragma once
// Work of another thread that a later frame waits for, such as a download; it lasts as long as this object. A
// program that waits for all errands before each frame runs the same on a slow machine as on a fast one.

class Errand {
public:
    Errand();
    ~Errand();
    Errand(const Errand&) = delete;
    Errand& operator=(const Errand&) = delete;

    static void AwaitAll();
};
