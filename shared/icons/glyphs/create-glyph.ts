import { type ComponentProps, createElement, type ReactElement, type SVGAttributes } from 'react'

export interface GlyphProps extends ComponentProps<'svg'> {
  /** Width and height at once, as the icons of the set take it. Most callers size a glyph by a class. */
  size?: number | string
}

export type Glyph = (props: GlyphProps) => ReactElement

export type GlyphNode = readonly [tag: string, attributes: SVGAttributes<SVGElement>]

/** The attributes of a stroke glyph's `svg`. Menus, controls and the optical air select by the class. */
export function glyphSvgProps(name: string, { className, size, ...props }: GlyphProps = {}): ComponentProps<'svg'> {
  return {
    className: className ? `glyph-${name} ${className}` : `glyph-${name}`,
    xmlns: 'http://www.w3.org/2000/svg',
    viewBox: '0 0 24 24',
    fill: 'none',
    stroke: 'currentColor',
    strokeWidth: 2,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
    'aria-hidden': true,
    ...(size !== undefined && { width: size, height: size }),
    ...props,
  }
}

/** A stroke glyph on the 24-unit grid. Mark a call at a module's top level as pure, so that an unused one is dropped. */
export function createGlyph(name: string, nodes: readonly GlyphNode[]): Glyph {
  const shapes = nodes.map(([tag, attributes]) => createElement(tag, attributes))
  const Glyph: Glyph = (props) => createElement('svg', glyphSvgProps(name, props), ...shapes)
  return Object.assign(Glyph, { displayName: `Glyph(${name})` })
}
