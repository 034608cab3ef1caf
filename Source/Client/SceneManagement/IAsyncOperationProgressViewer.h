#pragma once

#include "Engine/Scenes/AsyncOperation.h"
#include "Utils/TavroType.h"

#include <memory>
#include <string>

namespace Tavro {

/// Shows how far loading is. Scenes and the assets that they ask for afterwards share its one bar: each says how many
/// percent of it are theirs.
class IAsyncOperationProgressViewer {
public:
	virtual ~IAsyncOperationProgressViewer() = default;

	virtual bool BindAsyncOperation(std::shared_ptr<AsyncOperation> operation, float amount) = 0;
	virtual void BindAddressableManager(float amount, bool hideOnComplete) = 0;
	virtual void Show() = 0;
	virtual void Hide() = 0;
	virtual bool IsLoading() const = 0;
	virtual void SetLoadCompleteCallback(TavroType::FunctionNoParam onLoadComplete) = 0;
	/// Shows a message instead of the percentage.
	virtual void OverrideMessage(const std::string &message) = 0;
};

} // namespace Tavro
