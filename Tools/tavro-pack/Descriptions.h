#pragma once

#include <messages.h>

#include <map>
#include <string>

namespace Tavro {

/// A skill's description names values of its components: "{Active_ApFactor.2}" is the factor of its second active one.
/// This checks that each has the value.
class Descriptions {
public:
	void Add(const GameData::MsgGameData &data);
	/// What is wrong with a placeholder in the description of a skill or relic; empty when it has a value.
	std::string Complaint(uint64_t uid, std::string_view place) const;

private:
	using Type = const google::protobuf::Descriptor *;
	using Record = const google::protobuf::Message *;

	template <class T> const T *Get(uint64_t uid) const
	{
		const auto found = _records.find({T::descriptor(), uid});
		return found == _records.end() ? nullptr : static_cast<const T *>(found->second);
	}
	/// Finds the component with a number, counted as the game does: those inside an effect come after the effect itself.
	Record Find(Type type, uint64_t uid, int &number, int depth) const;

	std::map<std::pair<Type, uint64_t>, Record> _records;
};

} // namespace Tavro
