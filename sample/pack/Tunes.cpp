/*
 * Turns written tunes into Ogg Vorbis: ReadTunes makes notes of the text, with times in seconds
 * and a pointer to an instrument, and Tune::Play makes sound of them. Play lets Sound add each
 * note to one stereo buffer and AddRoom lay echoes over it, then sets the loudness, cuts off a
 * sound's silent end and hands the rest to EncodeOgg. The order counts: the peak is known only
 * after the echoes, and silence is judged by the final loudness. Music loops, so its tails and
 * echoes wrap round to the start; a sound gets spare time at its end.
 */
#include "sample/pack/Tunes.h"

#include <fmt/format.h>
#include <sndfile.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <map>
#include <numbers>
#include <sstream>

#include "engine/resource/Files.h"
#include "sample/pack/Packer.h"

namespace fs = std::filesystem;

// Tones over the ground tone, each dying away by itself.
struct Instrument {
    struct Partial {
        float ratio, level, fade;  // times the pitch; loudness; seconds until little is left
    };
    // Used ones come first: a ratio of 0 ends the loop in Sound. Unless the instrument holds, the
    // first one's fade decides how long a note rings.
    std::array<Partial, 6> partials;
    // In seconds. attack is a divisor, so it can't be 0; release counts only with holds.
    float attack = 0.004f, release = 0.05f;
    bool holds = false;  // for as long as the note is written; otherwise until it has died away
    float vibrato = 0;   // part of the pitch
    float noise = 0;     // loudness of breath, brush or breeze
    float drop = 0;      // part of the pitch by which a drum sinks
};

