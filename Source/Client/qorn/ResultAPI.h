#pragma once

#include "Client/qorn/QornJson.h"
#include "Client/qorn/ResultCode.h"

namespace Tavro::Qorn {

/// The outcome of a call to the platform.
struct ResultAPI {
	using ErrorCode = ResultErrorCode;
	using Code = ResultCode;

	ResultAPI() = default;
	/// A number that names no error code becomes UNKNOWN.
	ResultAPI(int number, std::string errorMessage) : ResultAPI(ErrorCode(number), std::move(errorMessage)) {}
	ResultAPI(ErrorCode errorCode, std::string errorMessage)
	    : errorCode(Member<ErrorCode>(Name(errorCode)).value_or(ErrorCode::UNKNOWN)), errorMessage(std::move(errorMessage))
	{
	}

	/// It is a failure only if both codes are negative.
	bool isSuccess() const { return int(errorCode) >= 0 || int(code) >= 0; }
	bool needExit() const { return Name(code).ends_with("_DoExit"); }
	std::string toString() const
	{
		return "ResultAPI { errorCode = " + Name(errorCode) + ", Code = " + Name(code) + ", msg = " + errorMessage +
		       (latencyMs ? ", latencyMs = " + std::to_string(latencyMs) : "") + " }\n";
	}

	ErrorCode errorCode = ErrorCode::SUCCESS;
	Code code = Code::Success;
	std::string errorMessage = "SUCCESS", message = "SUCCESS";
	int64_t latencyMs = 0;
	QORN_RECORD(ResultAPI, errorCode, code, errorMessage, message, latencyMs)
};

inline void Read(const Json &from, ResultAPI &to)
{
	ReadFields(from, to);
	to.errorCode = Member<ResultErrorCode>(Name(to.errorCode)).value_or(ResultErrorCode::UNKNOWN);
	to.code = Member<ResultCode>(Name(to.code)).value_or(ResultCode::CommonUnknown);
}

} // namespace Tavro::Qorn
