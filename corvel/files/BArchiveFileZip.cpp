/*
 * Reads zip entries through minizip, whose callbacks here fetch bytes from the app package or the
 * file system. openArchive opens a main handle and the shared ones; the index is then filled by a
 * walk through the directory or from a cache file, and lookups go by it alone. loadFile uses the
 * main handle without a lock, while loadFileSafe borrows a free shared one, and both end in the
 * same read, which deciphers, unpacks and checks. The index has to be complete before other
 * threads read, since lookups take no lock.
 */
#include "corvel/files/BArchiveFileZip.h"

#include "corvel/files/ZipCipher.h"
#include "engine/core/Log.h"
#include "engine/core/Trace.h"
#include "engine/files/Files.h"
#include "engine/files/PackageReader.h"

#include <xxhash.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <string_view>

namespace {

// Caches hold digests made with this seed, so after a change uploadCacheFile refuses the earlier
// ones.
constexpr uint32_t digestSeed = 0x5A1D3C77;
// One less than the name buffer in readEntryInfo, so that a name which fills it still ends in a
// zero.
constexpr size_t longestName = 4095;
constexpr std::string_view packagePrefix = "assets/";

// --- Where minizip reads from

struct Stream {
    std::unique_ptr<engine::PackageFile> asset; // null: the file
    std::FILE* file = nullptr;
};

Stream& streamOf(void* stream) { return *static_cast<Stream*>(stream); }

void* openStream(void*, const void* name, int) {
    // "assets/data/a.zip" is asked of the app package as "data/a.zip"; other paths go to the file
    // system as they are. The stream belongs to minizip from here until closeStream takes it back,
    // and null tells minizip that opening failed.
    const std::string_view path(static_cast<const char*>(name));
    auto stream = std::make_unique<Stream>();
    if (path.starts_with(packagePrefix)) stream->asset = engine::PackageFile::open(path.substr(packagePrefix.size()));
    else stream->file = std::fopen(path.data(), "rb");
    return stream->asset || stream->file ? stream.release() : nullptr;
}

uLong readStream(void*, void* opened, void* target, uLong bytes) {
    Stream& stream = streamOf(opened);
    return stream.asset ? stream.asset->read(target, bytes) : std::fread(target, 1, bytes, stream.file);
}

ZPOS64_T tellStream(void*, void* opened) {
    Stream& stream = streamOf(opened);
    // A package file tells only its length and what remains: with 30 of 100 bytes left, the place
    // is 70.
    return static_cast<ZPOS64_T>(stream.asset ? stream.asset->length() - stream.asset->remaining() : ftello(stream.file));
}

long seekStream(void*, void* opened, ZPOS64_T offset, int origin) {
    Stream& stream = streamOf(opened);
    const auto distance = static_cast<off_t>(offset);
    const bool reached = stream.asset ? stream.asset->seek(distance, origin) >= 0 : fseeko(stream.file, distance, origin) == 0;
    return reached ? 0 : -1;
}

int closeStream(void*, void* opened) {
    // Takes back what openStream released, so the package file goes with it; a plain file has to
    // be closed by hand.
    const std::unique_ptr<Stream> stream(&streamOf(opened));
    if (stream->file) std::fclose(stream->file);
    return 0;
}

uLong writeNothing(void*, void*, const void*, uLong) { return 0; }
int noError(void*, void*) { return 0; }

// --- What an entry holds

// The bytes as they are packed, deciphered on the way: minizip reads them, but most builds of it can't decipher.
class EntryBytes {
public:
    // The lowest flag bit marks an enciphered entry. Its data starts with 12 extra bytes that are
    // no content, but they have to pass through the cipher, whose state for the first real byte
    // depends on them.
    EntryBytes(void* zip, const unz_file_info64& info, const std::string& password) : zip_(zip), isProtected_(info.flag & 1), cipher_(password) {
        char salt[12];
        if (isProtected_) read(salt, sizeof salt);
    }

