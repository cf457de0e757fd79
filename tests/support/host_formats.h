// The writing half of the host's readers.
#pragma once

#include <map>

#include "host/graphics/image.h"

using Bytes = Common::Array<byte>;
using Frames = Common::Array<Graphics::ManagedSurface>;

void writeFile(const Common::FSNode &file, const Bytes &content);  // makes the folders above it

Bytes textBytes(const Common::String &text);
Bytes zipFile(const std::map<Common::String, Bytes> &members);
Bytes bitmapFile(const Graphics::Surface &picture, const Graphics::Palette &palette);

// AVI at 25 frames a second, key frames only. Each frame shows its number.
Bytes film(uint32 frames);
Bytes film(const Frames &rgb565, int keyFrameEvery = 1, uint32 framesPerPicture = 1);

// `data` lies at `virtualAddress`, which is at least 0x401000. Cursors are black, white or clear, by group number.
Bytes windowsProgram(uint32 virtualAddress, const Bytes &data,
                     const std::map<uint16, Graphics::CursorImage> &cursors = {});
