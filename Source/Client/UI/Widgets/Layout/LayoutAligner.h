#pragma once

#include "Engine/UI/Widget.h"

namespace Tavro {

/// An item that wants to know its place among the copies.
class ILayoutAlignee {
public:
	virtual ~ILayoutAlignee() = default;
	virtual void InitAlignee(int index) = 0;
};

/// Copies a sample so many times under a row or a column, which does the placing.
class LayoutAligner : public Component {
public:
	void Describe(Description &d) override;

	virtual int MaxCount() const { return Count; }
	/// Only the first call counts.
	virtual void Init();
	virtual void OnInitComplete();
	void EnableLayoutGroup(bool enabled);
	Ref<Object> GetSampleGo() const { return SampleGo; }

	template <class T> std::vector<Ref<T>> GetAlignees() const
	{
		std::vector<Ref<T>> all;
		for(const Ref<Object> &item : _alignees)
			if(Ref<T> one = item ? item->Get<T>() : nullptr)
				all.push_back(one);
		return all;
	}

	int Count = 1;
	Ref<Object> SampleGo, Anchor;

private:
	std::vector<Ref<Object>> _alignees;
	bool _init = false;
};

} // namespace Tavro
