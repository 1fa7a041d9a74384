import type { TextDirection } from '@quendal/kit/text-direction'

export { type TextDirection, textDirection } from '@quendal/kit/text-direction'

export const alignmentClassOf = (direction: TextDirection): string => (direction === 'rtl' ? 'text-right' : 'text-left')

/** Scripts that read from the right are drawn one step larger. */
export const sizeClassOf = (direction: TextDirection): string => (direction === 'rtl' ? 'text-base' : 'text-sm')
