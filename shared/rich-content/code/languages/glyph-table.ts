import type { GlyphProps } from '@quendal/icons/glyphs'
import { CODE_MARKS } from '@quendal/icons/marks/code-marks.generated'
import { makeTreeIcon } from '@quendal/icons/marks/tree-icon'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentType } from 'react'

/** Loaded by itself, so that code draws before its marks are there. */
export const LANGUAGE_GLYPHS: Readonly<Record<string, ComponentType<GlyphProps>>> = Object.fromEntries(
  Object.keys(CODE_MARKS).flatMap((name) => {
    const tree = ownValue(CODE_MARKS, name)
    return tree ? [[name, makeTreeIcon(name, tree)]] : []
  }),
)
