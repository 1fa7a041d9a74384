/** Boxes show their cards, or only their names. */
export type NodeDensity = 'cards' | 'names'
