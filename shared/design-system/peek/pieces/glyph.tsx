/*
 * Lets callers pass a glyph as a component or as a finished element, and draws nothing when there
 * is none.
 */
import { type ComponentType, createElement, isValidElement, type ReactElement } from 'react'

export type PeekGlyph = ComponentType<{ className?: string; 'aria-hidden'?: boolean }> | ReactElement

/**
 * A finished element is returned untouched, so only glyphs created here are hidden from screen
 * readers.
 */
export const glyphElement = (glyph: PeekGlyph | null | undefined): ReactElement | undefined =>
  isValidElement(glyph)
    ? glyph
    : glyph
      ? createElement(glyph as Exclude<PeekGlyph, ReactElement>, { 'aria-hidden': true })
      : undefined

/** A small glyph on the first line of the text beside it. */
export function LineGlyph({ glyph }: { glyph: PeekGlyph | null | undefined }) {
  return glyph ? <span className="orvek-peek-glyph">{glyphElement(glyph)}</span> : null
}
