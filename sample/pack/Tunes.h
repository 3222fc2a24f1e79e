#pragma once
// Plays music and short sounds from notes in text files; docs/sounds.md tells how to write them.
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

struct Tune {
    struct Note {
        const struct Instrument* instrument;
        double start, length;  // seconds
        float from, to;        // the pitch slides from the one to the other
        float loudness, side;  // from -1, left, to 1
    };
    std::vector<std::string> names;  // of its files
    std::string text;                // as written
    std::vector<Note> notes;
    double length = 0;    // seconds
    float volume = 0.7f;  // of the loudest moment
    bool loops = false;   // what still sounds at the end goes on at the beginning

    std::vector<uint8_t> Play() const;  // as an OGG file
};

std::vector<Tune> ReadTunes(const std::filesystem::path& file);
