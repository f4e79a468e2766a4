/*
 * Reads and writes the frame around the fields of a DWG object. The reader checks the size,
 * separates the bytes into data, texts and handles, and takes type, own handle and extended data,
 * so that the fields of the entity come next. The same reader can open a section of the file
 * instead. The writer goes the other way: begin, then the fields, and finished last, which fills
 * in the sizes and adds the check sum.
 */
#include "files/dwg/fields.h"

#include "files/dwg/check_sums.h"

namespace engine::files::dwg {

// Throws Damaged if the object does not fit into the data. A wrong check sum is only noted in
// soundSum, and reading goes on.
FieldReader::FieldReader(Version version, int codePage, QByteArrayView objects, std::uint64_t offset)
    : data(objects), release(version), page(codePage) {
    if (offset >= std::uint64_t(objects.size())) throw Damaged("place outside of the data");
    data.seek(offset * 8);
    const std::size_t bytes = data.ms();
    const std::uint64_t linkSize = since(Version::R2010) ? data.umc() : 0;
    start = data.position();
    // The size counts from behind the numbers in front, and two bytes of check sum follow. With
    // offset 100, two bytes of size and 50 bytes of content, end is 152 and wholeSize 54.
    const std::size_t end = start / 8 + bytes;
    if (end + 2 > std::size_t(objects.size())) throw Damaged("object longer than the data");
    wholeSize = end + 2 - offset;
    data.endAt(end * 8);
    links = data;
    texts = data;

    // Where the handles begin, in bits from start. Since 2010 it follows from the length of the
    // handles: 50 bytes with 40 bits of handles give 360. From 2000 to 2007 it is read behind the
    // type.
    std::uint64_t bitSize = bytes * 8 - linkSize;
    if (since(Version::R2010)) {
        type = data.ot();
    } else {
        type = static_cast<std::uint16_t>(data.bs());
        if (since(Version::R2000)) bitSize = data.rl();
    }
    if (since(Version::R2000)) splitAt(bitSize);
    // The own handle must be known first, as it is the base for the handles of the extended data.
    // A size of zero ends that list.
    own = data.handle(0);
    for (int size = data.bs(); size != 0; size = data.bs()) {
        ExtendedData &one = extended.emplace_back();
        one.application = data.handle(own);
        one.bytes = data.bytes(static_cast<std::uint16_t>(size));
    }
    BitReader sum(objects, end * 8);
    // The sum covers the size in front as well, hence from offset and not from start.
    soundSum = sum.rs() == crc16(objects.sliced(static_cast<qsizetype>(offset), static_cast<qsizetype>(end - offset)));
}

// False means that the section is cut short or its sum does not match; the readers are set up all
// the same. The first 16 bytes are a marker and not part of the sum.
bool FieldReader::openSection(QByteArrayView section, int maintenance) {
    data = BitReader(section);
    data.seek(16 * 8);
    const std::uint64_t size = data.rl();
    if (release == Version::R2018 || (since(Version::R2010) && maintenance > 3)) data.rl();
    const std::size_t begin = data.position();
    const std::size_t end = begin + size * 8;
    // There must be room for the content and for the two bytes of the sum behind it.
    const bool whole = size <= data.left() / 8 && data.left() / 8 - size >= 2;
    if (whole) {
        BitReader sum(section, end);
        soundSum = sum.rs() == crc16(section.sliced(16, static_cast<qsizetype>(end / 8) - 16));
        data.endAt(end);
    }
    links = texts = data;
    oneStream = release < Version::R2007;
    start = begin;
    // start lies before this number, so the size in bits includes the number itself.
    if (!oneStream) splitAt(data.rl());
    return whole && soundSum;
}

// Gives the handles what lies from bit on and ends the data there; since 2007 the texts are cut
// off the end of the data too. It must run before texts or handles are read.
void FieldReader::splitAt(std::uint64_t bit) {
    const std::size_t at = start + bit;
    if (bit > links.left() + links.position() - start || at < data.position())
        throw Damaged("impossible size of the data");
    links.seek(at);
    data.endAt(at);
    texts.endAt(at);
    texts.seek(at);
    if (!since(Version::R2007)) return;
    // A flag bit ends the data; texts stand before it, with their length behind them.
    BitReader tail = data;
    // With the handles at bit 1000 the flag is bit 999 and the length starts at 983. A length of
    // 200 puts the texts at 783 to 983, and the data ends at 783.
    std::size_t textEnd = at - 1;
    tail.seek(textEnd);
    if (tail.b()) {
        textEnd -= 16;
        tail.seek(textEnd);
        std::size_t length = tail.rs();
        if (length & 0x8000) {
            textEnd -= 16;
            tail.seek(textEnd);
            // Long texts have a second word in front of the first, with the higher bits: 0x8005
            // and 1 make 5 + 32768 = 32773.
            length = (length & 0x7FFF) | std::size_t(tail.rs()) << 15;
        }
        if (length > textEnd - data.position()) throw Damaged("impossible size of texts");
        texts.endAt(textEnd);
        texts.seek(textEnd - length);
        data.endAt(textEnd - length);
    } else {
        data.endAt(textEnd);
        texts.endAt(textEnd);
    }
}

// Before 2007 texts stand among the data in the code page of the file; later they come as UTF-16
// from texts. A closing zero is dropped either way.
QString FieldReader::text() {
    if (!since(Version::R2007)) {
        const QByteArray content = data.bytes(static_cast<std::uint16_t>(data.bs()));
        return fromCodePage(content.endsWith('\0') ? QByteArrayView(content).chopped(1) : QByteArrayView(content),
                            page);
    }
    if (texts.left() == 0) return {};
    const auto length = static_cast<std::uint16_t>(texts.bs());
    // Checked before the string is made, so that a damaged length does not claim memory.
    if (length > texts.left() / 16) throw Damaged("impossible size of a text");
    QString content(length, Qt::Uninitialized);
    for (QChar &sign : content)
        sign = QChar(texts.rs());
    if (content.endsWith(QChar(0))) content.chop(1);
    return withoutEscapes(std::move(content));
}

void FieldReader::colour(Colour &c) {
    c.rgb.reset();
    c.index = data.bs();
    if (!since(Version::R2004)) return;
    const auto value = static_cast<std::uint32_t>(data.bl());
    const std::uint8_t names = data.rc();
    // The names are not kept, but reading them moves on to the next text.
    if (names & 1) text();
    if (names & 2) text();
    const unsigned kind = value >> 24;
    // Since 2004 the high byte of the value overrules the index read first: 0xC3000005 is index 5,
    // 0xC2FF8000 the full colour FF8000, and an unknown kind is by layer.
    c.index = 256;
    if (kind == 0xC1) c.index = 0;
    if (kind == 0xC2) c.rgb = value & 0xFFFFFF;
    if (kind == 0xC3) c.index = static_cast<int>(value & 0xFF);
}

void FieldWriter::begin(unsigned type, Handle own) {
    data.clear();
    links.clear();
    data.bs(static_cast<int>(type));
    sizeAt = data.position();
    // A place for the size in bits, which is known only in finished.
    data.rl(0);
    data.handle(own, Own);
}

void FieldWriter::extended(const std::vector<ExtendedData> &parts) {
    for (const ExtendedData &part : parts) {
        data.bs(static_cast<int>(part.bytes.size()));
        data.handle(part.application, HardPointer);
        data.append(part.bytes);
    }
    data.bs(0);
}

// The size is noted before the handles are appended, because it tells where they begin. The sum
// covers the length in front and the content, and goes out with its low byte first. The result is
// a buffer that the next call overwrites.
const QByteArray &FieldWriter::finished() {
    data.overwriteLong(sizeAt, static_cast<std::uint32_t>(data.position()));
    data.append(links);
    const std::vector<unsigned char> &content = data.bytes();
    BitWriter size;
    size.ms(static_cast<std::uint32_t>(content.size()));
    whole.resize(0);
    whole.append(reinterpret_cast<const char *>(size.bytes().data()), static_cast<qsizetype>(size.bytes().size()));
    whole.append(reinterpret_cast<const char *>(content.data()), static_cast<qsizetype>(content.size()));
    const std::uint16_t sum = crc16(whole);
    whole.append(static_cast<char>(sum)).append(static_cast<char>(sum >> 8));
    return whole;
}

void FieldWriter::text(const QString &text) {
    // Cut so that the length fits into 16 bits.
    const QByteArray content = toCodePage(text, 1252).left(0xFFFF);
    data.bs(static_cast<int>(content.size()));
    data.append(content);
}

} // namespace engine::files::dwg
