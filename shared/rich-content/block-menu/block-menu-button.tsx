/** Opens the menu of the block around. No header offers one yet. */
export const BlockMenuButton = (): null => null
