/*
 * Finds SVG elements written in a text outside its code. Opening tags wait on a stack, each
 * closing tag takes the latest one, and an outer drawing replaces those it holds.
 */
import { findCodeRanges } from '@quendal/rich-content/code-ranges'

/**
 * Self-closing tags are left out, as no closing tag would take them off the stack.
 */
const SVG_TAG = /<(\/?)svg(?=[\s>])[^<>]*(?<!\/)>/gi

/** The drawings that stand in the text itself. One may hold others. */
export function writtenDrawings(text: string) {
  const tags = [...text.matchAll(SVG_TAG)]
  const code = tags.length > 0 ? findCodeRanges(text) : []
  const opened: number[] = []
  const found: { fenceStart: number; fenceEnd: number }[] = []
  for (const { 0: tag, 1: slash, index } of tags) {
    if (code.some(({ start, end }) => start <= index && index < end)) continue
    if (!slash) opened.push(index)
    const fenceStart = slash ? opened.pop() : undefined
    if (fenceStart === undefined) continue
    while ((found.at(-1)?.fenceStart ?? 0) > fenceStart) found.pop()
    found.push({ fenceStart, fenceEnd: index + tag.length })
  }
  return found.map((place) => ({
    ...place,
    language: 'svg',
    content: text.slice(place.fenceStart, place.fenceEnd),
  }))
}