namespace {

constexpr int kRate = 32000;  // samples to a second
constexpr double kTau = 2 * std::numbers::pi;

// Notes keep pointers into this map. In strings the ratios 1 and 1.004 beat against each other, at
// 220 Hz a little less than once a second.
const std::map<std::string_view, Instrument> kInstruments = {
    {"box", {.partials = {{{1, 1, 1.8f}, {2, .3f, .9f}, {4.2f, .12f, .3f}, {6.8f, .05f, .12f}}}}},
    {"harp", {.partials = {{{1, 1, 1.5f}, {2, .45f, 1}, {3, .2f, .6f}, {4, .1f, .4f}}}}},
    {"marimba", {.partials = {{{1, 1, .5f}, {3.9f, .22f, .14f}, {9.2f, .05f, .05f}}}}},
    {"bell", {.partials = {{{1, 1, 2.4f}, {2.01f, .5f, 1.6f}, {2.8f, .3f, .9f}, {5.4f, .16f, .4f}}}}},
    {"flute",
     {.partials = {{{1, 1, 60}, {2, .22f, 60}, {3, .07f, 60}}},
      .attack = .07f,
      .release = .14f,
      .holds = true,
      .vibrato = .0035f,
      .noise = .012f}},
    {"strings",
     {.partials =
          {{{1, .7f, 60}, {1.004f, .7f, 60}, {2, .36f, 60}, {3.01f, .2f, 60}, {4, .1f, 60}, {5, .05f, 60}}},
      .attack = .5f,
      .release = .6f,
      .holds = true,
      .vibrato = .002f}},
    {"bass", {.partials = {{{1, 1, 1.4f}, {2, .4f, .7f}, {3, .12f, .3f}}}, .attack = .01f}},
    {"drum", {.partials = {{{1, 1, .26f}, {1.6f, .3f, .1f}}}, .noise = .05f, .drop = .5f}},
    {"brush", {.partials = {}, .noise = .5f}},
    {"breeze", {.partials = {}, .attack = .25f, .release = .35f, .holds = true, .noise = .4f}},
};

// "c4", "f#5", "bb3": a3 has 220 Hz. Nothing for what is no pitch.
float ReadPitch(std::string_view text) {
    static constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // of a to g, over c
    if (text.size() < 2 || text[0] < 'a' || text[0] > 'g') return 0;
    int step = kSteps[text[0] - 'a'];
    if (text[1] == '#') ++step;
    if (text[1] == 'b') --step;
    const std::string_view octave = text.substr(text[1] == '#' || text[1] == 'b' ? 2 : 1);
    if (octave.size() != 1 || octave[0] < '0' || octave[0] > '8') return 0;
    // For c4, step 0 lies 9 below a and the octave is one higher: 220 * 2^(-9/12 + 1) = 261.6 Hz.
    return float(220 * std::pow(2, (step - 9) / 12.0 + (octave[0] - '3')));
}

// Of turns, not of degrees; with a table, since a tune needs some hundred million.
float Sine(double turns) {
    static const auto kTable = [] {
        std::array<float, 8192> table;
        for (size_t i = 0; i < table.size(); ++i) table[i] = float(std::sin(kTau * i / table.size()));
        return table;
    }();
    // Only the fraction of a turn counts: 2.25 turns give 18432, and 18432 % 8192 is 2048, a
    // quarter turn, where the sine is 1.
    return kTable[size_t(int64_t(turns * kTable.size())) % kTable.size()];
}

// EncodeOgg hands these to the encoder as plain pairs of floats, so nothing may be added or
// reordered.
struct Stereo {
    float left = 0, right = 0;
};

// Adds a note; what reaches beyond the end goes on at the beginning.
void Sound(const Tune::Note& note, std::vector<Stereo>& samples, uint32_t& chance) {
    const Instrument& instrument = *note.instrument;
    double fades = instrument.partials[0].fade;
    if (instrument.partials[0].ratio == 0) fades = 0.09;  // only noise
    // A note that dies by itself ignores its written length. After 1.6 fades about 0.0006 of it is
    // left, so a harp stops unheard at 2.4 seconds.
    const double length = instrument.holds ? note.length + instrument.release : fades * 1.6;
    const size_t count = size_t(length * kRate), start = size_t(note.start * kRate);
    // The squares of both shares add up to 1, so a note keeps its power wherever it stands: in the
    // middle each side gets 0.707, at side 1 the right gets it all. side has to lie between -1 and
    // 1.
    const float left = note.loudness * std::sqrt(0.5f - note.side / 2),
                right = note.loudness * std::sqrt(0.5f + note.side / 2);
    std::array<double, 6> phases{}, levels{}, fadings{};
    for (size_t k = 0; k < phases.size(); ++k) {
        levels[k] = instrument.partials[k].level;
        // The factor for one sample: after fade seconds e^-4.6, a hundredth, is left. The lower
        // limit avoids a division by 0 for unused partials.
        fadings[k] = std::exp(-4.6 / (std::max(instrument.partials[k].fade, 0.01f) * kRate));
    }
    float breath = 0;
    for (size_t i = 0; i < count; ++i) {
        const double time = double(i) / kRate;
        double pitch = note.from + (note.to - note.from) * std::min(1.0, time / note.length);
        // Vibrato swells during the first half second. A drop of .5 starts at one and a half times
        // the pitch, and after 0.1 seconds only 6% of the excess is left.
        pitch *= 1 + instrument.vibrato * Sine(5.2 * time) * std::min(1.0, time * 2) +
                 (instrument.drop ? instrument.drop * std::exp(-time * 28) : 0);
        double value = 0;
        for (size_t k = 0; k < phases.size(); ++k) {
            const auto& partial = instrument.partials[k];
            if (partial.ratio == 0) break;
            // Adding up turns keeps the wave unbroken while the pitch slides.
            phases[k] += pitch * partial.ratio / kRate;
            // Near half of kRate a tone would fold back to a wrong pitch, so from 14400 Hz on it
            // is left out.
            if (pitch * partial.ratio < kRate * 0.45) value += levels[k] * Sine(phases[k]);
            levels[k] *= fadings[k];
        }
        if (instrument.noise) {
            // Wraps round at 32 bits. Play starts it at 1, so a tune gets the same noise each
            // time.
            chance = chance * 1664525 + 1013904223;
            const float white = float(int32_t(chance)) / 2147483648.0f;
            breath += (white - breath) * float(std::min(0.9, pitch / 6000));  // a higher note hisses higher
            value += breath * instrument.noise * (instrument.holds ? 1 : std::exp(-4.6 * time / fades));
        }
        double loudness = std::min(1.0, time / instrument.attack);
        if (instrument.holds && time > note.length) loudness *= 1 - (time - note.length) / instrument.release;
        Stereo& sample = samples[(start + i) % samples.size()];
        sample.left += float(value * loudness) * left, sample.right += float(value * loudness) * right;
    }
}

// A small hall. The first of the two rounds only fills it.
void AddRoom(std::vector<Stereo>& samples, bool loops) {
    static constexpr int kDelays[] = {1187, 1399, 1627, 1861};
    // Each delay hears the dry tune, not the echoes of the delays before it.
    const std::vector<Stereo> dry = samples;
    const float share = loops ? 0.11f : 0.04f;
    for (const int delay : kDelays) {
        std::vector<Stereo> echo(delay);
        float softLeft = 0, softRight = 0;
        // For music the first round leaves echoes of the end in the ring, so the beginning already
        // carries them. A sound begins in silence and needs one round.
        for (int round = loops ? 0 : 1; round < 2; ++round) {
            for (size_t i = 0; i < dry.size(); ++i) {
                Stereo& heard = echo[i % delay];
                // Takes off some treble at each pass, so echoes grow duller as they fade.
                softLeft += (heard.left - softLeft) * 0.45f, softRight += (heard.right - softRight) * 0.45f;
                if (round == 1) samples[i].left += softLeft * share, samples[i].right += softRight * share;
                // Has to come after the old value is read above. The sides swap at each pass, and
                // 0.78 makes the echo die away: ten passes leave about 8%.
                heard = {dry[i].left + softRight * 0.78f, dry[i].right + softLeft * 0.78f};
            }
        }
    }
}

std::vector<uint8_t> EncodeOgg(const std::vector<Stereo>& samples) {
    struct Output {
        std::vector<uint8_t> bytes;
        size_t at = 0;
    } output;
    SF_VIRTUAL_IO io{
        [](void* out) { return sf_count_t(static_cast<Output*>(out)->bytes.size()); },
        [](sf_count_t offset, int whence, void* out) {
            Output& to = *static_cast<Output*>(out);
            const size_t from = whence == SEEK_CUR ? to.at : whence == SEEK_END ? to.bytes.size() : 0;
            return sf_count_t(to.at = from + size_t(offset));
        },
        [](void*, sf_count_t, void*) { return sf_count_t(0); },
        [](const void* data, sf_count_t count, void* out) {
            Output& to = *static_cast<Output*>(out);
            // The encoder may go back and write over earlier bytes, so the vector grows only where
            // a write passes its end.
            to.bytes.resize(std::max(to.bytes.size(), to.at + size_t(count)));
            std::memcpy(to.bytes.data() + to.at, data, size_t(count));
            to.at += size_t(count);
            return count;
        },
        [](void* out) { return sf_count_t(static_cast<Output*>(out)->at); }};
    SF_INFO format{};
    format.samplerate = kRate, format.channels = 2, format.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    SNDFILE* file = sf_open_virtual(&io, SFM_WRITE, &format, &output);
    if (!file) throw std::runtime_error(sf_strerror(nullptr));
    double quality = 0.4;
    // Has to come before the first samples are written.
    sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    // The encoder can't take a whole tune at once.
    constexpr size_t kPiece = 4096;
    for (size_t at = 0; at < samples.size(); at += kPiece)
        sf_writef_float(file, &samples[at].left, sf_count_t(std::min(kPiece, samples.size() - at)));
    // Asked before closing, since the handle is gone afterwards, and thrown after it, so that the
    // file gets closed. Closing also writes what the encoder still holds.
    const int error = sf_error(file);
    sf_close(file);
    if (error) throw std::runtime_error(sf_error_number(error));
    return output.bytes;
}

}  // namespace

