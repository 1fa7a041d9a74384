export { FreeTile, type FreeTileProps } from './free-tile'
export { Tile, type TileProps } from './tile'
