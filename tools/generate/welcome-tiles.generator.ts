// Draws the welcome art's nine tiles, so that the first screen need not load the whole catalogue for them.
import { appIconSvg } from '@quendal/icons/app-icons'
import { TILE_PX } from '@quendal/icons/welcome-art/tile-size'
import { GENERATED_NOTE } from './icons/sources'

const RINGS = {
  INNER_TILES: ['applets', 'chat', 'agents', 'dashboards'],
  OUTER_TILES: ['docs', 'calendar', 'notes', 'research', 'tasks'],
}

export default async () => {
  const rings = Object.entries(RINGS).map(([name, ids]) => {
    const tiles = ids.map((id) => appIconSvg({ id, size: TILE_PX }))
    return `export const ${name}: readonly string[] = ${JSON.stringify(tiles, null, 2)}\n`
  })
  return { 'shared/icons/welcome-art/tiles.generated.ts': [`// ${GENERATED_NOTE}`, ...rings].join('\n') }
}
