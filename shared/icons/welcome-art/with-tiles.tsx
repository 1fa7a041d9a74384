import type { ReactElement } from 'react'
import { svgAddress } from '../app-icons/markup'
import iconAddress from './icon.generated.png'
import { INNER_TILES, OUTER_TILES } from './tiles.generated'
import { WelcomeArt, type WelcomeArtProps } from './welcome-art'

/** The application's own icon, among the page's files. */
export const ORVEK_ICON_ADDRESS: string = iconAddress

const INNER = INNER_TILES.map(svgAddress)
const OUTER = OUTER_TILES.map(svgAddress)

/** The welcome art as the application's own screens show it. */
export function welcomeArtWithTiles(props: Omit<WelcomeArtProps, 'mark' | 'inner' | 'outer'> = {}): ReactElement {
  return <WelcomeArt {...props} mark={ORVEK_ICON_ADDRESS} inner={INNER} outer={OUTER} />
}
