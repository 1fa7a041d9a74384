import { globalSlot } from '@quendal/kit/global-slot'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentType } from 'react'
import type { Glyph, GlyphProps } from '../glyphs/create-glyph'
import { IRREGULAR_NAMES } from './irregular-names.generated'
import { kebabIconName } from './kebab-name'

/**
 * An icon of `lucide-react` with the classes that our style rules select by: `glyph` and `glyph-<name>`, named
 * after the icon itself, whichever alias led to it. One icon always gives the same component.
 */
export function asSetGlyph(Icon: ComponentType<Omit<GlyphProps, 'ref'>>): Glyph {
  const wrapped = globalSlot('quendal.icons.set-glyphs', () => new WeakMap<object, Glyph>())
  const known = wrapped.get(Icon)
  if (known) return known

  const displayName = Icon.displayName ?? ''
  const classes = `glyph glyph-${ownValue(IRREGULAR_NAMES, displayName) ?? kebabIconName(displayName)}`
  const SetGlyph: Glyph = ({ className, ...props }) => (
    <Icon {...props} className={className ? `${classes} ${className}` : classes} />
  )
  wrapped.set(Icon, Object.assign(SetGlyph, { displayName }))
  return SetGlyph
}
