import type { ReactElement } from 'react'
import { appIconSvg, svgAddress } from '../app-icons'
import { TILE_PX } from './art-orbit'
import iconAddress from './icon.generated.png'
import { WelcomeArt, type WelcomeArtProps } from './welcome-art'

/** The application's own icon, among the page's files. */
export const ORVEK_ICON_ADDRESS: string = iconAddress

const tilesOf = (ids: readonly string[]) => ids.map((id) => svgAddress(appIconSvg({ id, size: TILE_PX })))

const INNER = tilesOf(['applets', 'chat', 'agents', 'dashboards'])
const OUTER = tilesOf(['docs', 'calendar', 'notes', 'research', 'tasks'])

/** The welcome art as the application's own screens show it. */
export function welcomeArtWithTiles(props: Omit<WelcomeArtProps, 'mark' | 'inner' | 'outer'> = {}): ReactElement {
  return <WelcomeArt {...props} mark={ORVEK_ICON_ADDRESS} inner={INNER} outer={OUTER} />
}
