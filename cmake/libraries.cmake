# How the project's libraries and test programs are built.

option(SEPARATE_FILES "Compile every file on its own, without unity builds and precompiled headers" OFF)

# Adds .cc files to a target. Up to `unit_size` files of one folder are compiled together, so names that are local to
# a file must be unique in its folder. CMake's own unity files hold absolute paths, which ccache can't share between
# work trees, so we write ours.
function(add_sources target unit_size)
  if(SEPARATE_FILES)
    target_sources(${target} PRIVATE ${ARGN})
    return()
  endif()
  set(units "")
  foreach(source ${ARGN})
    file(RELATIVE_PATH source ${PROJECT_SOURCE_DIR} ${source})
    cmake_path(GET source PARENT_PATH folder)
    string(MAKE_C_IDENTIFIER ${folder} folder)
    list(LENGTH files_${folder} count)
    list(APPEND files_${folder} ${source})
    math(EXPR number "${count} / ${unit_size} + 1")
    list(APPEND units ${folder}_${number})
    string(APPEND text_${folder}_${number} "#include \"${source}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES units)
  foreach(unit ${units})
    file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/unity/${unit}.cc CONTENT "${text_${unit}}")
    target_sources(${target} PRIVATE ${PROJECT_BINARY_DIR}/unity/${unit}.cc)
  endforeach()
  # g++ takes the anonymous namespace of an included .cc file for one in a header.
  target_compile_options(${target} PRIVATE $<$<CXX_COMPILER_ID:GNU>:-Wno-subobject-linkage>)
endfunction()

# Precompiles a header of the project for a target, or shares the one of another target: `REUSE_FROM other`.
function(precompile target)
  if(SEPARATE_FILES)
    return()
  elseif(ARGV1 STREQUAL "REUSE_FROM")
    target_precompile_headers(${target} ${ARGN})
  else()
    target_precompile_headers(${target} PRIVATE "\"${ARGV1}\"")
  endif()
endfunction()

# With SEPARATE_FILES, compiles the headers that have no .cc file of their own name to include them first.
function(add_headers target)
  if(NOT SEPARATE_FILES)
    return()
  endif()
  foreach(header ${ARGN})
    string(REGEX REPLACE "h$" "cc" source ${header})
    if(NOT EXISTS ${source})
      file(RELATIVE_PATH header ${PROJECT_SOURCE_DIR} ${header})
      file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/headers/${header}.cc CONTENT "#include \"${header}\"\n")
      target_sources(${target} PRIVATE ${PROJECT_BINARY_DIR}/headers/${header}.cc)
    endif()
  endforeach()
endfunction()

# Makes the current folder, with all below it, a library. client/flow/ becomes the target client_flow.
#   USES      our libraries that it may include; those that they use come with them
#   PROGRAMS  programs beside it, each with its main function in a file of its own name
function(add_folder_library)
  cmake_parse_arguments(ARG "" "" "USES;PROGRAMS" ${ARGN})
  file(RELATIVE_PATH folder ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(MAKE_C_IDENTIFIER ${folder} name)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS *.h)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cc)
  set(files ${headers} ${sources})

  add_library(${name} STATIC)
  target_link_libraries(${name} PUBLIC ${ARG_USES} PRIVATE strict_warnings)
  foreach(program ${ARG_PROGRAMS})
    list(REMOVE_ITEM sources ${CMAKE_CURRENT_SOURCE_DIR}/${program}.cc)
    add_executable(${program} ${program}.cc)
    target_link_libraries(${program} PRIVATE ${name} strict_warnings)
  endforeach()
  add_sources(${name} 12 ${sources})
  add_headers(${name} ${headers})

  set(allowed ${folder})
  foreach(used ${ARG_USES})
    get_target_property(folders ${used} ALLOWED_FOLDERS)
    list(APPEND allowed ${folders})
  endforeach()
  list(REMOVE_DUPLICATES allowed)
  set_target_properties(${name} PROPERTIES ALLOWED_FOLDERS "${allowed}")
  list(JOIN allowed "|" allowed)
  add_custom_command(
    OUTPUT includes.checked
    COMMAND ${PROJECT_SOURCE_DIR}/cmake/check_includes ${folder} ${allowed}
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_CURRENT_BINARY_DIR}/includes.checked
    DEPENDS ${files} ${PROJECT_SOURCE_DIR}/cmake/check_includes
    WORKING_DIRECTORY ${PROJECT_SOURCE_DIR}
    COMMENT "Checking the includes of ${folder}"
    VERBATIM)
  # As a source of the library itself, the check would make its compilation wait until all that it uses is linked.
  add_custom_target(${name}_includes DEPENDS includes.checked)
  add_dependencies(${name} ${name}_includes)
endfunction()

# Builds these targets before a program whose runs need them. With SEPARATE_FILES, nothing runs.
function(add_needs program)
  if(NOT SEPARATE_FILES)
    add_dependencies(${program} ${ARGN})
  endif()
endfunction()

# Adds a target that builds the assets in a folder below the current one, into the same folder of the build. It leaves
# the file <target>.built, which changes whenever the assets do.
function(add_assets target folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} ${folder}/*)
  list(FILTER sources EXCLUDE REGEX "(^|/)\\.")  # hidden files, such as the locks of editors
  # This list changes when a source is added or removed.
  file(CONFIGURE OUTPUT ${target}.txt CONTENT "${sources}")
  add_custom_command(
    OUTPUT ${target}.built
    COMMAND build_assets ${CMAKE_CURRENT_SOURCE_DIR}/${folder} ${CMAKE_CURRENT_BINARY_DIR}/${folder}
    COMMAND ${CMAKE_COMMAND} -E touch ${target}.built
    DEPENDS build_assets ${sources} ${CMAKE_CURRENT_BINARY_DIR}/${target}.txt
    COMMENT "Building ${target}"
    VERBATIM)
  add_custom_target(${target} DEPENDS ${target}.built)
endfunction()
