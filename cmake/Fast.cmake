# What keeps builds fast: one precompiled header of the standard library for each set of flags, made while CMake
# configures, and ccache with paths relative to the checkout, so that another checkout finds the same objects.
list(APPEND FLAGS -ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
        CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PCH_EXTSUM=1 CCACHE_MAXSIZE=10G ${CCACHE})
endif()

set(header ${CMAKE_SOURCE_DIR}/cmake/std.h)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${header})
file(READ ${header} text)
foreach(optimise ${OPT_BASE} ${OPT_GAME})
    set(pch ${CMAKE_BINARY_DIR}/std${optimise}.pch)
    set(flags -std=c++20 ${FLAGS} ${optimise})
    list(REMOVE_ITEM flags -ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
    string(SHA256 sum "${CMAKE_CXX_COMPILER} ${CMAKE_CXX_COMPILER_VERSION} ${flags} ${text}")
    set(old "")
    if(EXISTS ${pch}.sum)
        file(READ ${pch}.sum old)
    endif()
    if(NOT old STREQUAL sum OR ${CMAKE_CURRENT_LIST_FILE} IS_NEWER_THAN ${pch}) # also where there is none
        # Without times, or a system package that is installed anew makes the compiler refuse the file.
        execute_process(COMMAND ${CMAKE_CXX_COMPILER} ${flags} -Xclang -fno-pch-timestamp -x c++-header ${header}
            -o ${pch} COMMAND_ERROR_IS_FATAL ANY)
        file(WRITE ${pch}.sum "${sum}")
    endif()
    set(PCH${optimise} "SHELL:-include-pch \"${pch}\"")
endforeach()
