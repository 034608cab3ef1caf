#include <google/protobuf/compiler/code_generator.h>
#include <google/protobuf/compiler/cpp/names.h>
#include <google/protobuf/compiler/plugin.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/printer.h>
#include <google/protobuf/io/zero_copy_stream.h>

#include <map>
#include <memory>

using namespace google::protobuf;
namespace cpp = google::protobuf::compiler::cpp;

namespace {

/// The name of a field in the game's code. The schema's `statHPFactor` and `skillInfo_warrior1` become `StatHPFactor` and
/// `SkillInfoWarrior1`: every word begins with a capital, and a digit ends a word. The generated class itself only has a
/// `stathpfactor()`.
std::string GameName(const FieldDescriptor &field)
{
	std::string name;
	bool begins = true;
	for(char letter : field.name()) {
		if(letter != '_')
			name += begins ? char(toupper(letter)) : letter;
		begins = letter == '_' || isdigit(letter);
	}
	// A member can't be named like its class or like a type declared in it.
	const Descriptor &message = *field.containing_type();
	if(name == message.name() || message.FindEnumTypeByName(name))
		name += '_';
	return name;
}

std::string TypeName(const FieldDescriptor &field)
{
	if(field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE)
		return cpp::QualifiedClassName(field.message_type());
	if(field.cpp_type() == FieldDescriptor::CPPTYPE_ENUM)
		return cpp::QualifiedClassName(field.enum_type());
	const std::string name = field.cpp_type_name();
	return name.find("int") == name.npos ? name : name + "_t";
}

/// The template of a field's accessors, which depend on its type.
std::string Accessors(const FieldDescriptor &field)
{
	const bool isMessage = field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
	const bool isText = field.cpp_type() == FieldDescriptor::CPPTYPE_STRING;
	if(field.is_repeated()) {
		const std::string list =
		    "const auto &$Name$() const { return $name$(); } auto *Mutable$Name$() { return mutable_$name$(); }";
		if(field.is_map())
			return list + "\n";
		if(isMessage)
			return list + " $type$ *Add$Name$() { return add_$name$(); }\n";
		if(isText)
			return list + " void Add$Name$(std::string_view value) { add_$name$(value.data(), value.size()); }\n";
		return list + " void Add$Name$($type$ value) { add_$name$(value); }\n";
	}
	if(isMessage)
		return "bool Has$Name$() const { return has_$name$(); } const $type$ &$Name$() const { return $name$(); } "
		       "$type$ *Mutable$Name$() { return mutable_$name$(); } void Clear$Name$() { clear_$name$(); }\n";
	if(isText)
		return "const std::string &$Name$() const { return $name$(); } "
		       "void Set$Name$(std::string_view value) { set_$name$(value.data(), value.size()); }\n";
	return "$type$ $Name$() const { return $name$(); } void Set$Name$($type$ value) { set_$name$(value); }\n";
}

/// Adds the game's own names for the fields to every message class.
class AccessorGenerator : public compiler::CodeGenerator {
public:
	bool Generate(const FileDescriptor *file, const std::string &, compiler::GeneratorContext *context,
	              std::string *) const override
	{
		for(int i = 0; i < file->message_type_count(); i++) {
			const Descriptor &message = *file->message_type(i);
			std::unique_ptr<io::ZeroCopyOutputStream> out(
			    context->OpenForInsert(cpp::StripProto(file->name()) + ".pb.h", "class_scope:" + message.full_name()));
			io::Printer printer(out.get(), '$');
			for(int j = 0; j < message.field_count(); j++) {
				const FieldDescriptor &field = *message.field(j);
				printer.Print({{"Name", GameName(field)}, {"name", cpp::FieldName(&field)}, {"type", TypeName(field)}},
				              Accessors(field).c_str());
			}
			// A request has the type of its answer.
			if(message.name().starts_with("Req"))
				if(const Descriptor *answer = file->FindMessageTypeByName("Res" + message.name().substr(3)))
					printer.Print("using Answer = $type$;\n", "type", cpp::QualifiedClassName(answer));
		}
		return true;
	}
};

} // namespace

int main(int count, char **arguments)
{
	const AccessorGenerator generator;
	return compiler::PluginMain(count, arguments, &generator);
}
