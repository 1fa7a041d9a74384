import { createElement, type ReactElement } from 'react'
import type { GlyphProps } from '../glyphs/create-glyph'

export interface IconTree {
  readonly attr: Readonly<Record<string, unknown>>
  readonly child: readonly IconTreeNode[]
}

export interface IconTreeNode extends IconTree {
  readonly tag: string
}

interface TreeIconProps extends GlyphProps {
  title?: string
}

const draw = ({ tag, attr, child }: IconTreeNode): ReactElement => createElement(tag, attr, ...child.map(draw))

/** The component of a mark that is kept as a tree of shapes. */
export function makeTreeIcon(displayName: string, tree: IconTree): (props: TreeIconProps) => ReactElement {
  const shapes = tree.child.map(draw)
  const TreeIcon = ({ size, title, color, style, ...props }: TreeIconProps) =>
    createElement(
      'svg',
      {
        stroke: 'currentColor',
        fill: 'currentColor',
        strokeWidth: '0',
        ...tree.attr,
        ...props,
        style: { color, ...style },
        width: size ?? '1em',
        height: size ?? '1em',
        xmlns: 'http://www.w3.org/2000/svg',
      },
      title ? createElement('title', null, title) : null,
      ...shapes,
    )
  return Object.assign(TreeIcon, { displayName })
}
