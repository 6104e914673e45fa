// The player's setting for lighting, from 0 to 4. Each step down leaves out something more: the shadows of clouds, what
// metal mirrors, the rims of units and the foam on water, and last the outlines.
#pragma keywords HIGH_QUALITY MEDIUM_QUALITY LOW_QUALITY EXTREME_LOW_QUALITY
#if defined(EXTREME_LOW_QUALITY)
#define QUALITY 0
#elif defined(LOW_QUALITY)
#define QUALITY 1
#elif defined(MEDIUM_QUALITY)
#define QUALITY 2
#elif defined(HIGH_QUALITY)
#define QUALITY 3
#else
#define QUALITY 4
#endif
