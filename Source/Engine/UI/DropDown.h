#pragma once

#include "Engine/UI/Image.h"
#include "Engine/UI/Label.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

/// One of several choices, picked from a list that opens below it. Its template holds that list, hidden, with one
/// item in it that is copied for each choice.
class DropDown : public Selectable {
public:
	/// A choice. Derived ones carry what they stand for.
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

	const Options &Choices() const { return _options; }
	/// Keeps the place that is chosen, or takes the last when there are fewer now. Tells nobody.
	void SetOptions(Options options);
	void SetTexts(const std::vector<std::string> &texts);

	int Value() const { return _value; }
	/// Tells everybody who listens, when it changes anything.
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
	/// More choices than this scroll.
	int MostShown = 7;

private:
	void ShowChoice();

	Options _options;
	int _value = 0;
	Ref<Object> _open;
};

} // namespace Tavro
