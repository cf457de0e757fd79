/*
 * Zip files, bitmaps and small Windows programs are put together in memory, and writeFile() stores
 * such bytes on disk. The binary formats are written front to back into a stream without going
 * back to fill in numbers. Sizes and offsets are therefore worked out ahead, and must be changed
 * together with the code that writes the parts they describe.
 */
#include "tests/support/host_formats.h"

#include <zip.h>

#include <fstream>

#include "host/common/log.h"

namespace {

using Common::WriteStream;

// `size` is a position in the whole stream, not a number of bytes to add. The stream must not be
// past it already, as the unsigned difference would become huge.
void padTo(WriteStream &out, size_t size) { out.write(Bytes(size - out.bytes().size())); }

void writeWords(WriteStream &out, std::initializer_list<uint32> words) {
  for (const uint32 word : words) out.writeUint32LE(word);
}

void writeBitmapInfo(WriteStream &out, uint32 width, uint32 height, uint32 bits) {
  // The fourth word holds two 16-bit fields, one plane and the depth. The number of colours stays
  // 0, which means as many as the depth allows.
  writeWords(out, {40, width, height, 1 | bits << 16, 0, 0, 0, 0, 0, 0});
}

Bytes cursorResource(const Graphics::CursorImage &cursor) {
  WriteStream out;
  out.writeUint16LE(cursor.hotspot.x);
  out.writeUint16LE(cursor.hotspot.y);
  // The height is doubled because two masks of one bit a pixel lie one above the other.
  writeBitmapInfo(out, cursor.w, cursor.h * 2, 1);
  writeWords(out, {0x000000, 0xFFFFFF});
  for (const uint32 marked : {0xFFFFFFFFu, 0u}) {  // the white pixels, then the clear ones
    for (int y = cursor.h - 1; y >= 0; --y) {
      // A row is padded to whole groups of four bytes: 32 pixels take 4 bytes, 33 take 8. The
      // leftmost pixel is the highest bit, and one that is neither white nor clear has 0 in both
      // masks and appears black.
      Bytes row((cursor.w + 31) / 32 * 4);
      for (int x = 0; x < cursor.w; ++x) row[x / 8] |= (cursor.argb[y * cursor.w + x] == marked) << (7 - x % 8);
      out.write(row);
    }
  }
  return out.bytes();
}

Bytes cursorGroupResource(uint16 cursorId) {
  WriteStream out;
  // Reserved, the type for cursors, and one entry. The entry's size, depth and length follow as
  // twelve zero bytes.
  for (const uint16 word : {0, 2, 1}) out.writeUint16LE(word);
  writeWords(out, {0, 0, 0});
  out.writeUint16LE(cursorId);
  return out.bytes();
}

// Directories by type, number and language; the data follow their entries.
Bytes resourceSection(uint32 address, const std::map<uint16, std::map<uint16, Bytes>> &types) {
  // The top bit of an offset marks a further directory; without it the offset leads to a leaf.
  constexpr uint32 kDirectory = 1u << 31, kHeader = 16, kEntry = 8, kLeaf = 16;
  WriteStream out;
  const auto directory = [&](const auto &entries, auto sizeBehind) {
    // Contents follow the table in the order of its entries, so each offset is the one before plus
    // the size of what lies between. Two resources of 10 and 20 bytes have a table of 32 bytes;
    // their directories begin 32 and 82 bytes after its start.
    uint32 next = uint32(out.bytes().size() + kHeader + entries.size() * kEntry);
    writeWords(out, {0, 0, 0, uint32(entries.size()) << 16});
    for (const auto &[id, content] : entries) {
      writeWords(out, {id, next | kDirectory});
      next += sizeBehind(content);
    }
  };
  const auto resourceSize = [](const Bytes &data) { return uint32(kHeader + kEntry + kLeaf + data.size()); };

  directory(types, [&](const auto &resources) {
    uint32 size = kHeader;
    for (const auto &[id, data] : resources) size += kEntry + resourceSize(data);
    return size;
  });
  for (const auto &[type, resources] : types) {
    directory(resources, resourceSize);
    for (const auto &[id, data] : resources) {
      // Directory offsets count from the start of the section, but the leaf gives its data's
      // address in the loaded program, hence `address` is added there.
      const uint32 leaf = uint32(out.bytes().size() + kHeader + kEntry);
      writeWords(out, {0, 0, 0, 1 << 16, 0, leaf, address + leaf + kLeaf, uint32(data.size()), 0, 0});
      out.write(data);
    }
  }
  return out.bytes();
}

}  // namespace

Bytes textBytes(const Common::String &text) { return {text.begin(), text.end()}; }

