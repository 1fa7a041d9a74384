/** Apart from the art, since the tiles' generator needs it and knows no page. */
export const TILE_PX = 46
