/*
 * Turns a record type into an icon component that fits wherever a component is expected. The type
 * is resolved and looked up, and the entry's feature or icon name goes to one of two factories.
 * Their results are kept in a module-wide map, so that one mark yields the same component identity
 * for as long as the module lives.
 */
import { DynamicIcon, FeatureLineIcon } from '@quendal/icons'
import { glyphPixelSize } from '@quendal/icons/glyphs/pixel-size'
import { RECORD_TYPES, resolveRecordType } from '@quendal/records/record-types'
import type { CSSProperties, FunctionComponent } from 'react'

interface RecordTypeGlyphProps {
  size?: number | string
  width?: number | string
  height?: number | string
  strokeWidth?: number | string
  className?: string
  style?: CSSProperties
}

type Glyph = FunctionComponent<RecordTypeGlyphProps>

const USUAL_PX = 24

function featureLine(id: string): Glyph {
  const Feature: Glyph = ({ size, width, height, strokeWidth, className, style }) => (
    <FeatureLineIcon
      id={id}
      decorative
      size={[size, width, height].map(glyphPixelSize).find(Boolean) ?? USUAL_PX}
      strokeWidth={glyphPixelSize(strokeWidth)}
      className={className}
      style={style}
    />
  )
  Feature.displayName = `FeatureLineGlyph(${id})`
  return Feature
}

function namedIcon(name: string): Glyph {
  const Icon: Glyph = ({ size, width, className }) => {
    // Only a number is passed on: with a size of "1em" DynamicIcon gets no `size`, and `className`
    // is what remains to set it.
    const px = size ?? width
    return (
      <DynamicIcon
        name={name}
        fallbackIcon="file-text"
        className={className}
        {...(typeof px === 'number' && { size: px })}
      />
    )
  }
  Icon.displayName = `RecordTypeGlyph(${name})`
  return Icon
}

/** One for each mark: a component made anew would be mounted anew at every draw. */
const made = new Map<string, Glyph>()

function once(key: string, make: () => Glyph): Glyph {
  const glyph = made.get(key) ?? make()
  made.set(key, glyph)
  return glyph
}

/** The mark of a record type, for wherever an icon component is expected. */
export function recordTypeGlyph(type: string | null | undefined): Glyph | undefined {
  const { feature, icon } = RECORD_TYPES.get(resolveRecordType(type) ?? '') ?? {}
  // A feature wins over an icon. The prefixes keep a feature and an icon of the same name under
  // separate keys.
  if (feature) return once(`feature:${feature}`, () => featureLine(feature))
  return icon ? once(`icon:${icon}`, () => namedIcon(icon)) : undefined
}
