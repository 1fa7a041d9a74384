import type { ComponentType } from 'react'
import type { GlyphProps } from './glyphs/create-glyph'

/** The props that anything drawn as an icon may be given. */
export type IconProps = Pick<GlyphProps, 'className' | 'size' | 'style'>

export type IconComponent = ComponentType<IconProps>

/** A function, or what `forwardRef`, `memo` and `lazy` return. */
export function isComponent(value: unknown): value is IconComponent {
  return typeof value === 'function' || (typeof value === 'object' && value !== null && '$$typeof' in value)
}
