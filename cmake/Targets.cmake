# Compiles the files of each folder of a target as one (a unity build), because most of the time of a single file goes into
# headers that its neighbours include as well. So static names must be unique in a folder, and a `using namespace` belongs outside
# of `Tavro`, where its names hide none of ours. -DTAVRO_JOIN_FOLDERS=OFF compiles file by file.
function(join_folders TARGET)
	if(NOT TAVRO_JOIN_FOLDERS)
		return()
	endif()
	set_target_properties(${TARGET} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
	# g++ takes the joined files for headers, and warns of types that only a header must not define.
	target_compile_options(${TARGET} PRIVATE $<$<CXX_COMPILER_ID:GNU>:-Wno-subobject-linkage>)
	get_target_property(files ${TARGET} SOURCES)
	foreach(file ${files})
		get_filename_component(folder ${file} DIRECTORY)
		file(RELATIVE_PATH folder ${CMAKE_CURRENT_SOURCE_DIR} ${folder})
		string(MAKE_C_IDENTIFIER "_${folder}" group)
		set_source_files_properties(${file} PROPERTIES UNITY_GROUP ${group})
	endforeach()
endfunction()

# Affects the targets with the `protocol` headers: most of the code, but little of the running time.
option(TAVRO_PLAIN_CLIENT "The client, the stand-in and their tests without optimisation, for a short wait after a change" OFF)

# Gives the target precompiled headers: `messages` or `protocol`, see Source/Proto.
function(use_precompiled TARGET HEADERS)
	target_precompile_headers(${TARGET} REUSE_FROM ${HEADERS})
	if(TAVRO_PLAIN_CLIENT AND HEADERS STREQUAL protocol)
		target_compile_options(${TARGET} PRIVATE -O0)
	endif()
endfunction()

# Makes a folder of Source a library with all files in it.
#   library(NAME FOLDER [OBJECT] [PRECOMPILED messages|protocol] [LINK targets...])
# OBJECT: programs link all of it. From a static library the linker would drop classes that only templates name.
# PRECOMPILED: see `use_precompiled`.
function(library NAME FOLDER)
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

# Makes one program of the tests in a folder.
#   tests(NAME FOLDER [SHARDS count] [PRECOMPILED messages|protocol] LINK targets...)
# SHARDS: the number of parallel runs that the tests are split into.
function(tests NAME FOLDER)
	set(defaults SHARDS 1)
	cmake_parse_arguments(ARG "" "SHARDS;PRECOMPILED" "LINK" ${defaults} ${ARGN})
	file(GLOB_RECURSE files CONFIGURE_DEPENDS ${FOLDER}/*.cpp)
	if(NOT files)
		return()
	endif()
	add_executable(${NAME} ${files})
	target_include_directories(${NAME} PRIVATE ${CMAKE_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/Tests)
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

# Makes one program of the benchmarks in a folder, to be run by hand: benchmarks(NAME FOLDER LINK targets...)
function(benchmarks NAME FOLDER)
	cmake_parse_arguments(ARG "" "" "LINK" ${ARGN})
	file(GLOB_RECURSE files CONFIGURE_DEPENDS ${FOLDER}/*.cpp)
	if(files)
		add_executable(${NAME} ${files})
		target_include_directories(${NAME} PRIVATE ${CMAKE_SOURCE_DIR})
		target_link_libraries(${NAME} PRIVATE ${ARG_LINK} benchmark::benchmark_main)
	endif()
endfunction()
