#pragma once

#include "Engine/UI/Image.h"
#include "Engine/UI/Label.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

/// A drop-down list. Its template holds the hidden list, with one item that is cloned for each option.
class DropDown : public Selectable {
public:
	/// An option. Subclasses carry its data.
	struct Option {
		Option() = default;
		Option(std::string text) : Text(std::move(text)) {}
		virtual ~Option() = default;

		std::string Text;
		Tavro::Sprite Picture;
	};
	using Options = std::vector<std::shared_ptr<Option>>;

	void Describe(Description &d) override;
	void OnCreate() override;
	void OnDisable() override;
	void OnPointerClick(const PointerEvent &) override;

	/// Keeps the selected index, clamped to the new list. Raises no event.
	void SetOptions(Options options);
	void SetTexts(const std::vector<std::string> &texts);

	int Value() const { return _value; }
	/// Raises the change event if the value changes.
	void SetValue(int value);
	void SetValueWithoutNotify(int value);
	std::shared_ptr<Option> Chosen() const;

	void Open();
	void Close();
	bool IsOpen() const { return bool(_open); }

	BoundEvent<int> Changed;
	Ref<Label> Caption;
	Ref<Image> Picture;
	/// Hidden in the template. `Item` is in it, with a label and perhaps a picture of its own.
	Ref<Object> List;
	Ref<Toggle> Item;
	/// With more options than this, the list scrolls.
	int MostShown = 7;

private:
	void ShowChoice();

	Options _options;
	int _value = 0;
	Ref<Object> _open;
};

} // namespace Tavro
