import type { Element } from 'hast'
import { nodeText } from '../node-text'
import { alignmentClassOf, sizeClassOf, type TextDirection, textDirection } from '../prose-normaliser/text-direction'

interface Directed {
  readonly dir: TextDirection
  readonly className: string
}

/** Each block reads in the direction of its own words, whichever way the text around goes. */
export function directionOf(node: Element | undefined): Directed {
  const dir = node ? textDirection(nodeText(node)) : 'ltr'
  return { dir, className: `${sizeClassOf(dir)} ${alignmentClassOf(dir)}` }
}
