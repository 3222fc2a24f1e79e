#pragma once
// Makes sounds for tests.
#include <cstdint>
#include <string>
#include <string_view>

// Silence of so many seconds as a WAV file: 8000 samples a second, 16 bits, one channel.
inline std::string MakeWav(double seconds) {
    const auto size = static_cast<uint32_t>(seconds * 8000) * 2;
    std::string file;
    const auto number = [&](uint32_t n, int bytes) {
        for (int i = 0; i < bytes; ++i) file += static_cast<char>(n >> 8 * i);
    };
    file += "RIFF", number(36 + size, 4), file += "WAVEfmt ", number(16, 4), number(1, 2), number(1, 2);
    number(8000, 4), number(16000, 4), number(2, 2), number(16, 2), file += "data", number(size, 4);
    return file + std::string(size, '\0');
}