    // Gives 0 at the end and on an error alike, so callers judge by whether they got enough. Bytes
    // must be taken in order, because the cipher moves on with each one.
    size_t read(char* target, size_t length) {
        const int taken = unzReadCurrentFile(zip_, target, static_cast<unsigned>(length));
        if (taken <= 0) return 0;
        if (isProtected_) cipher_.decipher(target, static_cast<size_t>(taken));
        return static_cast<size_t>(taken);
    }

private:
    void* zip_;
    bool isProtected_;
    ZipCipher cipher_;
};

// Fills all of the target; false where the entry holds less or is damaged.
bool unpack(EntryBytes& packed, std::string& target) {
    z_stream stream{};
    // Negative window bits mean bare deflate data: zip entries carry no zlib header or trailer.
    if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) return false;
    stream.next_out = reinterpret_cast<Bytef*>(target.data());
    stream.avail_out = static_cast<uInt>(target.size());
    char part[1 << 14];
    int state = Z_OK;
    while (state == Z_OK) {
        stream.next_in = reinterpret_cast<Bytef*>(part);
        stream.avail_in = static_cast<uInt>(packed.read(part, sizeof part));
        // Packed bytes that run out before the stream's own end count as damage; without this the
        // loop would never end on a cut entry.
        state = stream.avail_in > 0 ? inflate(&stream, Z_SYNC_FLUSH) : Z_DATA_ERROR;
    }
    inflateEnd(&stream);
    // Both have to hold: a stream that ends after 80 bytes of a 100-byte target leaves 20 unfilled
    // and fails.
    return state == Z_STREAM_END && stream.avail_out == 0;
}

// The facts of the current entry. Sizes that didn't fit their fields stand in an extra one, which some builds of minizip pass over.
bool readEntryInfo(void* zip, unz_file_info64& info, std::string& name) {
    constexpr ZPOS64_T seeExtraField = 0xFFFFFFFF;
    constexpr unsigned largeSizesField = 1;
    char nameBytes[longestName + 1] = {};
    unsigned char extra[256] = {};
    if (unzGetCurrentFileInfo64(zip, &info, nameBytes, longestName, extra, sizeof extra, nullptr, 0) != UNZ_OK) return false;
    name = nameBytes;

    // The entry may have more extra bytes than the buffer takes, and just the copied ones may be
    // looked at.
    const size_t extraSize = std::min<size_t>(info.size_file_extra, sizeof extra);
    const auto numberAt = [&](size_t at, size_t length) {
        ZPOS64_T number = 0;
        // Lowest byte first, so 0x10 0x02 gives 0x0210. Bytes past the end count as zero, which
        // keeps damaged lengths from reading outside the buffer.
        for (size_t i = 0; i < length && at + i < extraSize; ++i) number |= ZPOS64_T{extra[at + i]} << (8 * i);
        return number;
    };
    // Each extra field is a 2-byte kind, a 2-byte length and its data: a first field with 5 bytes
    // of data puts the next one at 9. Every step moves on by at least 4, so the search ends.
    size_t field = 0;
    while (field < extraSize && numberAt(field, 2) != largeSizesField) field += 4 + numberAt(field + 2, 2);
    size_t at = field + 4;
    // The field holds 8 bytes for each size that didn't fit, the unpacked one first. If only the
    // packed size is marked, its number stands right at the start. Where minizip has already put
    // in the true sizes, nothing is replaced.
    for (ZPOS64_T* size : {&info.uncompressed_size, &info.compressed_size}) {
        if (*size != seeExtraField) continue;
        *size = numberAt(at, 8);
        at += 8;
    }
    return true;
}

uLong checksum(const std::string& bytes) { return crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), static_cast<uInt>(bytes.size())); }

// --- Index caches: numbers with the lowest byte first

void put(std::string& cache, uint32_t number) {
    // 258 becomes the bytes 2, 1, 0, 0, on any processor.
    for (int shift = 0; shift < 32; shift += 8) cache.push_back(static_cast<char>(number >> shift));
}

// Turns false for good where a cache ends too early.
class CacheReader {
public:
    explicit CacheReader(std::string_view cache) : rest_(cache) {}
    explicit operator bool() const { return sound_; }

    // The result points into the cache, which has to outlive it. After one failure even a length
    // of 0 fails, so callers may read on and check once at the end.
    std::string_view text(size_t length) {
        sound_ = sound_ && length <= rest_.size();
        if (!sound_) return {};
        const std::string_view taken = rest_.substr(0, length);
        rest_.remove_prefix(length);
        return taken;
    }
    uint32_t number() {
        uint32_t number = 0;
        const std::string_view bytes = text(4);
        // Without the step through unsigned char, a byte like 0x80 could be widened as a negative
        // number and set all the higher bits.
        for (size_t i = 0; i < bytes.size(); ++i) number |= static_cast<uint32_t>(static_cast<unsigned char>(bytes[i])) << (8 * i);
        return number;
    }

private:
    std::string_view rest_;
    bool sound_ = true;
};

// Folder entries have keys ending in "/", so "img" is looked up as "img/".
std::string asFolder(const std::string& name) { return name.empty() || name.ends_with('/') ? name : name + '/'; }

} // namespace

