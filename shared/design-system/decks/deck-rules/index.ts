export { checkShowIf, readShowIf, type ShowIfResolver } from './conditions'
export { DECK_DIRECTIONS, type Direction } from './directions'
export { DECK_LOOKS, type DeckLook } from './looks'
export type { ShowIf } from './records'
