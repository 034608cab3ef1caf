#pragma once

#include "Engine/UI/Label.h"
#include "GameDataManager/Tables/TextDataManager.h"

#include <variant>

namespace Tavro {

/// Every label of the game: it takes texts by their keys, and numbers as they are written in the player's language.
class TavroText : public Label {
public:
	/// Whole numbers keep all of their digits.
	using Number = std::variant<int64_t, uint64_t, double>;
	template <class T>
	requires std::is_arithmetic_v<T>
	static Number NumberOf(T number)
	{
		if constexpr(std::is_same_v<T, float>)
			return Widen(number);
		else if constexpr(std::is_floating_point_v<T>)
			return double(number);
		else if constexpr(std::is_signed_v<T>)
			return int64_t(number);
		else
			return uint64_t(number);
	}

	void Describe(Description &d) override;
	void OnCreate() override;

	void SetText(std::string text) override;
	void SetLangKey(Key key) { SetText(TextDataManager::GetText(key)); }
	/// The text of the key with its placeholders filled in; empty when there is no such text.
	void SetTextKey(Key key, const auto &...args)
	{
		if constexpr(sizeof...(args) == 0)
			SetLangKey(key);
		else
			SetText(TextDataManager::GetFormattedText(key, args...));
	}
	/// The same as a key in the template: the label remembers it.
	const std::string &InitTextKey(Key key);
	/// Together with the frame around it, where it has one.
	void SetFitToChildLabelText(std::string text);

	template <class T>
	requires std::is_arithmetic_v<T>
	void SetNumber(T number) { SetNumber(NumberOf(number)); }
	virtual void SetNumber(const Number &number);
	/// What something costs, and how much of it the player has.
	template <std::integral T> void SetRequirement(T requirement, T own) { SetRequirement(NumberOf(requirement), NumberOf(own)); }
	virtual void SetRequirement(const Number &requirement, const Number &own);
	void AddPrefix(const std::string &prefix) { SetText(prefix + Text()); }
	void AddPostfix(const std::string &postfix) { SetText(Text() + postfix); }

	virtual void Show() { Owner().SetActive(true); }
	virtual void Hide() { Owner().SetActive(false); }
	/// Makes room for the letters of some languages. Runs by itself when the label is created; once more for one that
	/// was there before the language was known.
	void CheckFont();

	/// Never breaks a line at a blank.
	bool DisableWordWrap = false;
	/// True once code has set a text, which overrides the template's.
	bool Customized = false;

private:
	/// The double with the seven significant digits of a float: 0.1f gives 0.1.
	static double Widen(float number);
};

} // namespace Tavro
