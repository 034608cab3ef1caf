#pragma once

// The tables of the game data and the records of a player: what nearly every file of the game reads. It is compiled
// once, ahead of the rest. The requests and answers (protocol.pb.h) are several times as large and wanted in few files:
// include them there, and name their classes ahead in headers.

#include "db_schema.pb.h"
#include "jewelInfo.pb.h"
#include "orvane_gamedata.pb.h"
#include "orvane_text.pb.h"
