# How a 64-bit Windows program is built on Linux: cmake --toolchain tools/windows/toolchain.cmake
set(CMAKE_SYSTEM_NAME Windows)
set(CMAKE_SYSTEM_PROCESSOR x86_64)
set(CMAKE_C_COMPILER x86_64-w64-mingw32-gcc-posix)
set(CMAKE_CXX_COMPILER x86_64-w64-mingw32-g++-posix)
set(CMAKE_RC_COMPILER x86_64-w64-mingw32-windres)

# Of each inline function, the linker keeps the copy of any one object. Without this option, callers in other objects would rely on
# the registers that their own copy leaves alone.
add_compile_options($<$<COMPILE_LANGUAGE:CXX>:-fno-ipa-ra>)

# All libraries are linked in, so that a program needs no DLL but those of Windows, unless a library asks to be one.
set(BUILD_SHARED_LIBS OFF CACHE BOOL "")
set(ZLIB_USE_STATIC_LIBS ON)
set(Protobuf_USE_STATIC_LIBS ON)
set(CMAKE_EXE_LINKER_FLAGS_INIT -static)

# They come from the compiler and from LIBRARIES, never from this machine; programs do.
list(APPEND CMAKE_TRY_COMPILE_PLATFORM_VARIABLES LIBRARIES)
set(CMAKE_FIND_ROOT_PATH ${LIBRARIES} /usr/x86_64-w64-mingw32)
set(CMAKE_FIND_ROOT_PATH_MODE_PROGRAM NEVER)
set(CMAKE_FIND_ROOT_PATH_MODE_LIBRARY ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_INCLUDE ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_PACKAGE ONLY)
