#include "host/engine/saved_games.h"

#include <ctime>
#include <ranges>

#include "host/graphics/image.h"

namespace {

constexpr uint16 kVersion = 1;
constexpr uint32 kMagic = 'K' | 'S' << 8 | 'A' << 16 | 'V' << 24;
constexpr size_t kEndSize = 8, kThumbnailBytes = Graphics::kThumbnailWidth * Graphics::kThumbnailHeight * 2;

bool isSlot(int slot) { return slot >= 0 && slot < SavedGames::kAllSlots; }

Common::String shortened(const Common::String &utf8) {
  size_t length = std::min(utf8.size(), SavedGames::kLongestDescription);
  while (length > 0 && (utf8[length] & 0xC0) == 0x80) --length;
  return utf8.substr(0, length);
}

Common::String dateText(std::time_t date) {
  std::tm local;
  char text[32];
  return localtime_r(&date, &local) && std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &local) ? text : "";
}

void writeHostPart(Common::WriteStream &out, const GUI::SaveInfo &info) {
  const size_t start = out.bytes().size();
  const uint64 date = uint64(std::time(nullptr));
  const Common::String description = shortened(info.description);
  Common::Array<byte> thumbnail = info.thumbnail.bytes;
  thumbnail.resize(kThumbnailBytes);

  out.writeUint16LE(kVersion);
  out.writeUint32LE(info.playTime);
  out.writeUint32LE(uint32(date));
  out.writeUint32LE(uint32(date >> 32));
  out.writeUint16LE(uint16(description.size()));
  out.write(description.data(), description.size());
  out.write(thumbnail);
  out.writeUint32LE(uint32(out.bytes().size() - start));
  out.writeUint32LE(kMagic);
}

bool readHostPart(std::span<const byte> part, GUI::SaveInfo &info) {
  Common::ByteReader reader(part);
  const uint16 version = reader.u16();
  const uint32 playTime = reader.u32();
  const uint64 dateLow = reader.u32(), dateHigh = reader.u32();
  const auto description = reader.bytes(reader.u16());
  const auto thumbnail = reader.bytes(kThumbnailBytes);
  if (!reader.ok() || reader.left() || version != kVersion) return false;

  info.playTime = playTime;
  info.date = dateText(std::time_t(dateHigh << 32 | dateLow));
  info.description = shortened({description.begin(), description.end()});
  info.thumbnail.create(Graphics::kThumbnailWidth, Graphics::kThumbnailHeight,
                        Graphics::PixelFormat::createFormatRGB565());
  std::ranges::copy(thumbnail, info.thumbnail.pixels);
  return true;
}

void splitOffHostPart(SavedGames::Game &game) {
  if (game.stream.size() < kEndSize) return;
  const size_t end = game.stream.size() - kEndSize;
  Common::ByteReader reader(game.stream, end);
  const uint32 length = reader.u32();
  if (reader.u32() != kMagic || length > end) return;
  if (readHostPart(std::span(game.stream).subspan(end - length, length), game.info)) game.stream.resize(end - length);
}

}  // namespace

Common::FSNode SavedGames::fileOf(int slot) const {
  return _folder / Common::format("%s-%03d.sav", _edition.c_str(), slot);
}

Common::Error SavedGames::write(const Game &game) const {
  Common::WriteStream out(kLargestFile);
  out.write(game.stream);
  writeHostPart(out, game.info);
  if (!isSlot(game.info.slot) || out.err())
    return {Common::Error::kWritingFailed, Common::format("This game does not fit in slot %d", game.info.slot)};
  return Common::replaceFile(fileOf(game.info.slot), out.bytes());
}

std::optional<SavedGames::Game> SavedGames::read(int slot) const {
  const auto file = isSlot(slot) ? Common::SeekableReadStream::openOnDisk(fileOf(slot)) : nullptr;
  if (!file || file->size() == 0 || file->size() > int64(kLargestFile)) return std::nullopt;
  Game game = {file->readAll(), {slot}};
  if (file->err()) return std::nullopt;
  splitOffHostPart(game);
  return game;
}

Common::Error SavedGames::remove(int slot) const {
  std::error_code problem;
  std::filesystem::remove(fileOf(slot), problem);
  if (!problem) return {};
  return {Common::Error::kWritingFailed,
          Common::format("Cannot delete %s: %s", fileOf(slot).c_str(), problem.message().c_str())};
}

Common::Array<GUI::SaveInfo> SavedGames::list() const {
  Common::Array<GUI::SaveInfo> saves;
  std::error_code ignored;
  for (int slot = 0; slot < kAllSlots; ++slot) {
    if (auto game = read(slot))
      saves.push_back(std::move(game->info));
    else if (exists(symlink_status(fileOf(slot), ignored)))
      saves.push_back({.slot = slot, .fault = Common::whyUnreadable(fileOf(slot))});
  }
  return saves;
}

int SavedGames::oldestRescueSlot() const {
  const auto savedAt = [this](int slot) {
    std::error_code free;  // which counts as the earliest time
    return std::filesystem::last_write_time(fileOf(slot), free);
  };
  return *std::ranges::min_element(std::views::iota(kRescueSlot, kAllSlots), {}, savedAt);
}
