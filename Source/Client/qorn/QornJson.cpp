/*
 * Parses the native side's JSON, prints JSON for it, and fills the records that need more than the
 * generic field rules. `Parse` keeps the escapes inside strings and `RawText` writes them back
 * untouched, so a receipt survives the round trip. `Print` is for calls and escapes strings,
 * except those wrapped by `Escaped`. Both printers share one recursive function and differ only in
 * how they quote.
 */
#include "QornJson.h"

#include "Utils/Text.h"

namespace Tavro::Qorn {

namespace {

/// The fields that a store adds to a receipt.
struct MarketReceipt {
	std::string Name;
	// Keys copied from the receipt's JSON into `marketFields`.
	std::vector<std::string> OwnFields;
};

// Apple's list is empty because its whole receipt is stored as "originReceipt" instead.
const std::map<StoreV2Type, MarketReceipt> MarketReceipts = {
    {StoreV2Type::APPLE_APPSTORE, {"StoreV2ReceiptApple", {}}},
    {StoreV2Type::GOOGLE_PLAYSTORE,
     {"StoreV2ReceiptGoogle",
      {"purchaseData", "signature", "itemType", "orderId", "packageName", "sku", "purchaseTime", "purchaseState",
       "developerPayload", "token", "vid", "gameCurrency", "gamePrice", "serverId"}}},
    {StoreV2Type::QORN_VAXI,
     {"StoreV2ReceiptVaxi",
      {"tradeno", "uid", "vid", "billItemId", "gameName", "appId", "tradeMoney", "tradeDate", "itemName", "originalJson"}}},
    {StoreV2Type::ONESTORE,
     {"StoreV2ReceiptOneStore",
      {"purchaseData", "signature", "orderId", "packageName", "productId", "purchaseTime", "acknowledgeState", "purchaseToken",
       "billingKey", "purchaseState", "recurringState", "storeCode"}}},
    {StoreV2Type::AMAZON_APPSTORE,
     {"StoreV2ReceiptAmazon", {"userId", "marketPlace", "receiptId", "sku", "productType", "purchaseDate", "cancelDate"}}},
    {StoreV2Type::SAMSUNG_GALAXYSTORE, {"StoreV2ReceiptSamsung", {"purchaseData"}}},
    {StoreV2Type::HUAWEI_APPGALLERY,
     {"StoreV2ReceiptHuawei", {"purchaseData", "signature", "orderId", "productId", "priceType"}}}};

/// Null for a store that adds nothing.
const MarketReceipt *FindMarketReceipt(StoreV2Type type)
{
	return MarketReceipts.contains(type) ? &MarketReceipts.at(type) : nullptr;
}

std::string Quoted(const std::string &text)
{
	// Returns the text with its quotes. Bytes that are not valid UTF-8 are replaced, where the
	// default handler would throw.
	return Json(text).dump(-1, ' ', false, Json::error_handler_t::replace);
}

std::string AsItStands(const std::string &text)
{
	return '"' + text + '"';
}

std::string Print(const Json &json, std::string (*quote)(const std::string &))
{
	// Binary stands for a text from `Escaped` and is never escaped, whichever `quote` is in use.
	// `dump` would print it as an object of bytes.
	if(json.is_binary())
		return AsItStands({json.get_binary().begin(), json.get_binary().end()});
	if(json.is_string())
		return quote(json.get<std::string>());
	if(!json.is_structured())
		return json.dump();
	std::string inside;
	// For arrays `items()` yields the indexes as keys, so keys are printed for objects only.
	for(const auto &[key, value] : json.items())
		inside += (inside.empty() ? "" : ",") + (json.is_object() ? quote(key) + ':' : "") + Print(value, quote);
	return json.is_object() ? '{' + inside + '}' : '[' + inside + ']';
}

} // namespace

Json Parse(std::string_view text)
{
	// Escape the strings once more, so that the parser returns them unchanged.
	std::string guarded;
	// Copies everything outside strings and quotes each string's content anew. In {"a":"x\/y"} the
	// value is rewritten as "x\\/y", which the parser turns back into x\/y.
	for(size_t at = 0; at < text.size(); ++at) {
		guarded += text[at];
		if(text[at] != '"')
			continue;
		const size_t first = ++at;
		// Skips a backslash together with the next character, so that \" does not end the string.
		while(at < text.size() && text[at] != '"')
			at += text[at] == '\\' ? 2 : 1;
		// The closing quote is missing. After a final backslash `at` may even lie past the end.
		if(at >= text.size())
			return {};
		// `Quoted` adds both quotes, but the opening one is already copied, hence `substr(1)`.
		// `at` now rests on the closing quote, and the loop steps past it.
		guarded += Quoted(std::string(text.substr(first, at - first))).substr(1);
	}
	// Limit the depth: answers are shallow, and their values are copied and printed recursively.
	const auto isShallow = [](int depth, Json::parse_event_t, Json &) { return depth < 32; };
	// The callback drops values at depth 32 or more and keeps the rest. The `false` turns syntax
	// errors into a discarded value instead of an exception.
	Json json = Json::parse(guarded, isShallow, false);
	return json.is_discarded() ? Json() : json;
}

std::string RawText(const Json &json)
{
	return Print(json, AsItStands);
}

std::string Print(const Json &json)
{
	return Print(json, Quoted);
}

Json Escaped(std::string_view text)
{
	// Binary works as a marker because parsed JSON text never yields it.
	return Json::binary(std::vector<uint8_t>(text.begin(), text.end()));
}

const Json &At(const Json &object, std::string_view key)
{
	// Shared, so that a reference can be returned for a missing member too. `find` gives `end()`
	// for anything but an object, so lookups can be chained on null. The reference lasts only as
	// long as `object`.
	static const Json absent;
	const auto member = object.find(std::string(key));
	return member == object.end() ? absent : *member;
}

std::string Without(char letter, std::string text)
{
	std::erase(text, letter);
	return text;
}

std::string Upper(std::string text)
{
	std::ranges::transform(text, text.begin(), ToUpper);
	return text;
}

std::string Lower(std::string text)
{
	std::ranges::transform(text, text.begin(), ToLower);
	return text;
}

void Read(const Json &from, AccountV2::PlayerInfo &to)
{
	using Providers = std::vector<AccountV2::ProviderInfo>;
	// The providers come as lists but are kept in maps, by type or, for custom ones, by name; of
	// two with the same key the later wins.
	ReadFields(from, to);
	Read(At(from, "playerToken"), to.playerToken);
	for(const auto &provider : Value<Providers>(At(from, "providerInfoData")))
		to.providerInfoData[provider.providerType] = provider;
	for(const auto &provider : Value<Providers>(At(from, "customProviderInfoData")))
		to.customProviderInfoData[provider.providerName] = provider;
}

void Read(const Json &from, StoreV2Type &to)
{
	// A missing type keeps the current value, while a present but unrecognized one becomes
	// GOOGLE_PLAYSTORE.
	if(!from.is_null())
		to = Member<StoreV2Type>(Value<std::string>(from)).value_or(StoreV2Type::GOOGLE_PLAYSTORE);
}

void Read(const Json &from, std::optional<StoreV2Receipt> &to)
{
	// Overwrites `to` even when there is no receipt, unlike the generic optional, which then
	// leaves it alone.
	to = StoreV2ReceiptJsonTo4Receipt(from);
}

std::optional<StoreV2Receipt> StoreV2ReceiptJsonTo4Receipt(const Json &json)
{
	StoreV2Receipt receipt;
	ReadFields(json, receipt);
	if(!json.is_object() || receipt.type == StoreV2Type::NOT_SELECTED)
		return std::nullopt;
	Read(At(json, "qorniapReceipt"), receipt.qorniapReceipt);
	Read(At(json, "bypassInfo"), receipt.bypassInfo);
	if(receipt.type == StoreV2Type::APPLE_APPSTORE)
		receipt.marketFields["originReceipt"] = RawText(json);
	// A string is copied with its escapes; anything else is stored as its JSON text, the number 12
	// as "12".
	if(const MarketReceipt *market = FindMarketReceipt(receipt.type))
		for(const std::string &key : market->OwnFields)
			if(const Json &value = At(json, key); !value.is_null())
				receipt.marketFields[key] = Value(value, RawText(value));
	return receipt;
}

std::string toString(const RemotePush &push)
{
	return "RemotePush {" + ListFields(push);
}

std::string toString(const StoreV2Product &product)
{
	// Names the fields to log, in this order; each must exist in the record.
	return "StoreV2Product { " +
	       ListFields(product, {"marketPid", "currency", "price", "displayPrice", "title", "productDescription", "originalJson"});
}

std::string toString(const StoreV2Receipt &receipt)
{
	const MarketReceipt *market = FindMarketReceipt(receipt.type);
	if(!market)
		return "StoreV2Receipt { " + ListFields(receipt);
	// The market's own fields hold its signatures and tokens, so they stay out.
	return "[" + market->Name + "]\n    type: " + Name(receipt.type) + "\n    product: " + toString(receipt.product) +
	       "\n    additionalInfo: " + receipt.additionalInfo + "\n";
}

} // namespace Tavro::Qorn
