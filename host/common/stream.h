// The checked readers that all bytes from outside go through, and their writing counterpart.
#pragma once

#include <cstdio>
#include <type_traits>

#include "host/common/types.h"

namespace Common {

// Whether `length` bytes from `offset` lie within `size`. It never adds, so nothing wraps.
constexpr bool fitsWithin(uint64 offset, uint64 length, uint64 size) {
  return offset <= size && length <= size - offset;
}

// A window on a file or on bytes; a part of it is again a stream.
class SeekableReadStream {
public:
  explicit SeekableReadStream(Array<byte> bytes = {});
  virtual ~SeekableReadStream() = default;
  static std::unique_ptr<SeekableReadStream> openOnDisk(const FSNode &file);  // none: no readable, regular file

  std::unique_ptr<SeekableReadStream> part(int64 begin, int64 end) const;  // shares the data, cut to what exists

  int64 size() const { return _size; }
  int64 pos() const { return _pos; }
  bool seek(int64 offset, int whence = SEEK_SET);  // false outside the data; success clears eos()
  uint32 read(void *target, uint32 size);
  Array<byte> readAll();  // from the position to the end

  // 0 when the data end.
  byte readByte();
  uint16 readUint16LE();
  uint32 readUint32LE();
  uint32 readUint32BE();

  bool eos() const { return _eos; }  // only after a read that wanted more than was left
  bool err() const { return _err; }

private:
  struct Source;

  std::shared_ptr<const Source> _source;
  int64 _begin = 0, _size = 0, _pos = 0;
  bool _eos = false, _err = false;
};

// A stream found by name on the search path.
class File : public SeekableReadStream {
public:
  static bool exists(const Path &name);
  bool open(const Path &name);
  void close();
  bool isOpen() const { return _open; }

private:
  bool _open = false;
};

// Grows in memory; err() beyond the limit.
class WriteStream {
public:
  explicit WriteStream(size_t limit = SIZE_MAX) : _limit(limit) {}

  void write(const void *data, size_t size);
  void write(std::span<const byte> data) { write(data.data(), data.size()); }
  void writeByte(byte value);
  void writeUint16LE(uint16 value);
  void writeUint32LE(uint32 value);
  void writeUint32BE(uint32 value);

  bool err() const { return _err; }
  const Array<byte> &bytes() const { return _bytes; }

private:
  Array<byte> _bytes;
  size_t _limit;
  bool _err = false;
};

// The reader for data in memory: little-endian; 0 or empty past the end.
class ByteReader {
public:
  explicit ByteReader(std::span<const byte> data, size_t offset = 0) : _data(data) { seek(offset); }

  uint8 u8() { return take(1) ? _data[_pos - 1] : 0; }
  uint16 u16() { return take(2) ? uint16(_data[_pos - 2] | _data[_pos - 1] << 8) : 0; }
  int16 s16() { return int16(u16()); }
  uint32 u32() {
    if (!take(4)) return 0;
    return _data[_pos - 4] | _data[_pos - 3] << 8 | _data[_pos - 2] << 16 | uint32(_data[_pos - 1]) << 24;
  }
  std::span<const byte> bytes(size_t count) {
    return take(count) ? _data.subspan(_pos - count, count) : std::span<const byte>();
  }

  void seek(size_t offset) {
    _pos = std::min(offset, _data.size());
    if (_pos != offset) _ok = false;
  }
  size_t pos() const { return _pos; }
  size_t left() const { return _data.size() - _pos; }
  bool ok() const { return _ok; }  // false for good after the first miss

private:
  bool take(size_t count) {
    if (count > left()) [[unlikely]] {
      _pos = _data.size();
      return _ok = false;
    }
    _pos += count;
    return true;
  }

  std::span<const byte> _data;
  size_t _pos = 0;
  bool _ok = true;
};

// Reads or writes a record through one list of its fields.
class Serializer {
public:
  explicit Serializer(SeekableReadStream &in) : _in(&in) {}
  explicit Serializer(WriteStream &out) : _out(&out) {}

  bool err() const;  // also when the data ended early

  // Integers and enumerations, little-endian; a bool is one byte, read as "not 0".
  template <class T>
  requires std::is_integral_v<T> || std::is_enum_v<T>
  void sync(T &value) { value = static_cast<T>(syncInteger(static_cast<uint64>(value), sizeof(T))); }
  void syncBytes(std::span<byte> bytes);
  bool syncMagic(uint32 word);      // big-endian
  bool syncVersion(uint32 newest);  // false when the stream's is newer
  uint32 getVersion() const { return _version; }

private:
  uint64 syncInteger(uint64 value, size_t size);

  SeekableReadStream *_in = nullptr;
  WriteStream *_out = nullptr;
  uint32 _version = 0;
};

// Of the whole content, as 32 small hexadecimal digits. The position stays.
String computeStreamMD5AsString(SeekableReadStream &stream);

String whyUnreadable(const FSNode &file);  // of a file that could not be read or made no sense

// Leaves the old file or the new one, whenever the program or the machine stops. A link stays and leads to the new one.
Error replaceFile(const FSNode &file, std::span<const byte> content);

}  // namespace Common
