#pragma once

// The tables of the game data and the records of a player: what nearly every file of the game reads.
// The requests and answers of the game server are in <protocol.pb.h>, which is larger than all of these.

#include "db_schema.pb.h"
#include "jewelInfo.pb.h"
#include "orvane_gamedata.pb.h"
#include "orvane_text.pb.h"
