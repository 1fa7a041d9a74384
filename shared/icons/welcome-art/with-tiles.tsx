import type { ReactElement } from 'react'
import { svgAddress } from '../app-icons/markup'
import iconAddress from './icon.generated.png'
import { INNER_TILES, OUTER_TILES } from './tiles.generated'
import { WelcomeArt, type WelcomeArtProps } from './welcome-art'

/** The application's own icon, among the page's files. */
export const ORVEK_ICON_ADDRESS: string = iconAddress

const INNER = INNER_TILES.map(svgAddress)
const OUTER = OUTER_TILES.map(svgAddress)

type TiledArtProps = Omit<WelcomeArtProps, 'mark' | 'inner' | 'outer'> & Partial<Pick<WelcomeArtProps, 'mark'>>

/** The welcome art as the application's own screens show it. */
export function welcomeArtWithTiles({ mark = ORVEK_ICON_ADDRESS, ...props }: TiledArtProps = {}): ReactElement {
  return <WelcomeArt {...props} mark={mark} inner={INNER} outer={OUTER} />
}