Bytes zipFile(const std::map<Common::String, Bytes> &members) {
  zip_source_t *memory = zip_source_buffer_create(nullptr, 0, 0, nullptr);
  // zip_close() gives up the archive's hold on the memory; this second one keeps it readable until
  // the file has been copied out.
  zip_source_keep(memory);
  zip_t *zip = zip_open_from_source(memory, ZIP_TRUNCATE, nullptr);
  for (const auto &[name, content] : members)
    zip_file_add(zip, name.c_str(), zip_source_buffer(zip, content.data(), content.size(), 0), 0);
  // The members are read only now, as zip_source_buffer() does not copy them, so they must live
  // until here.
  if (zip_close(zip) != 0) error("Cannot write a zip file");

  zip_stat_t status;
  Bytes file(zip_source_stat(memory, &status) == 0 && zip_source_open(memory) == 0 ? status.size : 0);
  zip_source_read(memory, file.data(), file.size());
  zip_source_free(memory);
  return file;
}

Bytes bitmapFile(const Graphics::Surface &picture, const Graphics::Palette &palette) {
  // The pixels start behind the two headers and 256 colours of four bytes, at 1078. The palette
  // must have exactly 256 colours for this to hold.
  constexpr uint32 kPixelsAt = 14 + 40 + 256 * 4;
  const uint32 pitch = (picture.w + 3) / 4 * 4;
  WriteStream out;
  out.write("BM", 2);
  writeWords(out, {kPixelsAt + pitch * picture.h, 0, kPixelsAt});
  writeBitmapInfo(out, picture.w, picture.h, 8);
  // Written with the low byte first, a colour lies in the file as blue, green, red and zero.
  for (size_t i = 0; i < palette.rgb.size(); i += 3)
    out.writeUint32LE(palette.rgb[i] << 16 | palette.rgb[i + 1] << 8 | palette.rgb[i + 2]);
  for (int y = picture.h - 1; y >= 0; --y) {
    out.write(picture.getBasePtr(0, y), picture.w);
    out.write(Bytes(pitch - picture.w));
  }
  return out.bytes();
}

Bytes windowsProgram(uint32 virtualAddress, const Bytes &data, const std::map<uint16, Graphics::CursorImage> &cursors) {
  constexpr uint32 kImageBase = 0x400000, kHeaderAt = 64, kOptionalAt = kHeaderAt + 24, kOptionalSize = 224,
                   kDataAt = 512;
  constexpr uint16 kCursor = 1, kCursorGroup = 12;
  std::map<uint16, std::map<uint16, Bytes>> types;
  for (const auto &[id, cursor] : cursors) {
    types[kCursor][id] = cursorResource(cursor);
    types[kCursorGroup][id] = cursorGroupResource(id);
  }
  // The format counts addresses from the image base, so virtualAddress must not be below it. With
  // 0x401000 and 32 bytes of data, the data are loaded at 0x1000 and the resources at 0x1020, and
  // they lie at 512 and 544 in the file.
  const uint32 dataAddress = virtualAddress - kImageBase, dataSize = uint32(data.size());
  const Bytes resources = resourceSection(dataAddress + dataSize, types);
  const uint32 resourceSize = uint32(resources.size());

  WriteStream out;
  out.write("MZ", 2);
  padTo(out, kHeaderAt - 4);
  // The first word fills offset 60, which tells where the PE header begins; the last is already
  // the start of the optional header, for a 32-bit program.
  writeWords(out, {kHeaderAt, 'P' | 'E' << 8, 0x14C | 2 << 16, 0, 0, 0, kOptionalSize, 0x10B});
  padTo(out, kOptionalAt + 28);
  out.writeUint32LE(kImageBase);
  padTo(out, kOptionalAt + 112);
  // This is the third pair in the table of directories, the one for resources.
  writeWords(out, {dataAddress + dataSize, resourceSize});
  padTo(out, kOptionalAt + kOptionalSize);
  writeWords(out, {0, 0, dataSize, dataAddress, dataSize, kDataAt, 0, 0, 0, 0});
  writeWords(out, {0, 0, resourceSize, dataAddress + dataSize, resourceSize, kDataAt + dataSize, 0, 0, 0, 0});
  padTo(out, kDataAt);
  out.write(data);
  out.write(resources);
  return out.bytes();
}

void writeFile(const Common::FSNode &file, const Bytes &content) {
  std::filesystem::create_directories(file.parent_path());
  std::ofstream out(file, std::ios::binary);
  out.write(reinterpret_cast<const char *>(content.data()), std::streamsize(content.size()));
  // Flushing first brings out errors of writing that the buffer would hide; a file that could not
  // be opened fails here too.
  if (!out.flush()) error("Cannot write %s", file.c_str());
}
