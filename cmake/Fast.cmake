# What keeps builds fast: one precompiled header of the standard library for each set of flags, made while CMake
# configures, ccache with paths relative to the checkout, so that another checkout finds the same objects, and files
# that are compiled together, since most of a file's time goes into what it includes.
list(APPEND FLAGS -ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
        CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PCH_EXTSUM=1 CCACHE_MAXSIZE=10G ${CCACHE})
endif()

# precompiled(NAME HEADER TEXT FLAG...): PCHNAME makes sources begin with the header, which has that text.
function(precompiled name header text)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${header})
    set(pch ${CMAKE_BINARY_DIR}/std${name}.pch)
    set(flags -std=c++20 ${FLAGS} ${ARGN})
    list(REMOVE_ITEM flags -ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
    string(SHA256 sum "${CMAKE_CXX_COMPILER} ${CMAKE_CXX_COMPILER_VERSION} ${flags} ${text}")
    set(old "")
    if(EXISTS ${pch}.sum)
        file(READ ${pch}.sum old)
    endif()
    if(NOT old STREQUAL sum OR ${CMAKE_CURRENT_FUNCTION_LIST_FILE} IS_NEWER_THAN ${pch}) # also where there is none
        # Without times, or a system package that is installed anew makes the compiler refuse the file.
        execute_process(COMMAND ${CMAKE_CXX_COMPILER} ${flags} -Xclang -fno-pch-timestamp -x c++-header ${header}
            -o ${pch} COMMAND_ERROR_IS_FATAL ANY)
        file(WRITE ${pch}.sum "${sum}")
    endif()
    set(PCH${name} "SHELL:-include-pch \"${pch}\"" PARENT_SCOPE)
endfunction()
set(header ${CMAKE_SOURCE_DIR}/cmake/std.h)
file(READ ${header} text)
foreach(optimise ${OPT_BASE} ${OPT_GAME})
    precompiled(${optimise} ${header} "${text}" ${optimise})
endforeach()
# Unit tests are compiled more often than it pays to optimise them. All begin with GoogleTest.
if(GTest_FOUND)
    set(header ${CMAKE_SOURCE_DIR}/cmake/tests.h)
    file(READ ${header} more)
    precompiled(-tests ${header} "${GTest_VERSION} ${text} ${more}" -O0 -fpch-instantiate-templates)
endif()

# joined(OUT FILE...): sources that include up to six files of one folder each. So no two files of a folder may give one
# name to different things of their own; the compiler tells.
function(joined out)
    list(SORT ARGN)
    set(sources)
    set(folder "")
    set(text "")
    foreach(file ${ARGN} "")
        get_filename_component(its "${file}" DIRECTORY)
        if(count EQUAL 6 OR NOT its STREQUAL folder)
            if(text)
                file(RELATIVE_PATH name ${CMAKE_SOURCE_DIR} ${folder})
                math(EXPR number_${name} "0${number_${name}} + 1") # a folder can come in two rows, around its subfolders
                set(source ${CMAKE_BINARY_DIR}/joined/${name}/${number_${name}}.cpp)
                file(CONFIGURE OUTPUT ${source} CONTENT "${text}" @ONLY)
                list(APPEND sources ${source})
            endif()
            set(folder "${its}")
            set(text "")
            set(count 0)
        endif()
        if(NOT file)
            break()
        endif()
        file(RELATIVE_PATH name ${CMAKE_SOURCE_DIR}/src "${file}")
        string(APPEND text "#include \"${name}\"\n")
        math(EXPR count "${count} + 1")
    endforeach()
    set(${out} ${sources} PARENT_SCOPE)
endfunction()

# Nothing builds these: "ninja /path/to/FILE.cpp^" looks whether a file includes all that it needs, which joined ones get
# from each other. .ci/run does so with what has changed.
function(each_alone room optimise)
    add_library(${room}_alone OBJECT EXCLUDE_FROM_ALL ${ARGN})
    target_include_directories(${room}_alone PRIVATE src ${ENGINE_LIBS_INCLUDE_DIRS})
    target_compile_options(${room}_alone PRIVATE ${FLAGS} ${optimise} ${PCH${optimise}} -fsyntax-only)
endfunction()
