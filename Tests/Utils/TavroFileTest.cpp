#include "Utils/TavroFile.h"

#include "Utils/TavroSecurity.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace Tavro {

class TavroFileTest : public testing::Test {
protected:
	TavroFileTest() { std::filesystem::create_directory(Folder); }
	~TavroFileTest() override { std::filesystem::remove_all(Folder); }

	const std::string Folder = testing::TempDir() + "TavroFileTest";
};

TEST_F(TavroFileTest, ReplacesTheWholeFile)
{
	EXPECT_EQ(TavroFile::ReadFile(Folder, "settings"), std::nullopt);
	EXPECT_EQ(TavroFile::ReadFile(Folder, ""), std::nullopt);
	TavroFile::WriteFile(Folder, "settings", "a long first text");
	TavroFile::WriteFile(Folder, "settings", "short");
	EXPECT_EQ(TavroFile::ReadFile(Folder, "settings"), "short");
	EXPECT_EQ(std::distance(std::filesystem::directory_iterator(Folder), {}), 1);
	EXPECT_THROW(TavroFile::WriteFile(Folder + "/missing", "settings", "x"), std::system_error);
}

// A program that ends in the middle leaves a part of the new text behind, and the old one in its place.
TEST_F(TavroFileTest, KeepsTheOldTextUntilTheNewOneIsWhole)
{
	TavroFile::WriteFile(Folder, "settings", "old");
	std::filesystem::create_hard_link(Folder + "/settings", Folder + "/same");
	TavroFile::WriteFile(Folder, "settings", "new");
	EXPECT_EQ(TavroFile::ReadFile(Folder, "same"), "old");
}

TEST_F(TavroFileTest, ReadsEncipheredAndPlainFiles)
{
	TavroFile::WriteFile(Folder, "data", *TavroSecurity::EncryptData("abc"));
	EXPECT_EQ(TavroFile::ReadEncryptedFile(Folder, "data"), "abc");
	TavroFile::WriteFile(Folder, "data", "a plain text, written by a tool");
	EXPECT_EQ(TavroFile::ReadEncryptedFile(Folder, "data"), "a plain text, written by a tool");
	EXPECT_EQ(TavroFile::ReadEncryptedFile(Folder, "none"), std::nullopt);
}

} // namespace Tavro
