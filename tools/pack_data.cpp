// pack-data OUTPUT TEXTS FONT: makes kestravel.dat, with one catalogue for each language folder of TEXTS and the font.
#include <zip.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>

#include "tools/text_catalogue.h"

namespace {

namespace fs = std::filesystem;
using Members = std::map<std::string, std::vector<uint8_t>>;

std::string readFile(const fs::path &path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error(path.string() + ": cannot be read");
  return {std::istreambuf_iterator<char>(file), {}};
}

std::vector<uint8_t> catalogueOf(const fs::path &language) {
  TextCatalogue catalogue;
  for (const fs::path &file : std::set<fs::path>(fs::directory_iterator(language), {})) {
    if (file.extension() == ".txt") catalogue.addFile(file.string(), readFile(file));
  }
  return catalogue.bytes();
}

Members collectMembers(const fs::path &texts, const fs::path &font) {
  Members members;
  for (const fs::directory_entry &language : fs::directory_iterator(texts)) {
    if (!language.is_directory()) continue;
    members["velmora." + language.path().filename().string() + ".texts"] = catalogueOf(language);
  }
  const std::string letters = readFile(font);
  members["velmora.ttf"].assign(letters.begin(), letters.end());
  return members;
}

bool addMember(zip_t *zip, const std::string &name, const std::vector<uint8_t> &bytes) {
  zip_source_t *source = zip_source_buffer(zip, bytes.data(), bytes.size(), 0);
  if (source && zip_file_add(zip, name.c_str(), source, ZIP_FL_ENC_UTF_8) >= 0) return true;
  zip_source_free(source);
  return false;
}

void writeZip(const fs::path &output, const Members &members) {
  zip_t *zip = zip_open(output.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  if (!zip) throw std::runtime_error(output.string() + ": cannot be created");
  bool complete = true;
  for (const auto &[name, bytes] : members) complete = complete && addMember(zip, name, bytes);
  if (complete && zip_close(zip) == 0) return;
  const std::string reason = zip_strerror(zip);
  zip_discard(zip);
  throw std::runtime_error(output.string() + ": " + reason);
}

}  // namespace

int main(int argc, char **argv) {
  if (argc != 4) {
    std::fputs("usage: pack-data OUTPUT TEXTS FONT\n", stderr);
    return 1;
  }
  try {
    writeZip(argv[1], collectMembers(argv[2], argv[3]));
    return 0;
  } catch (const std::exception &failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return 1;
  }
}
