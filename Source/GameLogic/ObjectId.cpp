#include "GameLogic/ObjectId.h"

#include <array>
#include <atomic>
#include <charconv>

namespace Tavro {

namespace {

constexpr std::string_view Namespace = "Orvane.GameLogic.";
constexpr std::array ClassNames = {
#define NAME(Name) std::string_view(#Name),
    OBJECT_CLASSES(NAME)
#undef NAME
};

} // namespace

/// A string that the copies of an id share, across threads.
struct ObjectId::Kept {
	std::atomic<uint32_t> Holders = 1;
	std::string Text;
};

ObjectId::ObjectId(std::string_view text)
{
	if(text.empty())
		return;
	if(text.starts_with(Namespace)) {
		const std::string_view rest = text.substr(Namespace.size());
		const size_t dash = rest.find('-');
		uint64_t number = 0;
		for(size_t i = 0; dash != rest.npos && i < ClassNames.size(); ++i)
			if(ClassNames[i] == rest.substr(0, dash)) {
				const std::string_view digits = rest.substr(dash + 1);
				const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
				// "007" would come back as "7".
				if(digits.empty() || digits[0] == '0' || error != std::errc() || end != digits.data() + digits.size())
					break;
				_class = ObjectClass(i + 1);
				_number = number;
				return;
			}
	}
	_class = ObjectClass::Foreign;
	_number = uint64_t(reinterpret_cast<uintptr_t>(new Kept{1, std::string(text)}));
}

ObjectId ObjectManager::GetId(ObjectClass type)
{
	constexpr uint64_t Range = 4096;
	static std::atomic<uint64_t> ranges = 0;
	thread_local uint64_t last = 0, end = 0;
	if(last == end) {
		end = (ranges.fetch_add(1, std::memory_order_relaxed) + 1) * Range;
		last = end - Range;
	}
	ObjectId id;
	id._class = type;
	id._number = ++last;
	return id;
}

std::string_view ObjectId::Text(char *buffer) const
{
	if(_class == ObjectClass::None)
		return {};
	char *at = buffer + Namespace.copy(buffer, Namespace.size());
	const std::string_view name = ClassNames[size_t(_class) - 1];
	at += name.copy(at, name.size());
	*at++ = '-';
	at = std::to_chars(at, buffer + LongestText, _number).ptr;
	return {buffer, size_t(at - buffer)};
}

std::string ObjectId::Text() const
{
	if(_class == ObjectClass::Foreign)
		return Foreign();
	char buffer[LongestText];
	return std::string(Text(buffer));
}

const std::string &ObjectId::Foreign() const
{
	return reinterpret_cast<const Kept *>(uintptr_t(_number))->Text;
}

void ObjectId::Hold() const
{
	reinterpret_cast<Kept *>(uintptr_t(_number))->Holders.fetch_add(1, std::memory_order_relaxed);
}

void ObjectId::Release()
{
	Kept *kept = reinterpret_cast<Kept *>(uintptr_t(_number));
	if(kept->Holders.fetch_sub(1, std::memory_order_acq_rel) == 1)
		delete kept;
}

} // namespace Tavro