// --- Opening

BArchiveFileZip::~BArchiveFileZip() {
    std::unique_lock guard(lock_);
    // From here isCanOccupy says no and waiting loadFileSafe calls give up. The members go only
    // when each occupation has been freed; one that never is keeps this waiting forever.
    closing_ = true;
    changed_.notify_all();
    changed_.wait(guard, [this] { return occupations_ == 0; });
}

// Closes the handles and drops the entries, so no read may be running and no entry pointer may be
// kept across it.
void BArchiveFileZip::cleanup() {
    const std::lock_guard guard(lock_);
    shared_.clear();
    main_ = nullptr;
    entries_.clear();
    digest_ = std::nullopt;
}

BArchiveFileZip::Handle BArchiveFileZip::openHandle() const {
    zlib_filefunc64_def functions{openStream, readStream, writeNothing, tellStream, seekStream, closeStream, noError, nullptr};
    return Handle(unzOpen2_64(fullPath_.c_str(), &functions));
}

bool BArchiveFileZip::openArchive(const std::string& path, const std::string& password, bool withIndex, int extraHandles) {
    cleanup();
    // openHandle opens whatever stands in fullPath_, so this comes first.
    fullPath_ = engine::Files::get().fullPath(path);
    main_ = openHandle();
    if (!main_) {
        engine::logError("[BArchiveFileZip::openArchive] \"%s\" is not a zip file", path.c_str());
        return false;
    }
    // A minizip handle has one place and one open entry, so each simultaneous reader needs its
    // own. Handles that fail to open are left out.
    for (int i = 0; i < extraHandles; ++i)
        if (Handle handle = openHandle()) shared_.push_back({std::move(handle)});
    fileName_ = path;
    password_ = password;

    unz_global_info64 facts{};
    unzGetGlobalInfo64(main_.get(), &facts);
    engine::trace("[BArchiveFileZip::openArchive] added archive '%s' with %d %s", path.c_str(), static_cast<int>(facts.number_entry),
                facts.number_entry == 1 ? "entry" : "entries");
    // Without an index no name is found until uploadCacheFile has filled the entries.
    if (withIndex) buildIndex();
    return true;
}

void BArchiveFileZip::buildIndex() {
    void* zip = main_.get();
    for (int state = unzGoToFirstFile(zip); state == UNZ_OK; state = unzGoToNextFile(zip)) {
        ArchiveZipEntry entry;
        // An entry that can't be read ends the walk, and those before it stay in the index.
        if (!readEntryInfo(zip, entry.info, entry.name) || unzGetFilePos64(zip, &entry.position) != UNZ_OK) break;
        entry.isDirectory = entry.name.ends_with('/');
        // Most archives are in order, and then the last place is the right one.
        entries_.insert_or_assign(entries_.end(), entry.name, std::move(entry));
    }
}

// --- Reading

const BArchiveFileZip::ArchiveZipEntry* BArchiveFileZip::findFile(const std::string& name) const {
    const auto found = entries_.find(name);
    // Folders count as not found. The pointer holds until cleanup, as a map doesn't move its
    // nodes.
    return found == entries_.end() || found->second.isDirectory ? nullptr : &found->second;
}

bool BArchiveFileZip::read(void* zip, const ArchiveZipEntry& entry, std::string& bytes) const {
    // What the archive says of the entry counts: the index may come from a cache that was damaged.
    unz_file_info64 info;
    std::string name;
    int method = 0;
    const bool found = unzGoToFilePos64(zip, &entry.position) == UNZ_OK && readEntryInfo(zip, info, name) && entry.name == name;
    // The last argument asks for the raw bytes, which leaves deciphering and unpacking to
    // EntryBytes and unpack.
    if (!found || unzOpenCurrentFile2(zip, &method, nullptr, 1) != UNZ_OK) {
        engine::logError("[BArchiveFileZip::loadFile] file not found \"%s\"", entry.name.c_str());
        return false;
    }
    // Entries lie before the directory, and no byte of them unpacks to more than this: larger sizes are lies.
    constexpr ZPOS64_T mostPerByte = 1032;
    // Checked before the resize, so that a damaged size can't claim memory out of proportion: 1000
    // packed bytes allow for 1032000 at most.
    bool whole = info.compressed_size <= entry.position.pos_in_zip_directory && info.uncompressed_size <= info.compressed_size * mostPerByte;
    if (whole) {
        bytes.resize(info.uncompressed_size);
        EntryBytes packed(zip, info, password_);
        // Method 0 is stored as is; anything else is taken for deflate, and fails in unpack if it
        // isn't.
        whole = method == 0 ? packed.read(bytes.data(), bytes.size()) == bytes.size() : unpack(packed, bytes);
        // A wrong password or damage may show in nothing else.
        whole = whole && checksum(bytes) == info.crc;
    }
    unzCloseCurrentFile(zip);
    if (whole) return true;
    engine::logError("[BArchiveFileZip::loadFile] cannot decompress \"%s\"", entry.name.c_str());
    bytes.clear();
    return false;
}

