# The files of each folder of a target are compiled as one: most of a file's time goes into headers that its neighbours
# read as well. So what is static in one file must not have the name of something in another, and whoever uses a whole
# namespace says so outside `Tavro`, where its names hide none of ours. -DTAVRO_JOIN_FOLDERS=OFF compiles file by file.
function(join_folders TARGET)
	if(NOT TAVRO_JOIN_FOLDERS)
		return()
	endif()
	set_target_properties(${TARGET} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
	# It takes every joined file for a header, and warns of what only a header must not do.
	target_compile_options(${TARGET} PRIVATE $<$<CXX_COMPILER_ID:GNU>:-Wno-subobject-linkage>)
	get_target_property(files ${TARGET} SOURCES)
	foreach(file ${files})
		get_filename_component(folder ${file} DIRECTORY)
		file(RELATIVE_PATH folder ${CMAKE_CURRENT_SOURCE_DIR} ${folder})
		string(MAKE_C_IDENTIFIER "_${folder}" group)
		set_source_files_properties(${file} PROPERTIES UNITY_GROUP ${group})
	endforeach()
endfunction()

# What talks to the game server is most of the code, and little of the running time.
option(TAVRO_PLAIN_CLIENT "The client, the stand-in and their tests without optimisation, for a short wait after a change" OFF)

# The target's files begin with headers that were compiled ahead: `messages` or `protocol`, see Source/Proto.
function(use_precompiled TARGET HEADERS)
	target_precompile_headers(${TARGET} REUSE_FROM ${HEADERS})
	if(TAVRO_PLAIN_CLIENT AND HEADERS STREQUAL protocol)
		target_compile_options(${TARGET} PRIVATE -O0)
	endif()
endfunction()

# A folder of Source is a library of its own; its files are found, not listed.
#   room(NAME FOLDER [OBJECT] [PRECOMPILED messages|protocol] [LINK targets...])
# OBJECT: every program takes all of it. A static library would drop classes that only templates name.
# PRECOMPILED: its files begin with headers that were compiled ahead, see Source/Proto.
function(room NAME FOLDER)
	cmake_parse_arguments(ARG "OBJECT" "PRECOMPILED" "LINK" ${ARGN})
	file(GLOB_RECURSE files CONFIGURE_DEPENDS ${FOLDER}/*.cpp ${FOLDER}/*.h)
	if(NOT files MATCHES "\\.cpp")
		add_library(${NAME} INTERFACE)
		target_include_directories(${NAME} INTERFACE ${CMAKE_SOURCE_DIR}/Source)
		target_link_libraries(${NAME} INTERFACE ${ARG_LINK})
		return()
	endif()
	if(ARG_OBJECT)
		add_library(${NAME} OBJECT ${files})
	else()
		add_library(${NAME} STATIC ${files})
	endif()
	target_include_directories(${NAME} PUBLIC ${CMAKE_SOURCE_DIR}/Source)
	target_link_libraries(${NAME} PUBLIC ${ARG_LINK})
	if(ARG_PRECOMPILED)
		use_precompiled(${NAME} ${ARG_PRECOMPILED})
	endif()
endfunction()

# The tests of one folder are one program.
#   tests(NAME FOLDER [SHARDS count] [PRECOMPILED messages|protocol] LINK targets...)
# SHARDS: so many runs share its tests between them, side by side.
function(tests NAME FOLDER)
	set(defaults SHARDS 1)
	cmake_parse_arguments(ARG "" "SHARDS;PRECOMPILED" "LINK" ${defaults} ${ARGN})
	file(GLOB_RECURSE files CONFIGURE_DEPENDS ${FOLDER}/*.cpp)
	if(NOT files)
		return()
	endif()
	add_executable(${NAME} ${files})
	target_include_directories(${NAME} PRIVATE ${CMAKE_SOURCE_DIR}/Tests)
	target_link_libraries(${NAME} PRIVATE ${ARG_LINK} GTest::gtest_main GTest::gmock)
	if(ARG_PRECOMPILED)
		use_precompiled(${NAME} ${ARG_PRECOMPILED})
	endif()
	foreach(shard RANGE 1 ${ARG_SHARDS})
		math(EXPR index "${shard} - 1")
		add_test(NAME ${NAME}-${shard} COMMAND ${NAME} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
		set_tests_properties(${NAME}-${shard} PROPERTIES TIMEOUT 1800
			ENVIRONMENT "GTEST_TOTAL_SHARDS=${ARG_SHARDS};GTEST_SHARD_INDEX=${index}")
	endforeach()
endfunction()

# The benchmarks of one folder, run by hand: benchmarks(NAME FOLDER LINK targets...)
function(benchmarks NAME FOLDER)
	cmake_parse_arguments(ARG "" "" "LINK" ${ARGN})
	file(GLOB_RECURSE files CONFIGURE_DEPENDS ${FOLDER}/*.cpp)
	if(files)
		add_executable(${NAME} ${files})
		target_include_directories(${NAME} PRIVATE ${CMAKE_SOURCE_DIR})
		target_link_libraries(${NAME} PRIVATE ${ARG_LINK} benchmark::benchmark_main)
	endif()
endfunction()
