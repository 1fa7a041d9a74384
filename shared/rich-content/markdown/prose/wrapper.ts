import { alignmentClassOf, type TextDirection } from '../prose-normaliser/text-direction'

/** Of the box around prose. The rules of `prose.css` hold inside it. */
export const proseWrapperClass = (direction: TextDirection): string =>
  `math-content-wrapper group relative my-1 min-w-0 overflow-x-clip wrap-anywhere ${alignmentClassOf(direction)}`
