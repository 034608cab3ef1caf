#pragma once

namespace Tavro {

/// A service that the root of the program drives: set up and started once, then called each frame.
class ITavroInit {
public:
	virtual ~ITavroInit() = default;
	virtual void Awake() = 0;
	virtual void Start() = 0;
	virtual void Update() = 0;
	virtual void Destroy() = 0;
};

/// A piece of work that waits for the main thread.
class ITavroTask {
public:
	virtual ~ITavroTask() = default;
	virtual void Process() = 0;
};

} // namespace Tavro