// For one thread at a time, since the main handle has no lock. The last argument goes unused: a
// string's data ends in a zero anyway.
bool BArchiveFileZip::loadFile(const std::string& name, std::string& bytes, bool) {
    const ArchiveZipEntry* entry = findFile(name);
    return entry && read(main_.get(), *entry, bytes);
}

bool BArchiveFileZip::loadFileSafe(const std::string& name, std::string& bytes, bool) {
    const ArchiveZipEntry* entry = findFile(name);
    std::unique_lock guard(lock_);
    // Without shared handles the wait below could only end by closing, so this fails at once.
    if (!entry || shared_.empty()) return false;
    auto handle = shared_.end();
    // The condition also picks the handle, under the lock, so the one found is still free when the
    // wait ends.
    changed_.wait(guard, [&] {
        handle = std::find_if(shared_.begin(), shared_.end(), [](const SharedHandle& h) { return !h.busy; });
        return closing_ || handle != shared_.end();
    });
    if (closing_) return false;
    // Marked before the lock is let go, so no other thread takes it; the slow read then runs
    // unlocked. The destructor waits for occupations, not for busy handles, so the caller has to
    // hold an occupation meanwhile.
    handle->busy = true;
    guard.unlock();
    const bool loaded = read(handle->zip.get(), *entry, bytes);
    guard.lock();
    handle->busy = false;
    // Readers and the destructor wait on the same condition, so waking just one might wake the
    // wrong one.
    changed_.notify_all();
    return loaded;
}

bool BArchiveFileZip::isCanOccupy() const {
    const std::lock_guard guard(lock_);
    return !closing_;
}

void BArchiveFileZip::occupy() {
    const std::lock_guard guard(lock_);
    ++occupations_;
}

void BArchiveFileZip::freeOccupation() {
    const std::lock_guard guard(lock_);
    // A surplus call is ignored; a count below zero would keep the destructor waiting.
    if (occupations_ > 0) --occupations_;
    changed_.notify_all();
}

// --- What it holds

bool BArchiveFileZip::isFileExist(const std::string& name) const { return findFile(name); }

bool BArchiveFileZip::isDirectoryExist(const std::string& name) const {
    // A folder is known only by an entry of its own: "a/b.png" alone doesn't make "a" exist.
    const auto found = entries_.find(asFolder(name));
    return found != entries_.end() && found->second.isDirectory;
}

std::string BArchiveFileZip::fullPathForFilename(const std::string& name) const { return entries_.contains(name) ? name : std::string(); }

size_t BArchiveFileZip::getFileSize(const std::string& name) const {
    const ArchiveZipEntry* entry = findFile(name);
    // 0 stands for a missing file as well as an empty one.
    return entry ? entry->info.uncompressed_size : 0;
}

bool BArchiveFileZip::enumerateFolder(const std::string& folder, const EnumerateCallback& callback, void* userData) {
    const std::string key = asFolder(folder);
    if (!isDirectoryExist(key)) return false;
    // Keys are sorted, so everything in the folder follows its own key in one run, and upper_bound
    // leaves out the folder itself.
    for (auto entry = entries_.upper_bound(key); entry != entries_.end() && entry->first.starts_with(key); ++entry) {
        const std::string name = entry->first.substr(key.size());
        const size_t slash = name.find('/');
        // In "a/", the names "b.png" and "c/" are reported, but "c/d.png" is not, as its slash
        // isn't the last character. What the callback returns is ignored.
        if (slash == std::string::npos || slash == name.size() - 1) callback(key, name, entry->second.isDirectory, userData);
    }
    return true;
}

// --- The index beside the archive

uint32_t BArchiveFileZip::calculateCrc() const {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(fullPath_.c_str(), "rb"), std::fclose);
    if (!file) return 0;
    const std::unique_ptr<XXH32_state_t, XXH_errorcode (*)(XXH32_state_t*)> state(XXH32_createState(), XXH32_freeState);
    XXH32_reset(state.get(), digestSeed);
    std::string block(1 << 16, '\0');
    while (const size_t length = std::fread(block.data(), 1, block.size(), file.get())) XXH32_update(state.get(), block.data(), length);
    return XXH32_digest(state.get());
}

