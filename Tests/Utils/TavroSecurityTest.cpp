#include "Utils/TavroSecurity.h"

#include <gtest/gtest.h>

namespace Tavro {

using namespace std::string_literals;

namespace {

std::string FromHex(std::string_view digits)
{
	std::string bytes;
	for(size_t i = 0; i < digits.size(); i += 2)
		bytes += static_cast<char>(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16));
	return bytes;
}

} // namespace

TEST(TavroSecurity, ReadsFilesOfOtherPrograms)
{
	const auto key = "0123456789ABCDEFGHIJKLMNOPQRSTUV", iv = "000102030405060708090a0b0c0d0e0f";
	const auto decipher = [&](std::string_view data) { return TavroSecurity::DecryptAes256(FromHex(data), key, FromHex(iv)); };
	EXPECT_EQ(decipher("a0ed30fd89d919c8edd9467fa243b2b2"), "abc");
	EXPECT_EQ(decipher("19f04d9c75b6be1dbb2d10ef80dc3dac"), "");
	EXPECT_THROW(decipher("a0ed30fd89d919c8edd9467fa243b2b3"), std::runtime_error);
	EXPECT_THROW(TavroSecurity::EncryptAes256("abc", "too short a key"), std::runtime_error);
}

TEST(TavroSecurity, EnciphersAnew)
{
	for(const size_t size : {0, 15, 16}) {
		const std::string data(size, 'x');
		const auto first = TavroSecurity::EncryptData(data), second = TavroSecurity::EncryptData(data);
		ASSERT_TRUE(first && second);
		EXPECT_EQ(first->size(), size < 16 ? 32 : 48);
		EXPECT_NE(first->substr(0, 16), second->substr(0, 16));
		EXPECT_EQ(TavroSecurity::DecryptData(*first, false), data);
		EXPECT_EQ(TavroSecurity::DecryptData(*first, true), *first);
	}
}

TEST(TavroSecurity, HandsBackWhatItCantDecipher)
{
	for(const size_t size : {0, 16, 17, 32}) {
		const std::string data(size, 'x');
		EXPECT_EQ(TavroSecurity::DecryptData(data, false), data);
	}
}

TEST(TavroSecurity, Hashes)
{
	EXPECT_EQ(TavroSecurity::HashSha1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
	EXPECT_EQ(TavroSecurity::Fnv64("abc"), 0xd8dcca186bafadcb);
	EXPECT_EQ(Fnv1a32::GetHash("abc"), 0x1a47e90b);
	EXPECT_EQ(Fnv1a32::GetHash("가"), 0xcdd08b15);
	EXPECT_EQ(TavroSecurity::ToHex("\0\xaf"s), "00AF");
	EXPECT_EQ(TavroSecurity::SecureRandomString().size(), 32);
	EXPECT_NE(TavroSecurity::SecureRandomString(), TavroSecurity::SecureRandomString());
}

} // namespace Tavro
