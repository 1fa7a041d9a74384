/*
 * Draws the app icons once for each look, then a few cases that stand apart. The table of looks
 * drives the first part: its keys become the titles and its values the props of each icon. A new
 * look needs one more entry there and no new markup.
 */
import { APP_ICONS } from '@quendal/icons/app-icons'
import { FeatureIcon, type FeatureIconProps } from '@quendal/icons/app-icons/feature'
import { featureGlyph } from '@quendal/icons/feature-glyph'
import { Example } from '../../example'

export const title = 'Feature marks'

/**
 * The order of the entries is the order on the page. The `id` is left out of the type because the
 * loop over the icons supplies it, and a look could otherwise replace it.
 */
const LOOKS: Readonly<Record<string, Omit<FeatureIconProps, 'id'>>> = {
  Tiles: { size: 'xl' },
  'Small tiles': { size: 'xs' },
  'Line icons': { look: 'line', size: 'md' },
  'Flat, in the colour of the text': { variant: 'flatInk', size: 'md' },
  'Flat, in their own colour': { variant: 'flat', size: 'md' },
  'Field tiles': { variant: 'field', size: 'lg' },
}

/**
 * Made once, outside the component. Made during a render it would be a new component type each
 * time, and React would throw away the old element and mount another.
 */
const CalendarGlyph = featureGlyph('calendar')

export default function FeatureMarks() {
  return (
    <>
      {Object.entries(LOOKS).map(([name, look]) => (
        <Example key={name} title={name} className="gap-3">
          {APP_ICONS.map(({ id }) => (
            <span key={id} title={id} className="flex">
              <FeatureIcon id={id} {...look} />
            </span>
          ))}
        </Example>
      ))}
      <Example
        title="Others"
        note="Two admin tiles, an unknown id, and a tile where an icon is expected."
        className="gap-3"
      >
        <FeatureIcon id="models" look="admin" size="lg" />
        <FeatureIcon id="boards" look="admin" size="lg" />
        <FeatureIcon id="no-such-area" size="lg" />
        <CalendarGlyph className="size-icon-xl" />
      </Example>
    </>
  )
}
