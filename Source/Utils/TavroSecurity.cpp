/*
 * Enciphers and deciphers whole buffers with OpenSSL, and makes digests and random ids as
 * hexadecimal text. Both directions share RunCipher, which throws on failure. EncryptData and
 * DecryptData wrap it with the built-in key and turn exceptions into a log line and a fallback
 * result. The random block that EncryptAes256 puts in front is what DecryptData splits off again
 * as the initialization vector.
 */
#include "Utils/TavroSecurity.h"

#include "Utils/PlatformLog.h"
#include "Utils/TavroString.h"
#include "Utils/Text.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace Tavro {

namespace {

constexpr std::string_view FileKey = TAVRO_FILE_KEY;
static_assert(FileKey.size() == 32, "TAVRO_FILE_KEY has 32 characters");
constexpr size_t BlockSize = 16;

void Require(bool isDone, const char *what)
{
	if(!isDone)
		throw std::runtime_error(what);
}

unsigned char *Raw(std::string &bytes)
{
	return reinterpret_cast<unsigned char *>(bytes.data());
}

const unsigned char *Raw(std::string_view bytes)
{
	return reinterpret_cast<const unsigned char *>(bytes.data());
}

std::string RandomBytes(size_t count)
{
	std::string bytes(count, '\0');
	Require(RAND_bytes(Raw(bytes), static_cast<int>(count)) == 1, "No random bytes");
	return bytes;
}

std::string RunCipher(bool encrypt, std::string_view bytes, std::string_view key, std::string_view iv)
{
	// OpenSSL takes lengths as int, so the input and its extra block have to fit in one.
	Require(key.size() == 32 && iv.size() == BlockSize && bytes.size() < INT32_MAX - BlockSize, "A cipher key has 32 bytes");
	const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX *)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
	// Padding adds 1 to 16 bytes, so one spare block is enough: 20 bytes become 32.
	std::string result(bytes.size() + BlockSize, '\0');
	int length = 0, last = 0;
	Require(EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, Raw(key), Raw(iv), encrypt) == 1 &&
	            EVP_CipherUpdate(cipher.get(), Raw(result), &length, Raw(bytes), static_cast<int>(bytes.size())) == 1 &&
	            EVP_CipherFinal_ex(cipher.get(), Raw(result) + length, &last) == 1,
	        encrypt ? "Can't encipher" : "Not in this cipher, or cut short");
	// Drops the unused tail; when deciphering, the padding is gone from the count as well.
	result.resize(static_cast<size_t>(length + last));
	return result;
}

} // namespace

std::string_view TavroSecurity::Key()
{
	return FileKey;
}

std::optional<std::string> TavroSecurity::EncryptData(std::string_view bytes)
{
	try {
		return EncryptAes256(bytes, Key());
	}
	catch(const std::exception &error) {
		WritePlatformLog(LogChannel::Error, error.what());
		return {};
	}
}

std::string TavroSecurity::DecryptData(std::string encryptedBytes, bool pass)
{
	if(pass)
		return encryptedBytes;
	// A file this short holds at most the leading block and no data.
	if(encryptedBytes.size() <= BlockSize) {
		WritePlatformLog(LogChannel::Warning, "Invalid encryption file");
		return encryptedBytes;
	}
	try {
		const std::string_view bytes = encryptedBytes;
		// The views only borrow from encryptedBytes, so it is still whole if the handler below has
		// to return it.
		return DecryptAes256(bytes.substr(BlockSize), Key(), bytes.substr(0, BlockSize));
	}
	catch(const std::exception &error) {
		WritePlatformLog(LogChannel::Warning, std::string("Datafile decryption failure : \n ") + error.what());
		return encryptedBytes;
	}
}

std::string TavroSecurity::EncryptAes256(std::string_view bytes, std::string_view key)
{
	// A fresh block for each call makes equal data encipher differently.
	const auto iv = RandomBytes(BlockSize);
	return iv + RunCipher(true, bytes, key, iv);
}

std::string TavroSecurity::DecryptAes256(std::string_view bytes, std::string_view key, std::string_view iv)
{
	return RunCipher(false, bytes, key, iv);
}

std::string TavroSecurity::HashSha1(std::string_view bytes)
{
	// SHA-1 yields 20 bytes, hence 40 digits.
	std::string digest(20, '\0');
	Require(EVP_Digest(bytes.data(), bytes.size(), Raw(digest), nullptr, EVP_sha1(), nullptr) == 1, "No SHA-1");
	return TavroString::ByteArrayToString(digest);
}

std::string TavroSecurity::ToHex(std::string_view bytes)
{
	auto text = TavroString::ByteArrayToString(bytes);
	std::transform(text.begin(), text.end(), text.begin(), ToUpper);
	return text;
}

std::string TavroSecurity::SecureRandomString()
{
	return ToHex(RandomBytes(16));
}

} // namespace Tavro
