#pragma once

#include "Utils/Uid.h"

#include <optional>

namespace Tavro {

/// The cipher of the files on the device, and the checksums and ids that the servers know. An enciphered file is
/// a random block of 16 bytes, then the data in AES-256 (CBC, PKCS#7 padding).
class TavroSecurity {
public:
	/// Set at build time; the tools that pack the data files are built with the same.
	static std::string_view Key();

	/// Empty on failure.
	static std::optional<std::string> EncryptData(std::string_view bytes);
	/// Returns the input unchanged when it cannot be decrypted, since files may be stored unencrypted, or when `pass` is set.
	static std::string DecryptData(std::string encryptedBytes, bool pass);
	// These two throw std::runtime_error.
	static std::string EncryptAes256(std::string_view bytes, std::string_view key);
	static std::string DecryptAes256(std::string_view bytes, std::string_view key, std::string_view iv);

	/// 40 lower-case hexadecimal digits.
	static std::string HashSha1(std::string_view bytes);
	static std::string ToHex(std::string_view bytes);
	/// 32 cryptographically random upper-case hexadecimal digits.
	static std::string SecureRandomString();

	static constexpr uint64_t Fnv64(std::string_view text) { return KeyHash().Add(text).Full(); }
	/// The uid of a key.
	static constexpr uint64_t Fnv52(std::string_view text) { return UidOf(text); }
};

/// 32-bit FNV-1a: the last tie-break when an inventory is sorted.
class Fnv1a32 {
public:
	static constexpr uint32_t FnvPrime = 16777619, FnvOffsetBasis = 2166136261;

	constexpr void Initialize() { _hash = FnvOffsetBasis; }
	constexpr void HashCore(std::string_view bytes)
	{
		for(const char byte : bytes)
			_hash = (_hash ^ static_cast<unsigned char>(byte)) * FnvPrime;
	}
	constexpr uint32_t HashFinal() const { return _hash; }

	static constexpr uint32_t GetHash(std::string_view data)
	{
		Fnv1a32 hash;
		hash.Initialize();
		hash.HashCore(data);
		return hash.HashFinal();
	}

private:
	uint32_t _hash = FnvOffsetBasis;
};

} // namespace Tavro
