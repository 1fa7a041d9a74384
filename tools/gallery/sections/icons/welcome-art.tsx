/*
 * Shows the welcome art at two sizes beside a pane and once as a compact band. The art comes from
 * a plain function call, and leaving out the line or the title shows it without them.
 */
import { welcomeArtWithTiles } from '@quendal/icons/welcome-art'
import { Example } from '../../example'

export const title = 'Welcome art'

export default function WelcomeArtSection() {
  return (
    <>
      <Example title="Beside a pane" note="In a small pane the rings shrink." className="items-start">
        {welcomeArtWithTiles({ title: 'My Orvek', line: 'All your apps in one place.', className: 'h-150 w-135' })}
        {welcomeArtWithTiles({ title: 'My Orvek', className: 'h-120 w-90' })}
      </Example>
      <Example title="Across a band">{welcomeArtWithTiles({ compact: true, className: 'h-52 w-full' })}</Example>
    </>
  )
}