std::vector<uint8_t> Tune::Play() const {
    std::vector<Stereo> samples(size_t((length + (loops ? 0 : 2.5)) * kRate));
    uint32_t chance = 1;
    for (const Note& note : notes) Sound(note, samples, chance);
    AddRoom(samples, loops);
    float peak = 0;
    for (const Stereo& sample : samples)
        peak = std::max({peak, std::abs(sample.left), std::abs(sample.right)});
    // The loudest sample comes to volume: peak 2.5 and volume .8 give a factor of 0.32. So loud=
    // only weighs notes within a tune. The lower limit keeps silence from a division by 0.
    const float loudness = volume / std::max(peak, 0.01f);
    for (Stereo& sample : samples) sample.left *= loudness, sample.right *= loudness;
    while (!loops && samples.size() > 1000 &&
           std::abs(samples.back().left) + std::abs(samples.back().right) < 0.002f)
        samples.pop_back();
    return EncodeOgg(samples);
}

std::vector<Tune> ReadTunes(const fs::path& file) {
    std::vector<Tune> tunes;
    std::map<std::string, double> ends;  // of what each part has played so far, in beats
    // Holds on into the next tune until another tempo is given.
    double beat = 0.5;                   // seconds
    std::istringstream lines(Files::ReadText(file.string()).value_or(""));
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        const std::string place = fmt::format("{}:{}", file.string(), ++number);
        std::istringstream words(line.substr(0, line.find("//")));
        std::string word;
        if (!(words >> word)) continue;
        if (word == "sound" || word == "music") {
            tunes.emplace_back().loops = word == "music";
            tunes.back().text = line + '\n';
            while (words >> word) tunes.back().names.push_back(word);
            if (tunes.back().names.empty()) throw Mistake(place, "needs a name");
            ends.clear();
            continue;
        }
        if (tunes.empty()) throw Mistake(place, "a file begins with \"sound NAME\" or \"music NAME\"");
        Tune& tune = tunes.back();
        tune.text += line + '\n';
        if (word == "tempo" || word == "volume") {
            float value = 0;
            if (!(words >> value) || value <= 0)
                throw Mistake(place, word + " needs a number: beats a minute, or from 0 to 1");
            if (word == "tempo")
                beat = 60 / value;
            else
                tune.volume = std::min(value, 1.0f);
            continue;
        }
        const std::string part = word.substr(0, word.find('.'));  // "flute.2" plays beside "flute"
        const auto instrument = kInstruments.find(part);
        if (instrument == kInstruments.end())
            throw Mistake(place, fmt::format("there is no instrument \"{}\"", part));
        float loudness = 1, side = 0;
        double length = 1;
        // Goes by the full word, so "flute.2" has its own clock, which runs on over its lines;
        // loudness, side and length start afresh in each line.
        double& at = ends[word];
        while (words >> word) {
            if (word == "|") continue;
            if (std::sscanf(word.c_str(), "loud=%f", &loudness) == 1 ||
                std::sscanf(word.c_str(), "side=%f", &side) == 1)
                continue;
            // A length holds for the following notes too. With beat 0.5, "c4:2 e4+g4" starts c4 at
            // 0 for 1 second, then e4 and g4 together at 1 second, also for 1 second.
            if (const auto colon = word.find(':'); colon != word.npos) {
                if (std::sscanf(word.c_str() + colon, ":%lf", &length) != 1 || length <= 0)
                    throw Mistake(place,
                                  fmt::format("\"{}\" needs a number of beats behind the colon", word));
                word.resize(colon);
            }
            std::istringstream chord(word);
            // A rest makes no note, yet its time passes below.
            for (std::string tone; word != "-" && std::getline(chord, tone, '+');) {
                const auto slide = tone.find('>');
                const float from = ReadPitch(tone.substr(0, slide));
                const float to = slide == tone.npos ? from : ReadPitch(tone.substr(slide + 1));
                if (!from || !to) throw Mistake(place, fmt::format("\"{}\" is no note", tone));
                tune.notes.push_back(
                    {&instrument->second, at * beat, length * beat, from, to, loudness, side});
            }
            at += length;
            // The part that ends last decides, and rests count, so a rest at the end lengthens a
            // loop.
            tune.length = std::max(tune.length, at * beat);
        }
    }
    return tunes;
}
