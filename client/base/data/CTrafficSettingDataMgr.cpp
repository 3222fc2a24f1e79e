/*
 * Reads the table section by section, with m_section, m_entry and m_seated carrying the place from
 * one ReadLine to the next. The number under MaxTrafficTool has to come before the rest, since
 * Vehicle gives nothing while m_count is 0. Afterwards a kind becomes an index by taking off the
 * built-in ones; the getters that also know those go through Known.
 */
#include "client/base/data/CTrafficSettingDataMgr.h"

#include "client/base/types/gTrafficToolConst.h"

namespace {

// Kinds up to this one are answered from Vehicles. The table's first vehicle is the next kind, 23
// when this is 22.
constexpr int kBuiltIn = gTrafficToolConst::Vehicles.size() - 1;  // the last one

// What the program itself knows of a kind, or else what the table tells.
template <class BuiltIn, class Told>
Told Known(E_TrafficKind kind, BuiltIn gTrafficToolConst::Vehicle::* known, Told told) {
    // The caller has already looked up told; for a built-in kind that is the empty record's value,
    // and it is dropped here.
    const size_t index = static_cast<uint8_t>(kind);
    return index <= kBuiltIn ? gTrafficToolConst::Vehicles[index].*known : told;
}

}  // namespace

// A keyword begins a section; the lines behind it tell one thing of one vehicle after the other.
struct CTrafficSettingDataMgr::Section {
    std::string_view keyword;
    void (*read)(rTrafficSettingDataAry& vehicle, const Fields& fields);
};

void CTrafficSettingDataMgr::Clear() {
    m_vehicles.clear();
    m_section = nullptr;
    m_count = m_entry = m_seated = 0;
}

void CTrafficSettingDataMgr::ReadLine(std::string_view line) {
    using Data = rTrafficSettingDataAry;
    // Static, because m_section keeps pointing into it between lines. The first two have no
    // reader: ReadLine knows them by their position, so they must stay in front.
    static constexpr Section kSections[] = {
        {"MaxTrafficTool", nullptr},
        {"SitOnTraffic", nullptr},
        {"TrafficID", [](Data& to, const Fields& from) { to.wTrafficID = Needed<uint16_t>(from, 0, 1); }},
        {"TrafficWayKind",
         [](Data& to, const Fields& from) { to.byTrafficWayKind = Needed<uint8_t>(from, 0, 1); }},
        {"FixTafficCost",
         [](Data& to, const Fields& from) { to.wFixTafficCost = Needed<uint16_t>(from, 0); }},
        {"TrafficCapacity",
         [](Data& to, const Fields& from) { to.byTrafficCapacity = Needed<uint8_t>(from, 0, 1); }},
        {"TrafficSpeedAdd",
         [](Data& to, const Fields& from) { to.fTrafficSpeedAdd = Needed<float>(from, 0, 1e-9f); }},
        {"TrafficAdjust",
         [](Data& to, const Fields& from) { to.wTrafficAdjust = Needed<uint16_t>(from, 0); }},
        {"TrafficShadow",
         [](Data& to, const Fields& from) { to.byTrafficShadow = Needed<uint8_t>(from, 0); }},
        {"MaskPic", [](Data& to, const Fields& from) { to.bCoverPic = Needed<uint8_t>(from, 0) > 0; }},
        {"ShowHum", [](Data& to, const Fields& from) { to.bShowHum = Needed<uint8_t>(from, 0) > 0; }},
    };
    const Fields fields = Split(line, ' ');
    const auto* begun = std::find_if(std::begin(kSections), std::end(kSections), [&](const Section& section) {
        return Same(fields[0], section.keyword);
    });
    if (begun != std::end(kSections)) {
        m_section = begun;
        m_entry = 0;
        // SitOnTraffic stands once before the seats of each vehicle, so the keyword itself moves
        // on to the next one. The other sections have one keyword for all vehicles.
        if (begun != &kSections[1]) return;
        Data* vehicle = Vehicle(++m_seated);
        if (!vehicle) throw BadLine("there are no more vehicles");
        const std::string_view pose = fields.size() > 1 ? fields[1] : std::string_view();
        vehicle->byPoseKind = Same(pose, "Ride")    ? E_Pose::Riding
                              : Same(pose, "Bath")  ? E_Pose::Bath
                              : Same(pose, "Stand") ? E_Pose::Stand
                                                    : E_Pose::Sit;
        return;
    }
    if (!m_section) return;
    if (m_section == &kSections[0]) {
        if (m_count) throw BadLine("the number of vehicles is known");
        // A kind is one byte: with 22 built in, at most 233 vehicles fit, and the last is kind
        // 255.
        m_count = std::min(Needed<int>(fields, 0, 1), UINT8_MAX - kBuiltIn);  // as many as there are kinds
        // The section holds a single number; plain lines after it belong to nothing until the next
        // keyword.
        m_section = nullptr;
    } else if (m_section == &kSections[1]) {
        const size_t seatLine = m_entry++;  // eight for each seat
        const size_t seat = seatLine / 8 + 1;
        Data* vehicle = Vehicle(m_seated);
        // The capacity must have been read before the seats: while it is 0, no seat is taken.
        if (vehicle && seat <= vehicle->byTrafficCapacity && seat < vehicle->Seats.size())
            vehicle->Seats[seat].SetLine(seatLine % 8, fields);
    } else if (Data* vehicle = Vehicle(++m_entry)) {
        m_section->read(*vehicle, fields);
    }
}