uint32_t BArchiveFileZip::digest() {
    // Reading the whole archive takes long, and most are opened without a cache.
    if (!digest_) digest_ = calculateCrc();
    return *digest_;
}

bool BArchiveFileZip::saveCacheFile(const std::string& path) {
    // Built apart from the head, because the count comes first but is known only after nameless
    // entries are skipped. uploadCacheFile reads the same order; an entry "a.png" takes 4 + 5 + 1
    // + 80 + 8 = 98 bytes.
    std::string body;
    uint32_t count = 0;
    for (const auto& [name, entry] : entries_) {
        if (name.empty()) continue;
        ++count;
        put(body, static_cast<uint32_t>(name.size()));
        body += name;
        body.push_back(entry.isDirectory ? 1 : 0);
        const auto info = convFileInfoTo32(entry.info);
        for (const uint32_t field : info.fields) put(body, field);
        for (const uint32_t part : info.date) put(body, part);
        const auto position = convFilePosTo32(entry.position);
        put(body, position.offset);
        put(body, position.number);
    }
    std::string cache;
    put(cache, count);
    put(cache, digest());
    return engine::Files::get().write(cache + body, path);
}

bool BArchiveFileZip::uploadCacheFile(const std::string& path) {
    const std::string cache = engine::Files::get().readBytes(path);
    CacheReader reader(cache);
    const uint32_t count = reader.number(), madeFor = reader.number();
    // Archives in the app package have no digest: nothing tells whether a cache is theirs.
    if (!reader || madeFor == 0 || madeFor != digest()) return false;

    // Collected here first, so that a cache which ends too early leaves the index as it was.
    std::vector<ArchiveZipEntry> read;
    // The check of the reader stops a damaged count from adding entries long after the cache has
    // run out.
    for (uint32_t i = 0; i < count && reader; ++i) {
        ArchiveZipEntry& entry = read.emplace_back();
        entry.name = reader.text(reader.number());
        entry.isDirectory = reader.text(1) == std::string_view("\1", 1);
        sZip_unz_file_info info;
        for (uint32_t& field : info.fields) field = reader.number();
        for (uint32_t& part : info.date) part = reader.number();
        entry.info = convFileInfoToOrigin(info);
        const uint32_t offset = reader.number();
        entry.position = convFilePosToOrigin({offset, reader.number()});
    }
    if (!reader) return false;
    // Adds to the index, replacing entries of the same name.
    for (auto& entry : read) entries_.insert_or_assign(entries_.end(), entry.name, std::move(entry));
    return true;
}

BArchiveFileZip::sZip_unz_file_info BArchiveFileZip::convFileInfoTo32(const unz_file_info64& info) {
    const auto narrow = [](auto number) { return static_cast<uint32_t>(number); };
    const tm_unz& date = info.tmu_date;
    // convFileInfoToOrigin takes the numbers back by their place, and so do saved caches: the
    // order can't change on one side alone.
    return {{narrow(info.version), narrow(info.version_needed), narrow(info.flag), narrow(info.compression_method), narrow(info.dosDate),
             narrow(info.crc), narrow(info.compressed_size), narrow(info.uncompressed_size), narrow(info.size_filename),
             narrow(info.size_file_extra), narrow(info.size_file_comment), narrow(info.disk_num_start), narrow(info.internal_fa),
             narrow(info.external_fa)},
            {date.tm_sec, date.tm_min, date.tm_hour, date.tm_mday, date.tm_mon, date.tm_year}};
}

unz_file_info64 BArchiveFileZip::convFileInfoToOrigin(const sZip_unz_file_info& info) {
    const auto& f = info.fields;
    const auto& d = info.date;
    return {f[0], f[1], f[2], f[3], f[4], f[5], f[6], f[7], f[8], f[9], f[10], f[11], f[12], f[13], {d[0], d[1], d[2], d[3], d[4], d[5]}};
}

BArchiveFileZip::sZip_unz_file_pos BArchiveFileZip::convFilePosTo32(const unz64_file_pos& position) {
    return {static_cast<uint32_t>(position.pos_in_zip_directory), static_cast<uint32_t>(position.num_of_file)};
}

unz64_file_pos BArchiveFileZip::convFilePosToOrigin(const sZip_unz_file_pos& position) { return {position.offset, position.number}; }
