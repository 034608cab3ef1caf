#include "Icons.h"

#include "Engine/Rendering/IconFile.h"

#include <nlohmann/json.hpp>
#include <pugixml.hpp>

#include <atomic>
#include <cstdio>
#include <fstream>
#include <mutex>
#include <thread>

namespace Tavro {

namespace {

/// In pixels. Icons of the interface are rarely wider on a screen of 1080 pixels; figures are.
const int IconSize = 192, FigureSize = 320;

void AddNames(pugi::xml_node node, const nlohmann::json &drawings, std::map<std::string, bool> &wanted)
{
	for(const pugi::xml_attribute attribute : node.attributes()) {
		const bool isFigure = std::string_view(attribute.name()).starts_with("figure");
		const std::string_view value = attribute.value();
		for(size_t begin = 0, end; (begin = value.find_first_not_of(" ,|{}", begin)) != value.npos; begin = end) {
			end = std::min(value.find_first_of(" ,|{}", begin), value.size());
			if(const std::string word(value.substr(begin, end - begin)); drawings.contains(word))
				wanted[word] |= isFigure;
		}
	}
	for(const pugi::xml_node child : node)
		AddNames(child, drawings, wanted);
}

} // namespace

void BakeIcons(const std::filesystem::path &pack, const std::filesystem::path &content, const std::filesystem::path &out)
{
	std::ifstream file(pack);
	if(!file)
		throw std::runtime_error("no icon pack at " + pack.string());
	const nlohmann::json drawings = nlohmann::json::parse(file).at("icons");
	std::map<std::string, bool> wanted;
	for(const auto &entry : std::filesystem::recursive_directory_iterator(content))
		if(entry.path().extension() == ".xml") {
			// A broken file is reported by whoever needs it; here only its names count.
			pugi::xml_document document;
			document.load_file(entry.path().c_str());
			AddNames(document, drawings, wanted);
		}

	std::map<std::string, Relief> icons;
	std::mutex mutex;
	std::exception_ptr failed;
	const std::vector<std::pair<std::string, bool>> list(wanted.begin(), wanted.end());
	std::atomic<size_t> next = 0;
	auto bake = [&] {
		for(size_t i; (i = next++) < list.size();)
			try {
				const auto &[name, isFigure] = list[i];
				Relief relief = Relief::Make(drawings[name].at("body"), isFigure ? FigureSize : IconSize, isFigure);
				const std::lock_guard lock(mutex);
				icons[name] = std::move(relief);
			}
			catch(...) {
				const std::lock_guard lock(mutex);
				failed = std::current_exception();
			}
	};
	std::vector<std::jthread> workers;
	for(unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
		workers.emplace_back(bake);
	workers.clear();
	if(failed)
		std::rethrow_exception(failed);
	IconFile::Write(out.string(), icons);
	std::printf("%zu icons, %ju kB\n", icons.size(), uintmax_t(std::filesystem::file_size(out) / 1024));
}

} // namespace Tavro
