#include "host/common/stream.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "host/system/osystem.h"

extern "C" {
#include <libavutil/md5.h>
}

namespace Common {

class Descriptor {
public:
  explicit Descriptor(int number = -1) : _number(number) {}
  Descriptor(const Descriptor &) = delete;
  ~Descriptor() {
    if (isOpen()) ::close(_number);
  }

  bool isOpen() const { return _number >= 0; }
  int number() const { return _number; }

private:
  int _number;
};

namespace {

constexpr int kMostDrafts = 100;

// False while another writer has the draft, or when that one has just renamed it. The lock ends with its holder.
bool claimDraft(const Descriptor &draft, const FSNode &name) {
  if (::flock(draft.number(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return false;
  struct stat opened, named;
  return ::fstat(draft.number(), &opened) == 0 && ::stat(name.c_str(), &named) == 0 && opened.st_ino == named.st_ino;
}

bool writeDurably(const Descriptor &file, std::span<const byte> content) {
  if (::ftruncate(file.number(), 0) != 0) return false;
  while (!content.empty()) {
    const ssize_t written = ::write(file.number(), content.data(), content.size());
    if (written <= 0) return false;
    content = content.subspan(size_t(written));
  }
  return ::fsync(file.number()) == 0;
}

// A writer takes the first draft that is free, so the one that a killed writer leaves is used up by the next.
// Answers an error number, or 0.
int writeThroughDraft(const FSNode &file, std::span<const byte> content) {
  for (int number = 1; number <= kMostDrafts; ++number) {
    const FSNode name = format("%s.new%d", file.c_str(), number);
    const Descriptor draft(::open(name.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0644));
    if (!draft.isOpen()) return errno;
    if (!claimDraft(draft, name)) continue;
    if (!writeDurably(draft, content) || std::rename(name.c_str(), file.c_str()) != 0) {
      const int problem = errno;
      ::unlink(name.c_str());
      return problem;
    }
    const Descriptor folder(::open(file.parent_path().c_str(), O_RDONLY | O_CLOEXEC));
    ::fsync(folder.number());
    return 0;
  }
  return EBUSY;
}

}  // namespace

struct SeekableReadStream::Source {
  explicit Source(Array<byte> memory) : bytes(std::move(memory)) {}
  explicit Source(int descriptor) : file(descriptor) {}

  int64 read(int64 offset, void *target, size_t size) const {
    if (file.isOpen()) return std::max<int64>(0, ::pread(file.number(), target, size, offset));
    std::memcpy(target, bytes.data() + offset, size);
    return int64(size);
  }

  Array<byte> bytes;
  Descriptor file;
};

SeekableReadStream::SeekableReadStream(Array<byte> bytes) : _size(int64(bytes.size())) {
  _source = std::make_shared<Source>(std::move(bytes));
}

std::unique_ptr<SeekableReadStream> SeekableReadStream::openOnDisk(const FSNode &file) {
  auto source = std::make_shared<Source>(::open(file.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC));
  struct stat status;
  if (::fstat(source->file.number(), &status) != 0 || !S_ISREG(status.st_mode)) return nullptr;
  auto stream = std::make_unique<SeekableReadStream>();
  stream->_source = std::move(source);
  stream->_size = status.st_size;
  return stream;
}

std::unique_ptr<SeekableReadStream> SeekableReadStream::part(int64 begin, int64 end) const {
  begin = std::clamp<int64>(begin, 0, _size);
  auto stream = std::make_unique<SeekableReadStream>();
  stream->_source = _source;
  stream->_begin = _begin + begin;
  stream->_size = std::clamp(end, begin, _size) - begin;
  return stream;
}

bool SeekableReadStream::seek(int64 offset, int whence) {
  const int64 origin = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? _pos : _size;
  if (offset < -origin || offset > _size - origin) return false;
  _pos = origin + offset;
  _eos = false;
  return true;
}

uint32 SeekableReadStream::read(void *target, uint32 size) {
  const int64 available = std::min<int64>(size, _size - _pos);
  if (available < size) _eos = true;
  if (available <= 0) return 0;
  const int64 got = _source->read(_begin + _pos, target, size_t(available));
  if (got < available) _err = true;
  _pos += got;
  return uint32(got);
}

Array<byte> SeekableReadStream::readAll() {
  Array<byte> bytes(std::min<int64>(_size - _pos, UINT32_MAX));
  bytes.resize(read(bytes.data(), uint32(bytes.size())));
  return bytes;
}

byte SeekableReadStream::readByte() {
  byte value = 0;
  read(&value, 1);
  return value;
}

uint16 SeekableReadStream::readUint16LE() {
  byte bytes[2];
  return ByteReader(std::span(bytes, read(bytes, sizeof bytes))).u16();
}

uint32 SeekableReadStream::readUint32LE() {
  byte bytes[4];
  return ByteReader(std::span(bytes, read(bytes, sizeof bytes))).u32();
}

uint32 SeekableReadStream::readUint32BE() { return __builtin_bswap32(readUint32LE()); }

bool File::exists(const Path &name) { return OSystem::current().files().hasFile(name); }

bool File::open(const Path &name) {
  const auto found = OSystem::current().files().open(name);
  SeekableReadStream::operator=(found ? *found : SeekableReadStream());
  return _open = found != nullptr;
}

void File::close() { *this = File(); }

void WriteStream::write(const void *data, size_t size) {
  if (!fitsWithin(_bytes.size(), size, _limit)) _err = true;
  if (_err) return;
  const byte *first = static_cast<const byte *>(data);
  _bytes.insert(_bytes.end(), first, first + size);
}

void WriteStream::writeByte(byte value) { write(&value, 1); }

void WriteStream::writeUint16LE(uint16 value) {
  writeByte(byte(value));
  writeByte(byte(value >> 8));
}

void WriteStream::writeUint32LE(uint32 value) {
  writeUint16LE(uint16(value));
  writeUint16LE(uint16(value >> 16));
}

void WriteStream::writeUint32BE(uint32 value) { writeUint32LE(__builtin_bswap32(value)); }

bool Serializer::err() const { return _in ? _in->err() || _in->eos() : _out->err(); }

void Serializer::syncBytes(std::span<byte> bytes) {
  if (_out) return _out->write(bytes);
  std::ranges::fill(bytes.subspan(_in->read(bytes.data(), uint32(bytes.size()))), 0);
}

uint64 Serializer::syncInteger(uint64 value, size_t size) {
  byte bytes[sizeof value];
  for (size_t i = 0; i < size; ++i) bytes[i] = byte(value >> 8 * i);
  syncBytes({bytes, size});
  value = 0;
  for (size_t i = 0; i < size; ++i) value |= uint64(bytes[i]) << 8 * i;
  return value;
}

bool Serializer::syncMagic(uint32 word) {
  if (_in) return _in->readUint32BE() == word;
  _out->writeUint32BE(word);
  return true;
}

bool Serializer::syncVersion(uint32 newest) {
  _version = newest;
  sync(_version);
  return _version <= newest;
}

String computeStreamMD5AsString(SeekableReadStream &stream) {
  const Array<byte> content = stream.part(0, stream.size())->readAll();
  byte digest[16];
  av_md5_sum(digest, content.data(), content.size());
  String text;
  for (const byte value : digest) text += format("%02x", value);
  return text;
}

String whyUnreadable(const FSNode &file) {
  return ::access(file.c_str(), R_OK) == 0 ? "damaged" : std::strerror(errno);
}

Error replaceFile(const FSNode &file, std::span<const byte> content) {
  std::error_code ignored;
  std::filesystem::create_directories(file.parent_path(), ignored);
  const FSNode target = std::filesystem::is_regular_file(file, ignored) ? std::filesystem::canonical(file) : file;
  const int problem = writeThroughDraft(target, content);
  if (problem == 0) return {};
  return {Error::kWritingFailed, format("Cannot write %s: %s", target.c_str(), std::strerror(problem))};
}

}  // namespace Common
