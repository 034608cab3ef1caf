#include "Icons.h"

#include "Engine/Rendering/IconFile.h"

#include <nlohmann/json.hpp>
#include <pugixml.hpp>

#include <atomic>
#include <cstdio>
#include <fstream>
#include <mutex>
#include <sstream>
#include <thread>

namespace Tavro {

namespace {

void AddNames(pugi::xml_node node, const nlohmann::json &drawings, std::map<std::string, bool> &wanted)
{
	for(const pugi::xml_attribute attribute : node.attributes()) {
		const bool isFigure = std::string_view(attribute.name()).starts_with("figure") ||
		                      std::string_view(node.attribute("shape").value()) == "figure";
		const std::string_view value = attribute.value();
		for(size_t begin = 0, end; (begin = value.find_first_not_of(" ,|{}", begin)) != value.npos; begin = end) {
			end = std::min(value.find_first_of(" ,|{}", begin), value.size());
			// Faces have the colours of their figures.
			if(const std::string word(value.substr(begin, end - begin)); drawings.contains(word))
				wanted[word] |= isFigure || word.starts_with("face-");
		}
	}
	for(const pugi::xml_node child : node)
		AddNames(child, drawings, wanted);
}

/// Puts a drawing of the game's own together from its shapes, all of them moved and scaled by `transform`.
std::string Assemble(pugi::xml_node icon, const nlohmann::json &drawings, const std::string &transform)
{
	const bool isFigure = std::string_view(icon.name()) == "Figure";
	const std::string begin = "<g transform=\"" + transform + "\"" +
	                          (isFigure ? " stroke=\"#000\" stroke-width=\"9\" stroke-linejoin=\"round\">" : ">"),
	                  end = "</g>";
	std::ostringstream svg;
	svg << begin;
	for(const pugi::xml_node shape : icon) {
		const std::string used = shape.attribute("href").value();
		if(std::string_view(shape.name()) == "Paint") {
			svg << end << "<Paint><g transform=\"" << transform << "\">";
			for(const pugi::xml_node part : shape)
				part.print(svg, "", pugi::format_raw);
			svg << "</g></Paint>" << begin;
		}
		else if(used.empty())
			shape.print(svg, "", pugi::format_raw);
		else
			svg << "<g transform=\"" << shape.attribute("transform").value() << "\">"
			    << drawings.at(used).at("body").get<std::string>() << "</g>";
	}
	return svg.str() + end;
}

/// Adds the game's own icons to those of the pack. Each is SVG, in which `use` stands for another icon. A figure has a dark line
/// around every shape outside of its `Paint`, and the square where its `face` is makes an icon as well.
void AddOwnDrawings(const std::filesystem::path &path, nlohmann::json &drawings)
{
	pugi::xml_document document;
	if(const pugi::xml_parse_result result = document.load_file(path.c_str()); !result)
		throw std::runtime_error(path.string() + ": " + result.description());
	for(const pugi::xml_node icon : document.document_element())
		try {
			const std::string name = icon.attribute("name").value();
			drawings[name]["body"] = Assemble(icon, drawings, "scale(1)");
			float x, y, size;
			if(std::sscanf(icon.attribute("face").value(), "%f %f %f", &x, &y, &size) == 3)
				drawings["face-" + name.substr(name.find('-') + 1)]["body"] = Assemble(
				    icon, drawings,
				    "scale(" + std::to_string(512 / size) + ") translate(" + std::to_string(-x) + " " + std::to_string(-y) + ")");
		}
		catch(const nlohmann::json::exception &) {
			throw std::runtime_error(path.string() + ": " + icon.attribute("name").value() + " uses an icon that isn't there");
		}
}

} // namespace

void BakeIcons(const std::filesystem::path &pack, const std::filesystem::path &content, const std::filesystem::path &out)
{
	std::ifstream file(pack);
	if(!file)
		throw std::runtime_error("no icon pack at " + pack.string());
	nlohmann::json drawings = nlohmann::json::parse(file).at("icons");
	for(const auto &entry : std::filesystem::directory_iterator(content / "Icons"))
		AddOwnDrawings(entry.path(), drawings);
	std::map<std::string, bool> wanted;
	for(const auto &entry : std::filesystem::recursive_directory_iterator(content))
		if(entry.path().extension() == ".xml") {
			// The program that uses a broken file reports it; here only the names in it count.
			pugi::xml_document document;
			document.load_file(entry.path().c_str());
			AddNames(document, drawings, wanted);
		}

	// The game data hold names of icons inside longer words: "skill_fire_shield-bash".
	for(const auto &entry : std::filesystem::recursive_directory_iterator(content / "GameData"))
		if(std::ifstream text(entry.path()); entry.path().extension() == ".txt")
			for(std::string word; text >> word;) {
				word.erase(0, word.find_last_of("_)") + 1);
				if(drawings.contains(word))
					wanted.emplace(word, false);
			}

	std::map<std::string, IconFile::Icon> icons;
	for(const auto &[name, icon] : drawings.items())
		icons[name].Drawing = icon.at("body");
	std::mutex mutex;
	std::exception_ptr failed;
	const std::vector<std::pair<std::string, bool>> list(wanted.begin(), wanted.end());
	std::atomic<size_t> next = 0;
	auto bake = [&] {
		for(size_t i; (i = next++) < list.size();)
			try {
				IconFile::Icon &icon = icons.at(list[i].first);
				icon.Raised = Relief::Make(icon.Drawing, false);
				if(list[i].second)
					icon.Figure = Relief::Make(icon.Drawing, true);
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
	std::printf("%zu of %zu icons in relief, %ju kB\n", list.size(), icons.size(),
	            uintmax_t(std::filesystem::file_size(out) / 1024));
}

} // namespace Tavro