// A table can promise more vehicles than it describes, so each is made when it is told of.
rTrafficSettingDataAry* CTrafficSettingDataMgr::Vehicle(size_t number) {
    if (number < 1 || number > m_count) return nullptr;
    // Growing can move the vehicles, so the pointer returned is good only until the next call.
    // ReadLine asks for it anew each time.
    if (m_vehicles.size() < number) m_vehicles.resize(number);
    return &m_vehicles[number - 1];
}

E_TrafficKind CTrafficSettingDataMgr::GetTrafficKind(int item) const {
    const auto found = std::find_if(m_vehicles.begin(), m_vehicles.end(),
                                    [item](const auto& vehicle) { return vehicle.wTrafficID == item; });
    // Item 0 would match a vehicle that has been made but has no ID yet.
    const bool known = item != 0 && found != m_vehicles.end();
    return static_cast<E_TrafficKind>(known ? kBuiltIn + 1 + (found - m_vehicles.begin()) : 0);
}

const rTrafficSettingDataAry& CTrafficSettingDataMgr::GetTrafficData(E_TrafficKind kind) const {
    static const rTrafficSettingDataAry kNone;
    const int index = static_cast<int>(kind) - kBuiltIn - 1;
    // A vehicle whose ID was never given counts as missing, even if other sections told of it.
    return index >= 0 && index < static_cast<int>(m_vehicles.size()) && m_vehicles[index].wTrafficID
               ? m_vehicles[index]
               : kNone;
}

E_TrafficWay CTrafficSettingDataMgr::GetTrafficWayKind(E_TrafficKind kind) const {
    return static_cast<E_TrafficWay>(GetTrafficData(kind).byTrafficWayKind);
}

E_Pose CTrafficSettingDataMgr::GetPose(E_TrafficKind kind) const {
    // The empty record has Walk as its pose, so a missing kind has to be caught here.
    return IsValidTraffickind(kind) ? GetTrafficData(kind).byPoseKind : E_Pose::None;
}

Vec2 CTrafficSettingDataMgr::GetSitPos(E_TrafficKind kind, int seat, int body, int direction) const {
    // Seats[0] is a spare, and the bounds are tested before the array is touched.
    return seat >= 1 && seat <= rSeat::kSeats ? GetTrafficData(kind).Seats[seat].At(body, direction) : Vec2{};
}

uint8_t CTrafficSettingDataMgr::GetTrafficShadow(E_TrafficKind kind) const {
    return Known(kind, &gTrafficToolConst::Vehicle::TrafficShadow, GetTrafficData(kind).byTrafficShadow);
}

uint16_t CTrafficSettingDataMgr::GetTrafficAdjust(E_TrafficKind kind) const {
    return Known(kind, &gTrafficToolConst::Vehicle::TrafficAdjust, GetTrafficData(kind).wTrafficAdjust);
}

float CTrafficSettingDataMgr::GetTrafficSpeedAdd(E_TrafficKind kind) const {
    return Known(kind, &gTrafficToolConst::Vehicle::TrafficSpeedAdd, GetTrafficData(kind).fTrafficSpeedAdd);
}

uint8_t CTrafficSettingDataMgr::GetTrafficCapacity(E_TrafficKind kind) const {
    return Known(kind, &gTrafficToolConst::Vehicle::TrafficCapacity, GetTrafficData(kind).byTrafficCapacity);
}

uint16_t CTrafficSettingDataMgr::GetFixTafficCost(E_TrafficKind kind) const {
    return Known(kind, &gTrafficToolConst::Vehicle::FixTafficCost, GetTrafficData(kind).wFixTafficCost);
}
