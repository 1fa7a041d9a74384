import { BlockControls } from '../by-type'

/** All editors by their block type, loaded. */
export const EDITORS = new Map(
  await Promise.all([...BlockControls].map(async ([type, load]) => [type, await load()] as const)),
)
