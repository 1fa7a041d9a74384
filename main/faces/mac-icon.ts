/** The side of a macOS icon, in px. */
export const MAC_CANVAS = 1024

/** The share of the canvas that stays empty on each side of the tile, as around the system's own icons. */
export const MAC_INSET = 0.1
