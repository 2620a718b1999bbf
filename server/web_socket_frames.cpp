/*
 * Turns payloads into WebSocket frames for a client and takes a client's masked frames apart.
 * Writing appends one complete, unmasked frame to a string. Reading unmasks in the caller's buffer
 * and moves its span past each frame accepted; until a frame is whole, span and bytes stay as they
 * are, so the caller can retry with more. A message in one frame is returned as a view of that
 * buffer, a fragmented one as a view of the reader's own copy, valid until the next read.
 */
#include "server/web_socket_frames.h"

#include <cstring>

namespace ludo::frames {
namespace {

constexpr uint8_t FinalBit = 0x80, MaskBit = 0x80;
// The seven bits of a length are the length itself, or say that two or eight bytes follow.
constexpr size_t LongestShort = 125, InTwoBytes = 126, InEightBytes = 127, MaskBytes = 4;

size_t CodeOf(uint64_t length) { return length <= LongestShort ? length : length <= UINT16_MAX ? InTwoBytes : InEightBytes; }
size_t LengthBytes(size_t code) { return code == InEightBytes ? 8 : code == InTwoBytes ? 2 : 0; }

void Unmask(std::span<char> payload, const char* mask) {
  size_t i = 0;
  uint32_t key = 0;
  std::memcpy(&key, mask, MaskBytes);
  // Key and data are loaded alike, so the machine's byte order doesn't matter.
  for (uint32_t word = 0; i + MaskBytes <= payload.size(); i += MaskBytes) {
    std::memcpy(&word, &payload[i], MaskBytes);
    word ^= key;
    std::memcpy(&payload[i], &word, MaskBytes);
  }
  for (; i < payload.size(); i++) payload[i] ^= mask[i % MaskBytes];
}

}  // namespace

void Write(std::string& bytes, Opcode opcode, std::string_view payload) {
  const uint64_t length = payload.size();
  const size_t code = CodeOf(length);
  bytes += static_cast<char>(FinalBit | static_cast<uint8_t>(opcode));
  bytes += static_cast<char>(code);
  // Highest byte first: 300 gives code 126, then 0x01 and 0x2C.
  for (size_t i = LengthBytes(code); i-- > 0;) bytes += static_cast<char>(length >> (8 * i));
  bytes += payload;
}

void WriteClose(std::string& bytes, CloseStatus status) {
  const auto number = static_cast<uint16_t>(status);
  Write(bytes, Opcode::Close, std::string{static_cast<char>(number >> 8), static_cast<char>(number)});
}

Reader::Frame Reader::Read(std::span<char>& bytes) {
  // Frees the last fragmented message only now, because the frame returned for it pointed here.
  if (!isInMessage && !fragments.empty()) std::string().swap(fragments);
  if (bytes.size() < 2) return {Found::TooFewBytes};
  const auto byte = [&](size_t i) { return static_cast<uint8_t>(bytes[i]); };
  const bool isFinal = byte(0) & FinalBit;
  const auto opcode = static_cast<Opcode>(byte(0) & ~FinalBit);  // keeps the reserved bits, so a frame that uses them is refused
  const size_t code = byte(1) & ~MaskBit, maskAt = 2 + LengthBytes(code), payloadAt = maskAt + MaskBytes;
  const bool isControl = opcode == Opcode::Close || opcode == Opcode::Ping || opcode == Opcode::Pong;
  // Control frames may come between fragments, but can't be fragmented themselves.
  const bool isAllowed = isControl ? isFinal && code <= LongestShort : opcode == (isInMessage ? Opcode::Continuation : Opcode::Binary);
  if (!isAllowed || !(byte(1) & MaskBit)) return {Found::Malformed};
  if (bytes.size() < payloadAt) return {Found::TooFewBytes};

  uint64_t length = code <= LongestShort ? code : 0;
  for (size_t i = 2; i < maskAt; i++) length = length << 8 | byte(i);
  // Refuses a length written longer than necessary: code 126 with bytes 0 and 5 means 5, whose
  // code is 5.
  if (code != CodeOf(length)) return {Found::Malformed};
  // Judged from the header, before the payload is awaited or stored.
  if (!isControl && length > maxMessageBytes - fragments.size()) return {Found::TooLarge};
  // Adding `payloadAt` to a huge length could overflow; subtracting can't, after the check above.
  if (bytes.size() - payloadAt < length) return {Found::TooFewBytes};
  // Only for a whole frame, since unmasking twice would mask it again.
  Unmask(bytes.subspan(payloadAt, length), &bytes[maskAt]);
  const std::string_view payload(bytes.data() + payloadAt, length);
  bytes = bytes.subspan(payloadAt + length);

  if (isControl) return {opcode == Opcode::Close ? Found::Close : opcode == Opcode::Ping ? Found::Ping : Found::Nothing, payload};
  if (isFinal && !isInMessage) return {Found::Message, payload};
  fragments += payload;
  isInMessage = !isFinal;
  return isFinal ? Frame{Found::Message, fragments} : Frame{Found::Nothing};
}

}  // namespace ludo::frames
