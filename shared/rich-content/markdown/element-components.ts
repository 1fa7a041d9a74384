import type { Element } from 'hast'
import type { Components } from 'hast-util-to-jsx-runtime'
import type { ComponentType } from 'react'

/** What a component of a text's element is given besides the element's own attributes. */
export interface ElementNodeProps {
  node?: Element
}

/** Draws elements by their names, those of HTML and those of our own. */
export type MarkdownComponents = Partial<Components> &
  Readonly<Record<string, ComponentType<never> | string | undefined>>
