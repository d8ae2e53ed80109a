#include <stb_vorbis.h>
